#include "formats/paths/globals.h"

#include "foundation/base/platform.h"

#include "host/selectors.h"
#include "standin/host/export.h"
#include "standin/host/files.h"
#include "standin/host/host.h"
#include "tests/dialogs/dialog_run.h"

#include <dlgs.h>
#include <gtest/gtest.h>

#include <thread>

using namespace StandIn;

namespace {

// The first and third share a name, so a search by name has to settle on one. The second has a
// name of 202 bytes ending in a UTF-8 character, and a text without a final line end. The third
// holds a zero byte, which is why its length of 4 is given: a plain literal would end at once.
const Path kPaths[] = {
    {"Outline", "0 0 m\r612 792 l\rS\r"},
    {std::string(200, 'n') + "\xC3\xBC", "%second without a line end"},
    {"Outline", std::string("\0\n3\r", 4), true},
};

// What stands in every file around the paths.
std::string MakeFile(const std::string& name, const std::string& size, const std::string& exactSize,
                     const std::string& paths)
{
    // The paths go in exactly as they are. After the second of kPaths, which has no line end,
    // %%Trailer therefore follows on the same line.
    return "%!PS-Tarvik-2.0\r%%Creator: Tarvik Lumeno(TM) Pen Path Export 7.0\r%%Title: (" + name +
           ")\r%%DocumentNeededResources: procset Tarvik_packedarray 2.0 0\r"
           "%%+ procset Tarvik_DraftelA_QZ3 1.0 1\r%%ColorUsage: Black&White\r%%BoundingBox: 0 0 " +
           size + "\r%%HiResBoundingBox: 0 0 " + exactSize + "\r%QZ3_Cropmarks: 0 0 " + exactSize +
           "\r%%DocumentPreview: None\r%%EndComments\r%%BeginProlog\r"
           "%%IncludeResource: procset Tarvik_packedarray 2.0 0\rTarvik_packedarray /initialize get exec\r"
           "%%IncludeResource: procset Tarvik_DraftelA_QZ3 1.0 1\r%%EndProlog\r%%BeginSetup\r"
           "Tarvik_DraftelA_QZ3 /initialize get exec\rn\r%%EndSetup\r0.0 0.0 0.0 1.0 k\r"
           "0 i 0 J 0 j 1 w 4 M []0 d\r%%Note:\r" +
           paths + "%%Trailer\r%%EOF\r";
}

// The defaults make a page of 612 x 792 points: 2550 * 72 / 300 = 612 and 3300 * 72 / 300 = 792.
// Expected() relies on these numbers, so a test with another size must call MakeFile itself.
Document MakeDocument(std::span<const Path> paths, int32_t width = 2550, int32_t height = 3300,
                      double resolution = 300)
{
    Document document(Picture(width, height, 1));
    document.resolution = resolution;
    SetPaths(document, paths);
    return document;
}

class PathsExport : public testing::Test {
protected:
    ~PathsExport() override
    {
        // With an error code, a removal that fails, say because the file is still open, doesn't
        // throw. An exception leaving the destructor would end the whole test program.
        std::error_code ignored;
        std::filesystem::remove(m_file, ignored);
    }

    // Checks that the export has left nothing open.
    ExportOutcome Run(Document document, const RunOptions& options)
    {
        ExportOutcome outcome = Export("DraftelExport").Run(document, m_file, options);
        EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
        return outcome;
    }
    std::string Written() const { return ReadFile(m_file); }
    std::string Expected(const std::string& paths) const
    {
        return MakeFile(m_name, "612 792", "612 792", paths);
    }

    // Must stay declared before m_file, which is initialised from it. The parentheses and the
    // UTF-8 letter also have to reach the title line of the file unchanged.
    const std::string m_name = "paths (" + std::to_string(GetCurrentProcessId()) + ") \xC3\xBC.qz";
    const std::filesystem::path m_file = std::filesystem::temp_directory_path() / PathOf(m_name);
};
using PathsExportDisplay = PathsExport;

Script Choose(const char* choice)
{
    return {{"PthS", Enumeration{choice}}};
}

Script ChoosePath(const std::string& name)
{
    return {{"PthS", Enumeration{"SngP"}}, {"WhcP", Reference{"Path", name}}};
}

}  // namespace

