#include "formats/gif/globals.h"

#include <algorithm>

namespace Project {

namespace {

constexpr ResultCode kBadCode = -1;
constexpr uint32_t kTransparentWhite = 0x00FFFFFF;

uint32_t PixelOf(const uint8_t (&color)[3])
{
    return color[0] | color[1] << 8 | color[2] << 16 | 0xFF000000;
}

void DescribeImage(GIFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    const GIFGlobals::Run& run = globals.run;
    SetImageSize(record, run.width, run.height);
    record.imageMode = run.isColor ? kMode_RGBColor : kMode_IndexedColor;
    record.depth = 8;
    record.planes = run.isColor ? 4 : 1;
    SetInterleavedPlanes(record, record.planes);
    record.rowBytes = run.width * record.planes;
    if (run.isColor)
        record.transparencyPlane = 3;
    if (run.frame.transparentIndex >= 0)
        record.transparentIndex = run.frame.transparentIndex;
    if (run.aspect) {
        record.hRes = 72 * kFixedOne;
        record.vRes = (run.aspect + 15) * (72 * kFixedOne / 64);
    }
    for (int32_t i = 0; i < 256; ++i) {
        record.redTable[i] = run.colors.levels[i][0];
        record.greenTable[i] = run.colors.levels[i][1];
        record.blueTable[i] = run.colors.levels[i][2];
    }
    record.colorTableSize = run.colors.count;
}

// The whole screen where frames are composed, if the host has room for it.
ResultCode AllocateBuffer(GIFGlobals& globals)
{
    constexpr int32_t kBandBytes = 1 << 16;
    const FormatRecord& record = *globals.record;
    GIFGlobals::Run& run = globals.run;
    const int64_t screenBytes = SizeOf({run.height, record.rowBytes});
    if (run.isComposed && screenBytes < HostBufferSpace(record.bufferProcs) / 2 &&
        !run.buffer.Allocate(record, screenBytes)) {
        run.rowsPerBand = run.height;
        return kNoError;
    }
    run.isComposed = false;
    run.rowsPerBand = std::clamp(kBandBytes / record.rowBytes, 1, run.height);
    return run.buffer.Allocate(record, SizeOf({run.rowsPerBand, record.rowBytes}));
}

// Takes a frame from the file to the host.
class FrameReader {
public:
    FrameReader(GIFGlobals& globals, const GIFFrame& previous)
        : m_record(*globals.record)
        , m_run(globals.run)
        , m_frame(globals.run.frame)
        , m_previous(previous)
        , m_seen(OnScreen(m_frame.area))
    {
    }

    ResultCode Read();

private:
    ResultCode Start();
    void ChooseColors();
    void PrepareScreen();
    ResultCode ReadRows();
    ResultCode ReadRow(uint8_t* row);
    void StorePixels(uint8_t* row) const;
    void FillRow(uint8_t* row, int32_t left, int32_t right) const;
    void FillBackground(const Rect32& area) const;
    ResultCode DeliverBackground(int32_t top, int32_t bottom);
    ResultCode Deliver(int32_t top, int32_t bottom);

    Rect32 OnScreen(const Rect32& area) const
    {
        return {std::min(area.top, m_run.height), std::min(area.left, m_run.width),
                std::min(area.bottom, m_run.height), std::min(area.right, m_run.width)};
    }
    uint8_t* Row(int32_t row) const { return m_run.buffer.Bytes() + int64_t{row} * m_record.rowBytes; }

