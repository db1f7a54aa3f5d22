#include "formats/gif/globals.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace Project {

namespace {

void ReadGraphicControl(HostFile& file, GIFFrame& frame)
{
    file.Skip(1);  // always the same size
    const uint8_t flags = file.ReadByte();
    frame.delay = file.ReadLittleEndian<uint16_t>();
    const uint8_t transparentIndex = file.ReadByte();
    frame.transparentIndex = flags & 1 ? transparentIndex : -1;
    frame.disposal = flags >> 2 & 7;
    file.Skip(1);
}

// How often the animation is repeated stands in an extension that a browser has brought in.
void ReadApplication(HostFile& file, int32_t& playCount)
{
    constexpr char kLooping[] = "NETSCAPE2.0";
    char name[sizeof(kLooping)] = {};
    const int32_t nameSize = GIFNextSubBlock(file);
    if (nameSize == 0)
        return;
    if (nameSize != sizeof(kLooping) - 1) {
        file.Skip(nameSize);
        GIFSkipSubBlocks(file);
        return;
    }
    file.Read(name, nameSize);
    const int32_t size = GIFNextSubBlock(file);
    if (size == 0)
        return;
    const int64_t end = file.Position() + size;
    if (std::strcmp(name, kLooping) == 0 && size >= 3) {
        file.Skip(1);
        const auto repetitions = file.ReadLittleEndian<int16_t>();
        playCount = repetitions > 0 ? repetitions + 1 : 0;
    }
    file.Seek(end);
    GIFSkipSubBlocks(file);
}

void ReadComment(HostFile& file, std::string& copyright)
{
    constexpr std::string_view kMark = "<COPY>";
    constexpr size_t kLongest = 128;
    while (const int32_t size = GIFNextSubBlock(file)) {
        std::string text(size, '\0');
        file.Read(text.data(), size);
        if (text.size() > kMark.size() && text.starts_with(kMark))
            copyright = text.substr(kMark.size(), kLongest);
    }
}

void ReadExtension(GIFGlobals::Run& run)
{
    switch (run.file.ReadByte()) {
    case kGIF_GraphicControl:
        ReadGraphicControl(run.file, run.frame);
        break;
    case kGIF_Application:
        ReadApplication(run.file, run.playCount);
        break;
    case kGIF_Comment:
        ReadComment(run.file, run.copyright);
        break;
    default:
        GIFSkipSubBlocks(run.file);
    }
}

void ReadImageDescriptor(HostFile& file, GIFFrame& frame)
{
    const auto left = file.ReadLittleEndian<uint16_t>();
    const auto top = file.ReadLittleEndian<uint16_t>();
    const auto width = file.ReadLittleEndian<uint16_t>();
    const auto height = file.ReadLittleEndian<uint16_t>();
    const uint8_t flags = file.ReadByte();
    frame.area = {top, left, top + height, left + width};
    frame.isInterlaced = flags & kGIF_Interlaced;
    frame.colorTableBits = flags & 0x80 ? (flags & 7) + 1 : 0;
}

// A table that is the only one in the file is the screen's, wherever it stands.
struct ColorTable {
    int64_t position = 0;
    int32_t bits = 0;
};

// Goes through all frames. Colours of several tables, or of several frames, need RGB.
ResultCode Survey(GIFGlobals::Run& run, ColorTable& table)
{
    HostFile& file = run.file;
    while (true) {
        bool isThere = false;
        if (const ResultCode error = GIFFindFrame(run, isThere))
            return error;
        if (!isThere)
            break;
        ++run.frameCount;
        run.totalRows += run.frame.area.bottom - run.frame.area.top;
        run.isComposed |= !run.frame.Covers(run.width, run.height) || run.frame.disposal == GIFFrame::kStays;
        if (const int32_t bits = run.frame.colorTableBits) {
            run.isColor |= table.bits != 0;
            if (table.bits == 0)
                table = {file.Position(), bits};
            file.Skip(3 << bits);
        }
        file.Skip(1);
        GIFSkipSubBlocks(file);
    }
    run.isColor |= run.frameCount > 1;
    run.isComposed &= run.isColor;
    return run.frameCount == 0 ? kFormatCannotRead : kNoError;
}

}  // namespace

GIFColors::GIFColors()
{
    for (int32_t i = 0; i < 256; ++i)
        std::fill_n(levels[i], 3, static_cast<uint8_t>(i));
}

void GIFReadColorTable(HostFile& file, int32_t bits, GIFColors& colors)
{
    colors.count = 1 << bits;
    file.Read(colors.levels, 3 * colors.count);
}

ResultCode GIFFindFrame(GIFGlobals::Run& run, bool& isThere)
{
    HostFile& file = run.file;
    const GIFFrame last = std::exchange(run.frame, {});
    while (true) {
        const uint8_t block = file.ReadByte();
        if (file.Error())
            return file.Error();
        switch (block) {
        case 0:
            break;
        case kGIF_Extension:
            ReadExtension(run);
            break;
        case kGIF_Image:
            ReadImageDescriptor(file, run.frame);
            isThere = true;
            return file.Error();
        case kGIF_Trailer:
            run.frame = last;
            isThere = false;
            return kNoError;
        default:
            return kFormatCannotRead;
        }
    }
}

ResultCode GIFReadHeader(GIFGlobals::Run& run)
{
    constexpr int32_t kLargest = 32767;  // in the record
    HostFile& file = run.file;
    char signature[7] = {};
    if (file.Size() < 6 || file.Read(signature, 6))
        return kFormatCannotRead;
    if (std::strcmp(signature, "GIF87a") != 0 && std::strcmp(signature, "GIF89a") != 0)
        return kFormatCannotRead;
    run.width = file.ReadLittleEndian<uint16_t>();
    run.height = file.ReadLittleEndian<uint16_t>();
    const uint8_t flags = file.ReadByte();
    const uint8_t background = file.ReadByte();
    run.aspect = file.ReadByte();
    if (file.Error())
        return file.Error();
    if (std::min(run.width, run.height) < 1 || std::max(run.width, run.height) > kLargest)
        return kFormatCannotRead;

    ColorTable table;
    if (flags & 0x80) {
        run.background = background;
        table = {file.Position(), (flags & 7) + 1};
        file.Skip(3 << table.bits);
    }
    run.nextBlock = file.Position();
    if (const ResultCode error = Survey(run, table))
        return error;
    if (table.bits) {
        file.Seek(table.position);
        GIFReadColorTable(file, table.bits, run.colors);
    }
    return file.Error();
}

}  // namespace Project