TEST_F(PathsExport, WritesTheseBytes)
{
    // If the export didn't cut the old file off, the rest of these bytes would follow %%EOF and
    // the first comparison would fail.
    WriteFile(m_file, std::string(5000, 'x'));  // an older file, longer than the new one
    const std::string all = kPaths[0].text + kPaths[1].text + kPaths[2].text;
    // An empty script writes no paths, just like DcBn, and so does a name that differs only in
    // case. In these cases the export still succeeds and writes the frame.
    const struct {
        size_t paths;
        Script script;
        std::string text;
    } cases[] = {
        {0, Choose("AllP"), ""},
        {1, Choose("AllP"), kPaths[0].text},
        {3, Choose("AllP"), all},
        {3, Choose("DcBn"), ""},
        {3, {}, ""},
        {3, ChoosePath(kPaths[1].name), kPaths[1].text},
        {3, ChoosePath("Outline"), kPaths[0].text},  // the first of two
        {3, ChoosePath("outline"), ""},
    };
    for (const auto& c : cases) {
        const ExportOutcome outcome =
            Run(MakeDocument({kPaths, c.paths}), {.script = c.script, .playInfo = kPlay_WithoutAsking});
        EXPECT_TRUE(outcome.Succeeded()) << Describe(outcome);
        EXPECT_EQ(Written(), Expected(c.text));
    }
    // 201 pixels at 144 per inch are 201 * 72 / 144 = 100.5 points. The plain bounding box cuts
    // this to 100, while the exact one keeps the fraction.
    Run(MakeDocument({}, 201, 100, 144), {});
    EXPECT_EQ(Written(), MakeFile(m_name, "100 50", "100.5 50", ""));
    // Neither side fits into a signed 16-bit number as pixels, but in points they are 40000 * 72 /
    // 300 = 9600 and 16800, which is within the limit.
    Run(MakeDocument({}, 40'000, 70'000, 300), {});
    EXPECT_EQ(Written(), MakeFile(m_name, "9600 16800", "9600 16800", ""));
}

TEST_F(PathsExport, RecordsWhatItHasDone)
{
    // A path that doesn't exist is recorded as DcBn, not under the name that was asked for, so
    // playing the recording back asks for what was really done.
    const struct {
        Script asked, recorded;
    } cases[] = {
        {Choose("AllP"), Choose("AllP")},
        {ChoosePath(kPaths[1].name), ChoosePath(kPaths[1].name)},
        {ChoosePath("gone"), Choose("DcBn")},
    };
    for (const auto& c : cases) {
        Script expected = {{"In  ", FileName{m_file}}};
        for (const auto& [key, value] : c.recorded.Entries())
            expected.Set(key, value);
        const ExportOutcome outcome = Run(MakeDocument(kPaths), {.script = c.asked});
        EXPECT_EQ(outcome.recorded, expected);
    }
}

TEST_F(PathsExport, FindsNamesWithoutAZeroAtTheirEnd)
{
    Document document = MakeDocument(kPaths);
    // Renames the third path (the index counts from 0) with a view of exactly four characters, so
    // no terminating zero is part of the name.
    document.properties.Set("unmp", std::u16string_view(u"Last"), 2);
    Run(document, {.script = ChoosePath("Last")});
    EXPECT_EQ(Written(), Expected(kPaths[2].text));
}

TEST_F(PathsExport, ReportsEveryFailureOfTheHost)
{
    const Script script = ChoosePath(kPaths[1].name);
    for (const Script& each : {script, Choose("AllP")}) {
        // An undisturbed run counts how often each host function is called. Then every single call
        // is made to fail in a run of its own: a function called three times gives three runs. The
        // good bytes must be read before these runs, since they write to the same file.
        const Counts calls = Run(MakeDocument(kPaths), {.script = each}).calls;
        const std::string good = Written();
        for (const auto& [call, count] : calls) {
            for (int32_t number = 1; number <= count; ++number) {
                SCOPED_TRACE(testing::Message() << call << " " << number << " failing");
                const ExportOutcome outcome =
                    Run(MakeDocument(kPaths), {.script = each, .failure = {call, number}});
                EXPECT_TRUE(outcome.result == kGeneralFailure || Written() == good) << Describe(outcome);
            }
        }
    }
}

