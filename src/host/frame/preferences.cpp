/*
 * Writes and reads the preference blob. A top header comes first, then a chunk for the window
 * state and one for the settings, then a zero of four bytes. Reading goes from header to header by
 * their lengths, so an unknown chunk is passed over. A plug-in's own chunk is written behind the
 * zero and isn't counted in the top header's length.
 */
#include "host/frame/preferences.h"

#include "foundation/run/input_state.h"

#include <string>

namespace Project {

using Velmar::CMemoryContainer;
using Velmar::CStream;

namespace {

constexpr FourCharCode kFramework = "Vlmr"_4cc;
constexpr FourCharCode kProject = "Proj"_4cc;
// Five fields of four bytes: signature, key, reserved, version, length.
constexpr uint32_t kHeaderSize = 20;
constexpr uint64_t kGranularity = 4096;

struct ChunkHeader {
    FourCharCode signature;
    FourCharCode key;
    uint32_t version;
    uint32_t length;  // of what follows the header

    bool Is(FourCharCode wantedSignature, FourCharCode wantedKey) const
    {
        return signature == wantedSignature && key == wantedKey && version == 0;
    }
};

// The signature has been read before the rest: a zero in its place ends the blob.
ChunkHeader ReadHeader(CStream& stream, FourCharCode signature)
{
    ChunkHeader header = {signature, stream.ReadOSType(), 0, 0};
    stream.ReadSInt32();
    header.version = stream.ReadUInt32();
    header.length = stream.ReadUInt32();
    return header;
}

void WriteHeader(CStream& stream, FourCharCode signature, FourCharCode key, int32_t reserved,
                 uint32_t version, uint64_t length)
{
    stream.WriteOSType(signature);
    stream.WriteOSType(key);
    stream.WriteSInt32(reserved);
    stream.WriteUInt32(version);
    stream.WriteUInt32(static_cast<uint32_t>(length));
}

// False when there is no blob.
bool ReadTopHeader(CMemoryContainer& blob)
{
    blob.SetReadPosition(0);
    if (blob.GetSize() <= kHeaderSize)
        return false;
    FourCharCode signature = blob.ReadOSType();
    // A reversed signature shows the other byte order. Flipping the stream corrects the later
    // reads, but this one is already done and is set by hand.
    if (Velmar::ReverseBytes(signature) == kFramework) {
        signature = kFramework;
        blob.SetSwapped(!blob.IsSwapped());
    }
    const ChunkHeader header = ReadHeader(blob, signature);
    // The closing zero alone gives a length of 4, so a blob with chunks must have more.
    return header.Is(kFramework, kProject) && header.length > sizeof(FourCharCode);
}

}  // namespace

void ReadPreferenceBlob(PreferenceRecord& record, CMemoryContainer& blob)
{
    if (!ReadTopHeader(blob))
        return;
    uint64_t next = kHeaderSize;
    while (const FourCharCode signature = blob.ReadOSType()) {
        const ChunkHeader header = ReadHeader(blob, signature);
        // Reckoned from the header, not from what a reader consumed: a first chunk of length 30
        // starts at 20, the next at 20 + 30 + 20 = 70. In 64 bits the sum doesn't wrap for a large
        // length.
        next += uint64_t{header.length} + kHeaderSize;
        if (header.Is(kFramework, "WnSt"_4cc))
            record.windowState.Read(blob);
        else if (header.Is(kProject, "Sett"_4cc))
            record.settings->Read(blob);
        blob.SetReadPosition(next);
    }
}

void WritePreferenceBlob(const PreferenceRecord& record, CMemoryContainer& blob)
{
    // The top header needs the total length, so its room is left free and filled at the end.
    blob.SkipWrite(kHeaderSize);
    CMemoryContainer windowState(kGranularity);
    record.windowState.Write(windowState);
    WritePreferenceChunk(blob, windowState, kFramework, "WnSt"_4cc);
    CMemoryContainer settings(kGranularity);
    record.settings->Write(settings);
    WritePreferenceChunk(blob, settings, kProject, "Sett"_4cc);
    blob.WriteUInt32(0);

    blob.SetWritePosition(0);
    WriteHeader(blob, kFramework, kProject, 0, 0, blob.GetSize() - kHeaderSize);
    // Back to the end, or what is written next would overwrite the first chunk.
    blob.SetWritePosition(blob.GetSize());
}

void WritePreferenceChunk(CStream& stream, const CMemoryContainer& content, FourCharCode signature,
                          FourCharCode key, int32_t reserved, uint32_t version)
{
    WriteHeader(stream, signature, key, reserved, version, content.GetSize());
    stream.WriteContainer(content);
}

bool ReadPreferenceChunk(CStream& stream, FourCharCode signature, FourCharCode key)
{
    // The length is read but not handed on, so the caller must know the size of the content.
    return ReadHeader(stream, stream.ReadOSType()).Is(signature, key);
}

Velmar::CString VersionedRegistryPath(const char* key)
{
    return Velmar::CString((std::string(key) + "2024^LLumeno").c_str());
}

bool AreDefaultPreferencesAskedFor()
{
    constexpr uint32_t wanted = Velmar::kModifier_Command | Velmar::kModifier_Alt | Velmar::kModifier_Shift;
    // Other modifiers are masked out, but all three must be down: Command with Shift isn't enough.
    return (Velmar::GetModifierState(false) & wanted) == wanted;
}

}  // namespace Project
