#pragma once
// Scripting parameters as the plug-in sees them: handles that it reads through one table of routines and
// makes through another.

#include "host/records.h"
#include "standin/host/script.h"

#include <deque>

namespace StandIn {

class Descriptors {
public:
    // A handle that stands for the parameters; null when there is no memory.
    Handle NewHandle(Script script);
    const Script* Find(Handle handle) const;  // null when the handle is none of these

    int32_t openReaders = 0;
    int32_t openWriters = 0;
    int32_t openDescriptors = 0;
    int32_t openLists = 0;
    int32_t openReferences = 0;

private:
    std::deque<Script> m_known;
};

ReadDescriptorProcs* TheReadDescriptorProcs();
WriteDescriptorProcs* TheWriteDescriptorProcs();

}  // namespace StandIn