TEST_F(PathsExport, KeepsThePathsBeforeTheUserStopsIt)
{
    const ExportOutcome outcome = Run(MakeDocument(kPaths), {.script = Choose("AllP"), .cancel = 2});
    EXPECT_EQ(outcome.result, kGeneralFailure);
    // Even a stopped export leaves a complete file: the first path is followed by the trailer,
    // though the result is a failure.
    EXPECT_EQ(Written(), Expected(kPaths[0].text));
}

TEST_F(PathsExport, FailsWithoutAPlaceForTheFile)
{
    Document document = MakeDocument(kPaths);
    Export plugIn("DraftelExport");
    // m_file is no folder, so nothing can be created below it.
    EXPECT_EQ(plugIn.Run(document, m_file / "none" / "x.qz").result, kGeneralFailure);
    EXPECT_EQ(plugIn.Call(document, std::vector<int16_t>{1}).result, kGeneralFailure) << "no file is named";
    if (const std::filesystem::path fullDisk = "Z:\\dev\\full"; std::filesystem::exists(fullDisk)) {
        EXPECT_EQ(plugIn.Run(document, fullDisk).result, kGeneralFailure);
    }
    // Without the property functions the export can't ask for the paths, and must report this
    // instead of calling through a null pointer.
    const auto takeProperties = [](ExportRecord& record) { record.propertyProcs = nullptr; };
    EXPECT_EQ(Run(document, {.changeExportRecord = takeProperties}).result, kGeneralFailure);
}

// Where nobody reads it, the host hears of it.
TEST_F(PathsExportDisplay, RefusesDocumentsThatAreTooLarge)
{
    const std::wstring message = L"The document is too big for the coordinate space of Draftel.";
    // The message box blocks the thread that runs the export, so another one has to wait for the
    // box, check its text and close it.
    std::thread person([&] {
        HWND box = WaitForWindow(L"");
        EXPECT_EQ(GetChildText(box, L"Static"), message);
        Click(GetDlgItem(box, IDOK));
    });
    // 16384 pixels at 36 per inch are 32768 points, one more than the largest size accepted. The
    // 32767 points further down just fit.
    const Document tooLarge = MakeDocument({}, 16384, 1, 36);
    EXPECT_EQ(Run(tooLarge, {.playInfo = kPlay_WithoutAsking}).result, kNoError);
    person.join();
    EXPECT_EQ(Run(tooLarge, {}).result, kGeneralFailure);
    EXPECT_FALSE(exists(m_file));
    EXPECT_TRUE(Run(MakeDocument({}, 32767, 1, 72), {}).Succeeded());
    EXPECT_EQ(Written(), MakeFile(m_name, "32767 1", "32767 1", ""));
}

TEST_F(PathsExportDisplay, MakesNoFileThatTheUserDoesNotWant)
{
    DialogUser user([](HWND) { PressKey(VK_ESCAPE); });
    EXPECT_EQ(Run(MakeDocument(kPaths), {.playInfo = kPlay_ShowDialog}).result, kNoError);
    // Exactly one dialog: after Escape in the first, the file chooser must not open.
    EXPECT_EQ(user.DialogCount(), 1);
    EXPECT_FALSE(exists(m_file));
}

