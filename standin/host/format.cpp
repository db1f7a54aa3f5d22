/*
 * Drives a format plug-in through reading or writing a file and plays the host for it. A FormatRun
 * fills a FormatRecord, lends it to the entry point selector by selector and copies it back after
 * each call. Pixels move in bands: the format describes one in the record, and ExchangeBand copies
 * it between the format's buffer and a picture. After reading, the record's last state becomes a
 * new Document; writing goes to a temporary file that gets the real name on success. Options and
 * colour profile travel as handles, which Finish takes back.
 */
#include "standin/host/format.h"

#include "foundation/base/platform.h"

#include "host/selectors.h"
#include "standin/host/availability.h"
#include "standin/host/band.h"
#include "standin/host/host.h"
#include "standin/host/modes.h"

#include <algorithm>
#include <array>
#include <memory>

namespace StandIn {

namespace {

constexpr int32_t kWhite16 = 32768;
constexpr uint32_t kAllModes = ~0u;

constexpr Fixed Share(double value)
{
    return static_cast<Fixed>(value * kFixedOne + 0.5);
}
constexpr Fixed kDisplayPrimaries[] = {Share(0.3127), Share(0.3290), Share(0.64), Share(0.33),
                                       Share(0.30),   Share(0.60),   Share(0.15), Share(0.06)};

std::string NameOf(int16_t selector)
{
    static constexpr const char* kTasks[] = {"read", "options", "estimate", "write"};
    static constexpr const char* kPhases[] = {"prepare", "start", "continue", "finish"};
    if (selector == kFormat_About)
        return "about";
    if (selector < kFormat_ReadPrepare || selector > kFormat_WriteFinish)
        return "selector " + std::to_string(selector);
    // Relies on four phases per task in unbroken sequence: 9 past the first selector gives 9 / 4 =
    // 2 and 9 % 4 = 1, which is "estimate start".
    const int32_t at = selector - kFormat_ReadPrepare;
    return std::string(kTasks[at / 4]) + " " + kPhases[at % 4];
}

// A reader may count up to another white than the host.
void ScaleToHost(Picture& picture, int32_t white)
{
    if (picture.depth != 16 || white == kWhite16 || white <= 0)
        return;
    // Runs over the whole buffer at once; its size counts bytes, hence the division. With a white
    // of 65535, sample 65535 becomes 32768, and 32768 becomes (32768 * 32768 + 32767) / 65535 =
    // 16384.
    uint16_t* samples = picture.Row<uint16_t>(0);
    for (size_t i = 0; i < picture.samples.size() / sizeof(uint16_t); ++i)
        samples[i] = static_cast<uint16_t>((int64_t{samples[i]} * kWhite16 + white / 2) / white);
}

using FileName = std::array<wchar_t, MAX_PATH>;

// Picks where the format finds its data: in the run's own object, in one static object per Content
// type that runs have in common, or in a fresh block for each call. The fresh block is made while
// the last one still exists, so its address differs. Only the storage is returned; the caller has
// to copy the content in.
template <typename Content>
Content& At(Place place, Content& own, std::unique_ptr<Content>& elsewhere)
{
    static Content shared;
    if (place == Place::Anywhere)
        elsewhere = std::make_unique<Content>();  // the last one goes only then
    return place == Place::OfItsOwn ? own : place == Place::Shared ? shared : *elsewhere;
}

// One run from the first selector to the last. The callback for the next band finds it through `current`.
class FormatRun {
public:
    FormatRun(const PlugIn& plugIn, Document& document, const RunOptions& options, intptr_t& data);
    ~FormatRun() { current = m_outer; }

    FormatOutcome Read(const std::filesystem::path& file, bool withAllFrames);
    FormatOutcome Write(const std::filesystem::path& file, int16_t firstSelector);
    FormatOutcome Call(std::span<const int16_t> selectors);

private:
    void SetFile(const std::filesystem::path& file);
    void DescribeDocument();
    void DescribeColors();
    void OfferOptions();
    void OfferImageResources();
    void OfferColorProfile();

    ResultCode Call(int16_t selector);
    ResultCode CallInTurn(int16_t first, int16_t last);
    ResultCode Advance();
    ResultCode ExchangeBand();

    ResultCode ReadFurtherFrames();
    void TakeImageResources();
    ResultCode MakePicture();
    void TakeDocument();
    void TakeOptions(bool keep);
    void TakeColorProfile(bool keep);
    void Finish(ResultCode result);

    static inline thread_local FormatRun* current = nullptr;

