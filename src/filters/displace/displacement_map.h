#pragma once
// A displacement map: a grey picture of one or two channels that count, in a file of the host's own format or
// embedded in a recorded action.

#include "foundation/files/entries.h"
#include "foundation/files/file_container.h"
#include "host/memory/work_buffer.h"
#include "host/records.h"

#include <algorithm>

namespace Project {

constexpr ResultCode kMap_NotEightBits = 16009;
constexpr ResultCode kMap_OnSeveralDisks = 16010;
constexpr ResultCode kMap_ReadError = 16011;
constexpr ResultCode kMap_NoSignature = -25040;
constexpr ResultCode kMap_UnknownVersion = -25050;
constexpr ResultCode kMap_Invalid = -25090;

struct DisplacementMap {
    static constexpr uint32_t kLongestSide = 30'000;

    bool HasValidSize() const;
    int32_t UsedChannels() const { return std::min(channels, 2); }
    int64_t ChannelSize() const { return int64_t{height} * width; }
    // With one row more, into which the host may look when it resamples the last one.
    int64_t DataSize() const { return (int64_t{UsedChannels()} * height + 1) * width; }
    ResultCode Allocate() { return samples.Allocate(DataSize()); }

    // How far to the right a pixel's colour lies, and how far down: 128 is no shift.
    const uint8_t* Horizontal() const { return samples.Data(); }
    const uint8_t* Vertical() const { return samples.Data() + (UsedChannels() - 1) * ChannelSize(); }

    int32_t height = 0;
    int32_t width = 0;
    int32_t channels = 0;  // of the file
    WorkBuffer<uint8_t> samples;
};

// What the file holds is read in two steps, because the host wants to know the size before the run starts.
// What can't be opened throws.
class DisplacementMapFile {
public:
    explicit DisplacementMapFile(const Velmar::CFile& file);

    ResultCode ReadHeader(DisplacementMap& map);
    ResultCode ReadSamples(DisplacementMap& map);
    bool IsPacked() const { return m_isPacked; }

private:
    ResultCode ReadSizes(DisplacementMap& map);
    void SkipBlock();
    ResultCode ReadPackedSamples(DisplacementMap& map);

    Velmar::CFileContainer m_file;
    bool m_isPacked = false;
};

// Fills a row from runs and literal bytes. False when they don't give exactly that.
bool DisplaceDecodeRow(const uint8_t* packed, int32_t packedBytes, uint8_t* row, int32_t width);

}  // namespace Project
