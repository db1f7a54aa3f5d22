#include "tests/formats/common/format_checks.h"

#include "foundation/base/platform.h"

#include "standin/direct/formats.h"
#include "standin/host/files.h"
#include "standin/host/module_memory.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

using namespace StandIn;

namespace {

class TestFile {
public:
    TestFile() = default;
    explicit TestFile(std::string_view content) { WriteFile(m_path, content); }
    ~TestFile()
    {
        std::error_code ignored;
        std::filesystem::remove(m_path, ignored);
    }

    const std::filesystem::path& Path() const { return m_path; }
    bool Exists() const { return std::filesystem::exists(m_path); }

private:
    std::filesystem::path m_path =
        std::filesystem::temp_directory_path() / ("format_test" + std::to_string(GetCurrentProcessId()));
};

// Making a file takes longer than reading most damaged ones, so they all come in the same.
class ChangingFile {
public:
    ~ChangingFile() { CloseHandle(m_handle); }

    void Fill(std::string_view content)
    {
        DWORD written = 0;
        SetFilePointer(m_handle, 0, nullptr, FILE_BEGIN);
        ::WriteFile(m_handle, content.data(), static_cast<DWORD>(content.size()), &written, nullptr);
        SetEndOfFile(m_handle);
    }
    const std::filesystem::path& Path() const { return m_file.Path(); }

private:
    TestFile m_file;
    HANDLE m_handle = CreateFileW(m_file.Path().c_str(), GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_DELETE,
                                  nullptr, CREATE_ALWAYS, 0, nullptr);
};

const PlugIn& Find(const char* format)
{
    return FindFormat(Module::Built(), format);
}

void ExpectClean(const Outcome& outcome)
{
    EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
}

void ExpectSuccess(const Outcome& outcome)
{
    EXPECT_TRUE(outcome.Succeeded()) << Describe(outcome);
    ExpectClean(outcome);
}

// The samples in colour, as many planes as both pictures have. Some formats read grey ones as indexed, or add
// a plane.
std::vector<uint8_t> VisibleSamples(const Picture& picture, int32_t planes)
{
    const size_t sampleBytes = picture.depth / 8;
    std::vector<uint8_t> samples;
    for (size_t at = 0; at < picture.samples.size(); at += picture.PixelBytes()) {
        for (int32_t plane = 0; plane < planes; ++plane) {
            const uint8_t* sample = &picture.samples[at + (picture.planes < 3 ? 0 : plane) * sampleBytes];
            samples.insert(samples.end(), sample, sample + sampleBytes);
        }
    }
    return samples;
}

void ExpectAlike(const Document& opened, const Document& saved)
{
    const Picture after = ExpandPalette(opened.picture);
    const Picture before = ExpandPalette(saved.picture);
    EXPECT_EQ(after.width, before.width);
    EXPECT_EQ(after.height, before.height);
    EXPECT_EQ(after.depth, before.depth);
    const int32_t planes = std::max(3, std::min(after.planes, before.planes));
    EXPECT_TRUE(after.samples == before.samples ||
                VisibleSamples(after, planes) == VisibleSamples(before, planes));
    EXPECT_EQ(opened.mode == kMode_Bitmap, saved.mode == kMode_Bitmap);
}

// Every call that a good run has made fails once: the first ones and the last show every place in the code.
// run(options) answers the outcome of a run of which the good one needs nothing special.
template <typename Run>
void FailEachCall(const Counts& calls, const Run& run)
{
    for (const auto& [call, count] : calls) {
        for (int32_t number = 1; number <= count;
             number = number < 5 ? number + 1 : std::max(number + 1, count)) {
            SCOPED_TRACE(testing::Message() << call << " " << number << " failing");
            const FormatOutcome outcome = run(RunOptions{.failure = {call, number}});
            // The host's code, or what stands for any failure while a file is written.
            EXPECT_TRUE(call != "advanceState" || outcome.result == kIoError ||
                        outcome.result == kWriteError);
        }
    }
    const auto questions = calls.find("abort");
    const int32_t asked = questions == calls.end() ? 0 : questions->second;
    EXPECT_GT(asked, 0);
    for (int32_t number = 1; number <= std::min(asked, 5); ++number) {
        SCOPED_TRACE(testing::Message() << "stopped at question " << number);
        EXPECT_EQ(run(RunOptions{.cancel = number}).result, kUserCancelled);
    }
}

void CheckFailuresOfWriting(const char* format, const Script& script, const Document& document)
{
    SCOPED_TRACE("writing");
    const std::string good = Save(format, document, script);
    const TestFile file;
    Document source = document;
    const int32_t memoryBlocks = BlocksOfModule();
    const FormatOutcome goodOutcome = Format(Find(format)).Write(source, file.Path(), {.script = script});
    FailEachCall(goodOutcome.calls, [&](RunOptions options) {
        options.script = script;
        Document failing = document;
        WriteFile(file.Path(), "older");
        Format plugIn(Find(format));
        const FormatOutcome outcome = plugIn.Write(failing, file.Path(), options);
        ExpectClean(outcome);
        EXPECT_EQ(ReadFile(file.Path()), outcome.Succeeded() ? good : "older");

        Document next = document;
        const FormatOutcome nextOutcome = plugIn.Write(next, file.Path(), {.script = script});
        ExpectSuccess(nextOutcome);
        EXPECT_EQ(ReadFile(file.Path()), good);
        EXPECT_EQ(nextOutcome.memoryBlocks, memoryBlocks);
        return outcome;
    });
}

void CheckFailuresOfReading(const char* format, const std::string& content)
{
    SCOPED_TRACE("reading");
    const TestFile file(content);
    Document good((Picture()));
    const FormatOutcome goodOutcome = Format(Find(format)).Read(file.Path(), good);
    FailEachCall(goodOutcome.calls, [&](const RunOptions& options) {
        Document failing((Picture()));
        Format plugIn(Find(format));
        const FormatOutcome outcome = plugIn.Read(file.Path(), failing, options);
        ExpectClean(outcome);
        EXPECT_EQ(failing.picture, outcome.Succeeded() ? good.picture : Picture());

        Document next((Picture()));
        ExpectSuccess(plugIn.Read(file.Path(), next));
        EXPECT_EQ(next.picture, good.picture);
        return outcome;
    });
}

class Damage {
public:
    std::string Apply(std::string file)
    {
        switch (Below(8)) {
        case 0:
            file.resize(Below(file.size()));
            return file;
        case 1:
            file.insert(Place(file), Below(20) + 1, static_cast<char>(Below(256)));
            return file;
        case 2:
        case 3:
            for (size_t count = Below(4) + 1; count > 0; --count)
                file[Place(file)] = static_cast<char>(Below(256));
            return file;
        case 4:
            file[Place(file)] ^= static_cast<char>(1 << Below(8));
            return file;
        default:
            SetLength(file);
            return file;
        }
    }

private:
    size_t Below(size_t limit) { return std::uniform_int_distribution<size_t>(0, limit - 1)(m_random); }

