#pragma once
// What a plug-in with a dialog remembers between runs: where the window was, and the plug-in's settings.
// Stored as a blob of chunks, each with a header that tells its length, so that other versions can skip what
// they don't know. A format may add a chunk of its own behind the blob.

#include "foundation/stream/container.h"
#include "foundation/text/string.h"
#include "windows/state/window_state.h"

#include <memory>

namespace Project {

// The settings that a plug-in keeps beside those in the host's scripts. None of this module has any; a class
// of one's own (see PPluginFrame::MakeSettings) says how they are stored.
class PSettings {
public:
    virtual ~PSettings() = default;

    virtual Velmar::CStream& Read(Velmar::CStream& stream) { return stream; }
    virtual Velmar::CStream& Write(Velmar::CStream& stream) const { return stream; }
    // Takes one setting over from an object of the same class.
    virtual void CopyFrom(const PSettings& /*other*/, uint32_t /*setting*/) {}
};

struct PreferenceRecord {
    // The size is the layout's; the window stands in the middle, a third of the free space from the top.
    Velmar::CWindowState windowState{0, Velmar::CPointD{0, 0}, Velmar::CPointD{-50, -33}};
    std::unique_ptr<PSettings> settings = std::make_unique<PSettings>();
};

// Takes what it knows from a blob in either byte order. What is no blob changes nothing; a damaged one
// throws, and the record then is to be dropped. The position is behind the blob afterwards.
void ReadPreferenceBlob(PreferenceRecord& record, Velmar::CMemoryContainer& blob);
void WritePreferenceBlob(const PreferenceRecord& record, Velmar::CMemoryContainer& blob);

void WritePreferenceChunk(Velmar::CStream& stream, const Velmar::CMemoryContainer& content,
                          FourCharCode signature, FourCharCode key, int32_t reserved = 0,
                          uint32_t version = 0);

// Goes behind the header of the chunk that follows. True when the chunk is of that kind.
bool ReadPreferenceChunk(Velmar::CStream& stream, FourCharCode signature, FourCharCode key);

// A plug-in's key for its place in the registry, with the host's version and name behind it.
Velmar::CString VersionedRegistryPath(const char* key);

// The user holds Control, Alt and Shift to start with the defaults.
bool AreDefaultPreferencesAskedFor();

}  // namespace Project
