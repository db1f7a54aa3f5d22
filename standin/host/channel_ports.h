#pragma once
// Channel ports: planes of pixels that a plug-in reads and writes by rectangles. Those of the document show
// it as it was before the plug-in ran, and can only be read; others the plug-in makes for itself.

#include "host/suites.h"
#include "standin/host/document.h"

#include <cstdlib>
#include <list>
#include <memory>

struct HostChannelPort {
    char* data;  // the first sample
    int32_t depth;
    int32_t planes;  // of the picture in which the samples lie, so many apart
    Rect32 bounds;
    std::unique_ptr<char, decltype(&std::free)> own;  // null for a port of the document
};

namespace StandIn {

class ChannelPorts {
public:
    ChannelPort Add(Picture& picture, int32_t plane);
    ChannelPort Create(const Rect32& bounds, int32_t depth);
    bool Remove(ChannelPort port);  // false when there is no such port
    bool Has(ChannelPort port) const;

    int32_t Made() const;  // by the plug-in, and not disposed of

private:
    std::list<HostChannelPort> m_ports;
};

template <int32_t version>
const ChannelPortsSuite<version>* TheChannelPortsSuite();

// The document as its plug-ins are told of it, while this lives.
class DocumentDescription {
public:
    explicit DocumentDescription(Document& document);
    ~DocumentDescription();
    DocumentDescription(const DocumentDescription&) = delete;
    DocumentDescription& operator=(const DocumentDescription&) = delete;

    DocumentInfo* Info() { return &m_info; }

private:
    std::vector<ChannelDescription> m_channels;
    DocumentInfo m_info = {};
};

}  // namespace StandIn