    // Headers are short and matter most; some formats have another at the end.
    size_t Place(const std::string& file)
    {
        const size_t header = std::min<size_t>(file.size(), 100);
        const size_t area = Below(8);
        return area < 5 ? Below(header) : area < 6 ? file.size() - 1 - Below(header) : Below(file.size());
    }

    void SetLength(std::string& file)
    {
        static constexpr uint32_t kExtremes[] = {0,          1,          2,          0x7F,       0x80,
                                                 0xFF,       0x100,      0x7FFF,     0x8000,     0xFFFF,
                                                 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, 0xFFFFFFF0, 0x40000000};
        const uint32_t value = kExtremes[Below(std::size(kExtremes))];
        const size_t bytes = size_t{1} << Below(3);
        const bool isBigEndian = Below(2);
        const size_t place = Place(file);
        for (size_t i = 0; i < bytes && place + i < file.size(); ++i)
            file[place + i] = static_cast<char>(value >> 8 * (isBigEndian ? bytes - 1 - i : i));
    }

    std::mt19937 m_random;
};

}  // namespace

Document MakeDocument(ImageMode mode, int32_t planes, int32_t depth, int32_t width, int32_t height)
{
    Document document(MakePicture(width, height, planes, depth), mode);
    Picture& picture = document.picture;
    if (mode == kMode_Bitmap) {
        for (uint8_t& sample : picture.samples)
            sample = sample < 128 ? 0 : 255;
    }
    // No more digits than the narrowest floating-point samples in a file have.
    for (size_t i = 0; depth == 32 && i < picture.samples.size() / sizeof(float); ++i)
        picture.Row<uint32_t>(0)[i] &= 0xFFFFE000;
    for (int32_t i = 0; i < 256 && mode == kMode_IndexedColor; ++i)
        picture.palette.push_back(
            {static_cast<uint8_t>(i * 7), static_cast<uint8_t>(255 - i), static_cast<uint8_t>(i * 31 + 5)});
    return document;
}