    // Runs can nest on a thread: the outer one is put aside here and comes back in the destructor,
    // so that advanceState reaches the innermost.
    FormatRun* const m_outer = std::exchange(current, this);
    const PlugIn& m_plugIn;
    Document& m_document;
    intptr_t& m_data;
    const std::function<void(int16_t)> m_beforeSelector;
    const Place m_recordPlace;
    const Place m_fileNamePlace;

    DocumentDescription m_description;
    // The host's own copy. The format works on *m_lent, which may be another object, and only the
    // copying in Call and Advance keeps the two alike.
    FormatRecord m_record = {};
    FormatRecord* m_lent = &m_record;  // the record where the format has it
    std::unique_ptr<FormatRecord> m_recordElsewhere;
    FileName m_fileName = {};
    std::unique_ptr<FileName> m_fileNameElsewhere;
    DescriptorParameters m_descriptorParameters = {};
    Handle m_ownResources = nullptr;  // lent to the format while it writes
    bool m_isReading = false;
    Picture m_picture;  // being read
    std::string m_imageResources;
    FormatOutcome m_outcome;
};

FormatRun::FormatRun(const PlugIn& plugIn, Document& document, const RunOptions& options, intptr_t& data)
    : m_plugIn(plugIn)
    , m_document(document)
    , m_data(data)
    , m_beforeSelector(options.beforeSelector)
    , m_recordPlace(options.formatRecord)
    , m_fileNamePlace(options.fileName)
    , m_description(document)
{
    StartRun(options, document);
    TheHost().plugInName = plugIn.name;
    m_descriptorParameters = MakeDescriptorParameters(options);
    OfferServices(m_record, m_descriptorParameters);
    m_record.newHandle = TheHandleProcs()->create;
    m_record.advanceState = [] { return current->Advance(); };
    m_record.documentInfo = m_description.Info();
    m_record.maxData = document.maximumSpace;
    m_record.supportedModes = kAllModes;
    m_record.hostSupports32BitCoordinates = 1;
    m_record.canUseColorProfile = 1;
    std::ranges::copy(kDisplayPrimaries, m_record.displayPrimaries);
    m_record.transparencyPlane = -1;
    m_record.transparentIndex = -1;
    m_record.maximumSample = kWhite16;
    for (int16_t plane = 0; plane < 16; ++plane)
        m_record.planeMap[plane] = plane;
    DescribeDocument();
    OfferOptions();
    if (options.changeFormatRecord)
        options.changeFormatRecord(m_record);
}

void FormatRun::SetFile(const std::filesystem::path& file)
{
    // One character less than the array holds, so that a zero from its initialisation still ends
    // the name.
    file.native().copy(m_fileName.data(), m_fileName.size() - 1);
    m_record.file = m_fileName.data();
}

void FormatRun::DescribeDocument()
{
    const Picture& picture = m_document.picture;
    if (picture.samples.empty())
        return;
    const Json::List& mostPlanes = m_plugIn.properties["FormatMaxChannels"].Items();
    int32_t planes = picture.planes;
    // The format's limit for the mode caps the planes: of 4 planes with a limit of 3, 3 are
    // announced. For RGB there is then no transparency plane either, as 3 > 3 fails.
    if (const size_t mode = m_document.mode; mode < mostPlanes.size() && mostPlanes[mode].Integer() > 0)
        planes = std::min(planes, static_cast<int32_t>(mostPlanes[mode].Integer()));
    m_record.imageMode = m_document.mode;
    m_record.imageWidth32 = picture.width;
    m_record.imageHeight32 = picture.height;
    m_record.imageWidth = static_cast<int16_t>(picture.width);
    m_record.imageHeight = static_cast<int16_t>(picture.height);
    // A bitmap is announced with 1 bit, whatever the picture's depth; in the other direction
    // MakePicture makes 8 bits of it.
    m_record.depth = static_cast<int16_t>(m_document.mode == kMode_Bitmap ? 1 : picture.depth);
    m_record.planes = static_cast<int16_t>(planes);
    m_record.hRes = m_record.vRes = static_cast<Fixed>(m_document.resolution * kFixedOne);
    // A format that can't write transparency gets it as a further channel.
    const Json& flags = m_plugIn.properties["FormatFlags"];
    // Transparency comes right after the colours, at plane 3 for RGB. A format without FormatFlags
    // counts as able to write it.
    if (planes > m_document.ColorPlanes() && (flags.IsNull() || flags["CanWriteTransparency"].Flag()))
        m_record.transparencyPlane = m_document.ColorPlanes();
    DescribeColors();
}

void FormatRun::DescribeColors()
{
    const std::vector<PaletteColor>& palette = m_document.picture.palette;
    // All 256 entries are set. Past the palette, a grey image gets the value i for entry i, and a
    // bitmap gets white for entry 0.
    for (size_t i = 0; i < 256; ++i) {
        PaletteColor color;
        if (i < palette.size())
            color = palette[i];
        else if (m_document.mode == kMode_GrayScale)
            color.red = color.green = color.blue = static_cast<uint8_t>(i);
        else if (m_document.mode == kMode_Bitmap && i == 0)
            color.red = color.green = color.blue = 255;
        m_record.redTable[i] = color.red;
        m_record.greenTable[i] = color.green;
        m_record.blueTable[i] = color.blue;
    }
    m_record.colorTableSize = static_cast<int32_t>(palette.size());
    // Only the first entry with alpha 0 counts, as the record has room for one index. Without any
    // it stays -1.
    const auto transparent = std::ranges::find(palette, 0, &PaletteColor::alpha);
    if (transparent != palette.end())
        m_record.transparentIndex = static_cast<int32_t>(transparent - palette.begin());
}

void FormatRun::OfferOptions()
{
    const FormatOptions& options = m_document.formatOptions;
    if (options.format == m_plugIn.name)
        m_record.options = TheHost().memory.NewHandle(options.content.data(), options.content.size());
}

void FormatRun::OfferImageResources()
{
    const std::string& resources = m_document.imageResources;
    if (resources.empty())
        return;
    // Remembered apart from the record, so that Finish frees this handle even if the format puts
    // another in its place.
    m_ownResources = TheHost().memory.NewHandle(resources.data(), resources.size());
    m_record.imageResources = m_ownResources;
    m_record.imageResourcesSize = static_cast<int32_t>(resources.size());
}

void FormatRun::OfferColorProfile()
{
    const std::string& profile = m_document.colorProfile;
    if (profile.empty())
        return;
    m_record.colorProfile = TheHost().memory.NewHandle(profile.data(), profile.size());
    m_record.colorProfileSize = static_cast<int32_t>(profile.size());
}

ResultCode FormatRun::Call(int16_t selector)
{
    if (m_beforeSelector)
        m_beforeSelector(selector);
    ResultCode result = kNoError;
    AboutRecord about = MakeAboutRecord();
    if (m_fileNamePlace != Place::OfItsOwn) {
        // The name has to be placed before the record is copied, since that copy carries the
        // pointer to it.
        FileName& fileName = At(m_fileNamePlace, m_fileName, m_fileNameElsewhere);
        fileName = m_fileName;
        m_record.file = fileName.data();
    }
    // Kept in a member because Advance needs it while the format is still inside the call. With
    // Place::OfItsOwn it is m_record itself, and the copying changes nothing.
    m_lent = &At(m_recordPlace, m_record, m_recordElsewhere);
    *m_lent = m_record;
    void* record = selector == kFormat_About ? static_cast<void*>(&about) : m_lent;
    m_plugIn.entry(selector, record, &m_data, &result);
    m_record = *m_lent;
    if (!TheHost().memory.IsIntact())
        TheHost().calls.Blame("something was written beside a buffer at " + NameOf(selector));
    m_outcome.steps.push_back({NameOf(selector), result, m_record});
    return result;
}

// The selectors from first to last must be consecutive numbers. The first failure ends the series
// and is returned.
ResultCode FormatRun::CallInTurn(int16_t first, int16_t last)
{
    ResultCode result = kNoError;
    for (int16_t selector = first; selector <= last && !result; ++selector)
        result = Call(selector);
    return result;
}

// Once start has succeeded, the finish selector follows in any case, and an earlier error outranks
// its own. A format that never asked for a band still gets a picture of the announced size.
// TakeDocument has to come before Finish, which stores options and profile in the document; the
// other way round they would be lost.
FormatOutcome FormatRun::Read(const std::filesystem::path& file, bool withAllFrames)
{
    TheHost().animation = {};
    m_isReading = true;
    SetFile(file);
    ResultCode result = CallInTurn(kFormat_ReadPrepare, kFormat_ReadStart);
    if (!result) {
        TakeImageResources();
        result = Call(kFormat_ReadContinue);
        if (!result && withAllFrames)
            result = ReadFurtherFrames();
        const ResultCode finishing = Call(kFormat_ReadFinish);
        if (!result)
            result = finishing;
    }
    if (!result)
        result = MakePicture();  // unless a band has come
    if (!result)
        TakeDocument();
    Finish(result);
    m_outcome.animation.frames = TheHost().animation.frames;
    m_outcome.animation.playCount = TheHost().animation.playCount;
    return std::move(m_outcome);
}

// There are more as long as the format keeps data for them.
ResultCode FormatRun::ReadFurtherFrames()
{
    // The first frame is copied, then m_picture is emptied for each further one, so that
    // MakePicture makes a new picture at its first band. The frame selectors go out at least once.
    // A frame that has its picture is kept even if one of its selectors fails.
    std::vector<Picture>& pictures = m_outcome.animation.pictures;
    pictures.push_back(m_picture);
    ResultCode result = kNoError;
    do {
        m_picture = Picture();
        result = CallInTurn(kFormat_FramePrepare, kFormat_FrameFinish);
        if (!m_picture.samples.empty())
            pictures.push_back(std::move(m_picture));
    } while (!result && m_record.data);
    // The document shows the first frame, so that one goes back to where TakeDocument looks.
    m_picture = pictures.front();
    return result;
}

// A failed write leaves an existing file as it was, since the format only gets the name with
// ".new" at its end. Start has already described the first band, so it is filled before the
// continue selector; advanceState fills the later ones.
FormatOutcome FormatRun::Write(const std::filesystem::path& file, int16_t firstSelector)
{
    std::filesystem::path newFile = file;
    newFile += ".new";
    SetFile(newFile);
    OfferImageResources();
    OfferColorProfile();
    ResultCode result = CallInTurn(firstSelector, kFormat_WriteStart);
    if (!result) {
        result = ExchangeBand();
        if (!result)
            result = Call(kFormat_WriteContinue);
        const ResultCode finishing = Call(kFormat_WriteFinish);
        if (!result)
            result = finishing;
    }
    Finish(result);
    std::error_code ignored;
    // A failed removal is ignored, as the outcome already holds an error. A failed rename throws,
    // because otherwise the outcome would report a file that isn't there.
    if (result)
        std::filesystem::remove(newFile, ignored);
    else
        std::filesystem::rename(newFile, file);
    return std::move(m_outcome);
}

FormatOutcome FormatRun::Call(std::span<const int16_t> selectors)
{
    ResultCode result = kNoError;
    for (const int16_t selector : selectors)
        result = Call(selector);
    Finish(result);
    return std::move(m_outcome);
}

ResultCode FormatRun::Advance()
{
    // The format is still inside Call, which copies the record back only on return. Without this
    // copy, ExchangeBand would work with the band from before the call.
    m_record = *m_lent;
    return TheHost().calls.Enter("advanceState") ? kIoError : ExchangeBand();
}

ResultCode FormatRun::ExchangeBand()
{
    if (!TheHost().memory.IsIntact())
        TheHost().calls.Blame("something was written beside a buffer before advanceState");
    const Band band(m_record);
    if (!m_isReading)
        return band.FillFrom(m_document.picture);
    if (const ResultCode error = MakePicture())
        return error;
    return band.CopyTo(m_picture);
}

// The format may dispose of them in the next call.
void FormatRun::TakeImageResources()
{
    if (m_record.imageResources)
        m_imageResources.assign(*m_record.imageResources, m_record.imageResourcesSize);
}

// At the first band, when everything about the image is known.
ResultCode FormatRun::MakePicture()
{
    if (!m_picture.samples.empty())
        return kNoError;
    const bool isLarge = m_record.pluginUses32BitCoordinates;
    const int32_t width = isLarge ? m_record.imageWidth32 : m_record.imageWidth;
    const int32_t height = isLarge ? m_record.imageHeight32 : m_record.imageHeight;
    const int32_t depth = m_record.depth == 1 ? 8 : m_record.depth;
    if (width < 1 || height < 1 || m_record.planes < 1 || (depth != 8 && depth != 16 && depth != 32) ||
        m_record.imageMode < 0 || m_record.imageMode > kMode_Gray32) {
        TheHost().calls.Blame("the format announces an image that can't be");
        return kFormatBadParameters;
    }
    // The limit is turned into samples: 1000 by 1000 with 3 planes is 3000000, too many at 16 bits
    // for a maximumSpace of 4000000, which holds 2000000.
    if (int64_t{width} * height * m_record.planes > m_document.maximumSpace / (depth / 8))
        return kOutOfMemory;
    m_picture = Picture(width, height, m_record.planes, depth);
    return kNoError;
}

void FormatRun::TakeDocument()
{
    auto mode = static_cast<ImageMode>(m_record.imageMode);
    // The announced mode's name and the depth decide together. If FindMode has no such pair, the
    // announced mode stands.
    if (const ModeInfo* info = FindMode(InfoOf(mode).name, m_record.depth))
        mode = info->mode;
    if (mode == kMode_IndexedColor) {
        // All 256 entries are taken, whatever colorTableSize says. A transparentIndex of -1
        // matches none, so each gets alpha 255.
        for (int32_t i = 0; i < 256; ++i)
            m_picture.palette.push_back({m_record.redTable[i], m_record.greenTable[i], m_record.blueTable[i],
                                         static_cast<uint8_t>(i == m_record.transparentIndex ? 0 : 255)});
    }
    ScaleToHost(m_picture, m_record.maximumSample);
    m_picture.resolution = static_cast<double>(m_record.hRes) / kFixedOne;
    Document document(std::move(m_picture), mode);
    document.maximumSpace = m_document.maximumSpace;
    document.properties = std::move(m_document.properties);
    document.resources = std::move(m_document.resources);
    document.imageResources = std::move(m_imageResources);
    m_document = std::move(document);
}

void FormatRun::TakeOptions(bool keep)
{
    Memory& memory = TheHost().memory;
    const Handle options = m_record.options;
    if (!memory.IsHandle(options))
        return;
    // Also done after writing, so that WriteAgain can skip the options selectors and still offer
    // these.
    if (keep)
        m_document.formatOptions = {m_plugIn.name, std::string(*options, memory.BlockOf(options).Size())};
    memory.FreeHandle(options);
}

void FormatRun::TakeColorProfile(bool keep)
{
    Memory& memory = TheHost().memory;
    const Handle profile = m_record.colorProfile;
    if (!memory.IsHandle(profile))
        return;
    if (keep)
        m_document.colorProfile.assign(*profile, m_record.colorProfileSize);
    memory.FreeHandle(profile);
}

// Options and profile reach the document only after success, but their handles are freed either
// way, whether they came from the host or from the format.
void FormatRun::Finish(ResultCode result)
{
    m_outcome.result = result;
    TakeRecordedScript(m_descriptorParameters, m_outcome);
    TheHost().memory.FreeHandle(m_ownResources);
    TakeOptions(!result);
    TakeColorProfile(!result);
    EndRun(m_outcome);
}

}  // namespace

FormatOutcome Format::Read(const std::filesystem::path& file, Document& document, const RunOptions& options)
{
    return Read(file, document, options, false);
}

FormatOutcome Format::ReadAnimation(const std::filesystem::path& file, Document& document,
                                    const RunOptions& options)
{
    return Read(file, document, options, true);
}

FormatOutcome Format::Read(const std::filesystem::path& file, Document& document, const RunOptions& options,
                           bool withAllFrames)
{
    // What the document was before is no concern of the format's.
    Document opened((Picture()));
    opened.maximumSpace = document.maximumSpace;
    opened.properties = document.properties;
    FormatOutcome outcome = FormatRun(m_plugIn, opened, options, m_data).Read(file, withAllFrames);
    if (outcome.Succeeded())
        document = std::move(opened);
    return outcome;
}

FormatOutcome Format::Write(Document& document, const std::filesystem::path& file, const RunOptions& options)
{
    return Write(document, file, options, kFormat_OptionsPrepare);
}

FormatOutcome Format::WriteAgain(Document& document, const std::filesystem::path& file,
                                 const RunOptions& options)
{
    // Starts past the options selectors, so the format has to go by the options that an earlier
    // run left in the document.
    return Write(document, file, options, kFormat_EstimatePrepare);
}

FormatOutcome Format::Write(Document& document, const std::filesystem::path& file, const RunOptions& options,
                            int16_t firstSelector)
{
    FormatOutcome outcome;
    outcome.refusal = WhyUnavailable(m_plugIn.properties, document);
    if (outcome.refusal.empty())
        return FormatRun(m_plugIn, document, options, m_data).Write(file, firstSelector);
    outcome.result = kFilterBadMode;
    return outcome;
}

FormatOutcome Format::Call(Document& document, std::span<const int16_t> selectors, const RunOptions& options)
{
    return FormatRun(m_plugIn, document, options, m_data).Call(selectors);
}

}  // namespace StandIn