TEST_F(PathsExportDisplay, ProposesTheDocumentsName)
{
    Document document = MakeDocument(kPaths);
    Project::PathsExportGlobals globals;
    ExportRecord record = {};
    record.propertyProcs = ThePropertyProcs();
    record.handleProcs = TheHandleProcs();
    globals.record = &record;
    Outcome outcome;
    StartRun({}, document);
    // The case without a name has to come first, because a name once set stays in the document for
    // the later rounds. In the last case the slash becomes _, the colon - and the double quotes
    // single ones.
    const std::pair<std::u16string_view, const char*> cases[] = {
        {u"", "paths.qz"}, {u"Plan", "Plan.qz"}, {u"Plan 1/2: \"new\"", "Plan 1_2- 'new'.qz"}};
    for (const auto& [documentName, name] : cases) {
        if (!documentName.empty())
            document.properties.Set("neun", documentName);
        std::thread person([&] {
            HWND dialog = WaitForWindow(L"Choose a file name to save paths to");
            GetFocusedItem(dialog);
            EXPECT_EQ(GetTitle(GetDlgItem(dialog, cmb13)), PathOf(name).wstring());
            // Replaces the proposed name, so the path returned must be the typed one. Choosing it
            // must not create the file yet.
            TypeText(m_file.wstring());
            PressKey(VK_RETURN);
        });
        EXPECT_TRUE(PathsExportChooseOutputFile(globals));
        person.join();
        EXPECT_EQ(globals.outputFile.GetPathBlock(), m_file.wstring());
        EXPECT_FALSE(exists(m_file));
    }
    EndRun(outcome);
    EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
    SetCurrentDirectoryW(L"C:\\");  // the chooser has changed it
}

TEST_F(PathsExportDisplay, WritesThePathsThatTheUserChooses)
{
    const struct {
        size_t paths;
        int stepsUp;  // in the popup, from the one that the user is working on
        std::string text;
    } cases[] = {
        {0, 0, ""}, {1, 0, kPaths[0].text}, {3, 0, kPaths[2].text}, {3, 1, kPaths[1].text}, {3, 4, ""},
    };
    constexpr int16_t kSelectors[] = {kExport_Prepare, kExport_Start, kExport_Finish};
    for (const auto& c : cases) {
        // Otherwise the file from the previous case would still be there when its name is typed
        // again, and its bytes could pass for new ones.
        std::filesystem::remove(m_file);
        DialogUser user([&, isFirst = true](HWND dialog) mutable {
            // The first dialog offers the popup, the next one asks for the file name. The Return
            // inside this branch closes the popup, and the one after both branches accepts the
            // dialog.
            if (std::exchange(isFirst, false)) {
                Click(FindControl(dialog, L"ComboBox"));
                for (int step = 0; step < c.stepsUp; ++step)
                    PressKey(VK_UP);
                PressKey(VK_RETURN);
            } else {
                TypeText(m_file.wstring());
            }
            PressKey(VK_RETURN);
        });
        Document document = MakeDocument({kPaths, c.paths});
        const ExportOutcome outcome =
            Export("DraftelExport").Call(document, kSelectors, {.playInfo = kPlay_ShowDialog});
        EXPECT_TRUE(outcome.Succeeded() && outcome.IsClean()) << Describe(outcome);
        EXPECT_EQ(Written(), Expected(c.text));
    }
    SetCurrentDirectoryW(L"C:\\");  // the chooser has changed it
}

TEST(PathsExportNumbers, AreCutOffNotRounded)
{
    // The value passes through a fixed-point number with 16 binary places and loses a little there
    // already: 0.005 * 65536 = 327.68 becomes 327, which is 0.00498..., so four places give
    // 0.0049. Zeros at the end are dropped, along with a point that has nothing after it. The
    // value just below 32768 is the largest that fits.
    const struct {
        double value;
        int32_t decimals;
        const char* text;
    } cases[] = {
        {612.75, 0, "612"},    {612.75, 4, "612.75"}, {612, 4, "612"},        {0.00005, 4, "0"},
        {0.005, 4, "0.0049"},  {-1.5, 4, "-1.5"},     {100, 0, "100"},        {32767.99999, 4, "32767.9999"},
        {0.0625, 4, "0.0625"}, {0.0625, 2, "0.06"},   {1000.25, 1, "1000.2"},
    };
    for (const auto& c : cases) {
        const auto value = static_cast<Fixed>(c.value * kFixedOne);
        EXPECT_EQ(Project::PathsExportFormatFixed(value, c.decimals), c.text);
    }
}