    FormatRecord& m_record;
    GIFGlobals::Run& m_run;
    const GIFFrame& m_frame;
    const GIFFrame& m_previous;
    const Rect32 m_seen;  // of the frame
    int32_t m_background = 0;
};

ResultCode FrameReader::Read()
{
    if (const ResultCode error = Start())
        return error;
    if (m_run.isComposed)
        PrepareScreen();
    else if (const ResultCode error = DeliverBackground(0, m_seen.top))
        return error;
    if (const ResultCode error = ReadRows())
        return error;
    if (const ResultCode error =
            m_run.isComposed ? Deliver(0, m_run.height) : DeliverBackground(m_seen.bottom, m_run.height))
        return error;
    m_run.decoder.Finish();
    return m_run.decoder.HasMetBadCode() ? kBadCode : m_run.file.Error();
}

ResultCode FrameReader::Start()
{
    ChooseColors();
    const int32_t codeSize = m_run.file.ReadByte();
    if (codeSize < 2 || codeSize > 12)
        return kFormatCannotRead;
    m_run.decoder.Start(m_run.file, codeSize);
    return m_run.indexes.Reserve(m_frame.area.right - m_frame.area.left);
}

void FrameReader::ChooseColors()
{
    GIFColors colors = m_run.colors;
    if (m_frame.colorTableBits)
        GIFReadColorTable(m_run.file, m_frame.colorTableBits, colors);
    std::ranges::transform(colors.levels, m_run.pixels, PixelOf);
    m_background = m_run.background;
    if (m_frame.transparentIndex >= 0) {
        m_background = m_frame.transparentIndex;
        m_run.pixels[m_background] = kTransparentWhite;
    }
}

// The buffer still holds what the frames before this one have left.
void FrameReader::PrepareScreen()
{
    const bool isFirst = m_run.framesRead == 0;
    if (isFirst && !m_frame.Covers(m_run.width, m_run.height))
        FillBackground({0, 0, m_run.height, m_run.width});
    if (!isFirst && (m_previous.disposal == GIFFrame::kGivesWayToBackground ||
                     m_previous.disposal == GIFFrame::kGivesWayToPrevious))
        FillBackground(OnScreen(m_previous.area));
}

ResultCode FrameReader::ReadRows()
{
    const int32_t height = m_frame.area.bottom - m_frame.area.top;
    const int32_t rowsPerBand = m_frame.isInterlaced ? 1 : m_run.rowsPerBand;
    int32_t bandRows = 0;
    for (int32_t place = 0; place < height; ++place) {
        const int32_t row =
            m_frame.area.top + (m_frame.isInterlaced ? GIFInterlacedRow(place, height) : place);
        const bool isSeen = row < m_run.height;
        if (!isSeen && !m_frame.isInterlaced)
            break;
        if (const ResultCode error = ReadRow(isSeen ? Row(m_run.isComposed ? row : bandRows) : nullptr))
            return error;
        if (m_run.isComposed || !isSeen)
            continue;
        if (++bandRows < rowsPerBand && row + 1 < m_seen.bottom)
            continue;
        if (const ResultCode error = Deliver(row + 1 - bandRows, row + 1))
            return error;
        bandRows = 0;
    }
    return kNoError;
}

// A row below the screen has no place, but others may come after it.
ResultCode FrameReader::ReadRow(uint8_t* row)
{
    if (const ResultCode error = AskAbort(m_record))
        return error;
    m_run.decoder.Decode(m_run.indexes.Data(), m_frame.area.right - m_frame.area.left);
    if (m_run.decoder.IsCutOff())
        return kFormatCannotRead;
    if (row && !m_run.isComposed && m_seen.right - m_seen.left < m_run.width)
        FillRow(row, 0, m_run.width);
    if (row)
        StorePixels(row);
    ReportProgress(m_record, ++m_run.rowsDone, m_run.totalRows);
    return m_run.file.Error();
}

void FrameReader::StorePixels(uint8_t* row) const
{
    const uint8_t* indexes = m_run.indexes.Data();
    const int32_t count = m_seen.right - m_seen.left;
    if (!m_run.isColor) {
        std::copy_n(indexes, count, row + m_seen.left);
        return;
    }
    // What is transparent shows the frames before.
    const int32_t unchanged = m_run.isComposed ? m_frame.transparentIndex : -1;
    uint32_t* pixels = reinterpret_cast<uint32_t*>(row) + m_seen.left;
    for (int32_t i = 0; i < count; ++i) {
        if (indexes[i] != unchanged)
            pixels[i] = m_run.pixels[indexes[i]];
    }
}

void FrameReader::FillRow(uint8_t* row, int32_t left, int32_t right) const
{
    if (m_run.isColor) {
        auto* pixels = reinterpret_cast<uint32_t*>(row);
        std::fill(pixels + left, pixels + right, m_run.pixels[m_background]);
    } else {
        std::fill(row + left, row + right, static_cast<uint8_t>(m_background));
    }
}

void FrameReader::FillBackground(const Rect32& area) const
{
    for (int32_t row = area.top; row < area.bottom; ++row)
        FillRow(Row(row), area.left, area.right);
}

ResultCode FrameReader::DeliverBackground(int32_t top, int32_t bottom)
{
    for (int32_t next = top; top < bottom; top = next) {
        if (const ResultCode error = AskAbort(m_record))
            return error;
        next = std::min(top + m_run.rowsPerBand, bottom);
        FillBackground({0, 0, next - top, m_run.width});
        if (const ResultCode error = Deliver(top, next))
            return error;
    }
    return kNoError;
}

ResultCode FrameReader::Deliver(int32_t top, int32_t bottom)
{
    SetArea(m_record, {top, 0, bottom, m_run.width});
    return AdvanceState(m_record);
}

AnimationFrame::Disposal DisposalForHost(uint8_t disposal)
{
    switch (disposal) {
    case GIFFrame::kStays:
        return AnimationFrame::kStays;
    case GIFFrame::kGivesWayToBackground:
        return AnimationFrame::kGivesWay;
    default:
        return AnimationFrame::kUnspecified;
    }
}

// The record's data is there for the host only while it takes the frame.
ResultCode GIFDecodeImage(GIFGlobals& globals)
{
    GIFGlobals::Run& run = globals.run;
    const GIFFrame previous = run.frame;
    bool isThere = false;
    run.file.Seek(run.nextBlock);
    if (const ResultCode error = GIFFindFrame(run, isThere))
        return error;
    if (!isThere)
        return run.framesRead < run.frameCount ? kFormatCannotRead : kNoError;
    globals.record->data = run.buffer.Data();
    const ResultCode error = FrameReader(globals, previous).Read();
    globals.record->data = nullptr;
    if (error)
        return error;
    run.animation[run.framesRead] = {run.frame.delay, DisposalForHost(run.frame.disposal), {}};
    run.nextBlock = run.file.Position();
    ++run.framesRead;
    return kNoError;
}

// As a record of the standard for press photographs: its version, then the notice.
void OfferCopyright(const FormatRecord& record, const std::string& notice)
{
    constexpr uint8_t kHeader[] = {0x1C, 2, 0, 0, 2, 0, 2, 0x1C, 2, 0x74, 0};
    LentHandle handle;
    if (!record.propertyProcs || !record.propertyProcs->set ||
        handle.Allocate(record, std::size(kHeader) + 1 + notice.size()))
        return;
    char* end = std::copy(std::begin(kHeader), std::end(kHeader), handle.Data());
    *end++ = static_cast<char>(notice.size());
    std::ranges::copy(notice, end);
    record.propertyProcs->set(kHostSignature, "capt"_4cc, 0, 0, handle.Get());
    record.propertyProcs->set(kHostSignature, "cpyr"_4cc, 0, 1, nullptr);
}

}  // namespace

ResultCode GIFStartReading(GIFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    GIFGlobals::Run& run = globals.run;
    if (!CanExchangeBands(record))
        return kHostLacksCapability;
    if (const ResultCode error = CreateOptions<GIFOptions>(record))
        return error;
    FileOptionsOf(globals) = {};
    if (!run.file.OpenForReading(record))
        return kOutOfMemory;
    if (const ResultCode error = GIFReadHeader(run))
        return error;
    if (!AcceptsMode(record, run.isColor ? kMode_RGBColor : kMode_IndexedColor))
        return kFormatBadParameters;
    DescribeImage(globals);
    if (const ResultCode error = run.animation.Allocate(run.frameCount))
        return error;
    return AllocateBuffer(globals);
}

ResultCode GIFReadFirstFrame(GIFGlobals& globals)
{
    return GIFDecodeImage(globals);
}

// While the record has data afterwards, there are more.
ResultCode GIFReadNextFrame(GIFGlobals& globals)
{
    const ResultCode error = GIFDecodeImage(globals);
    if (!error && globals.run.framesRead < globals.run.frameCount)
        globals.record->data = globals.run.buffer.Data();
    return error;
}

ResultCode GIFFinishReading(GIFGlobals& globals)
{
    constexpr FourCharCode kStop = "stop"_4cc;
    const FormatRecord& record = *globals.record;
    const GIFGlobals::Run& run = globals.run;
    if (!run.copyright.empty())
        OfferCopyright(record, run.copyright);
    if (run.frameCount < 2 || run.framesRead < run.frameCount)
        return kNoError;
    const AcquiredSuite<AnimationSuite> suite(record.basicSuite);
    const bool isStopped =
        suite && suite->setFrames(run.animation.begin(), run.frameCount, run.playCount, 1) == kStop;
    return isStopped ? kUserCancelled : kNoError;
}

}  // namespace Project