std::string Save(const char* format, Document document, const Script& script)
{
    const TestFile file;
    const FormatOutcome outcome = Format(Find(format)).Write(document, file.Path(), {.script = script});
    ExpectSuccess(outcome);
    return outcome.Succeeded() ? ReadFile(file.Path()) : std::string();
}

Document Open(const char* format, std::string_view content)
{
    const TestFile file(content);
    Document document((Picture()));
    ExpectSuccess(Format(Find(format)).Read(file.Path(), document));
    return document;
}

Animation OpenAnimation(const char* format, std::string_view content)
{
    const TestFile file(content);
    Document document((Picture()));
    const FormatOutcome outcome = Format(Find(format)).ReadAnimation(file.Path(), document);
    ExpectSuccess(outcome);
    return outcome.animation;
}

ResultCode ResultOfOpening(const char* format, std::string_view content)
{
    const TestFile file(content);
    Document document((Picture()));
    const FormatOutcome outcome = Format(Find(format)).Read(file.Path(), document);
    ExpectClean(outcome);
    return outcome.result;
}

void CheckFormat(const char* format, const Script& script, const Document& document)
{
    constexpr Point32 kSizes[] = {{1, 1}, {1, 2}, {2, 1}, {40, 3}, {3, 33}, {700, 1100}};
    const Picture& picture = document.picture;
    SCOPED_TRACE(testing::Message() << picture.planes << " planes of " << picture.depth << " bits, mode "
                                    << document.mode);
    for (const Point32& size : kSizes) {
        SCOPED_TRACE(testing::Message() << size.h << " x " << size.v);
        const Document each = MakeDocument(document.mode, picture.planes, picture.depth, size.h, size.v);
        ExpectAlike(Open(format, Save(format, each, script)), each);
    }
    const std::string file = Save(format, document, script);
    ExpectAlike(Open(format, file), document);
    CheckFailuresOfWriting(format, script, document);
    CheckFailuresOfReading(format, file);
}

void CheckChangedDocument(const char* format, const Script& script, const Document& document,
                          Document changed)
{
    changed.formatOptions = Open(format, Save(format, document, script)).formatOptions;
    const TestFile file;
    ExpectSuccess(Format(Find(format)).WriteAgain(changed, file.Path()));
    const Document opened = Open(format, ReadFile(file.Path()));
    ExpectAlike(opened, changed);
    EXPECT_GE(ExpandPalette(opened.picture).planes, changed.picture.planes);
}

void CheckSecondSave(const char* format, const Script& script, Document document)
{
    const TestFile file;
    Format plugIn(Find(format));
    ExpectSuccess(plugIn.Write(document, file.Path(), {.script = script}));
    const std::string first = ReadFile(file.Path());
    ExpectSuccess(plugIn.WriteAgain(document, file.Path()));
    EXPECT_EQ(ReadFile(file.Path()), first);
}

void CheckDamagedFiles(const char* format, const std::string& good, bool isAnimation)
{
    constexpr int kFiles = 2000;
    constexpr int32_t kSpace = 16 << 20;
    constexpr int64_t kUsualBytes = 4 << 20;
    constexpr int64_t kLargestExpansion = 1100;  // no way to pack a picture makes it smaller than that
    Damage damage;
    ChangingFile file;
    Format plugIn(Find(format));
    for (int i = 0; i < kFiles && !testing::Test::HasFailure(); ++i) {
        const std::string damaged = damage.Apply(good);
        file.Fill(damaged);
        Document document((Picture()));
        document.maximumSpace = kSpace;
        const FormatOutcome outcome =
            isAnimation ? plugIn.ReadAnimation(file.Path(), document) : plugIn.Read(file.Path(), document);
        ExpectClean(outcome);
        EXPECT_LE(outcome.mostLent, kUsualBytes + kLargestExpansion * static_cast<int64_t>(damaged.size()));
        if (testing::Test::HasFailure())
            WriteFile("damaged_" + std::string(format), damaged);  // to look at
    }
}
