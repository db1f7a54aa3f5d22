// The program behind ./run, as its callers see it.

#include "foundation/base/platform.h"

#include "standin/host/files.h"
#include "standin/host/json.h"
#include "standin/host/picture_file.h"
#include "tests/support/program.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

// The quotation marks keep a folder with spaces in its name together as one argument.
const std::string kSample = std::string("\"") + TEST_DATA_FOLDER + "/sample.png\"";

struct Answer {
    int exitCode;
    std::string output;  // and errors
};

// Runs the program once through the shell and waits for its end. The program is looked for beside
// the test's own executable, by its full path, so the current folder doesn't matter.
Answer CallOnce(const std::string& arguments)
{
    wchar_t program[MAX_PATH] = {};
    GetModuleFileNameW(nullptr, program, MAX_PATH);
    const std::string path = std::filesystem::path(program).replace_filename("lumeno.exe").string();
    // The shell takes away the outermost quotation marks.
    FILE* pipe = _popen(("\"\"" + path + "\" " + arguments + " 2>&1\"").c_str(), "r");
    Answer answer;
    // The pipe is read to its end before it is closed. A program with much to say would otherwise
    // block on a full pipe and never exit.
    for (int c = std::fgetc(pipe); c != EOF; c = std::fgetc(pipe))
        answer.output += static_cast<char>(c);
    // _pclose waits for the shell and returns its exit code, which is that of the program.
    answer.exitCode = _pclose(pipe);
    return answer;
}

Answer Call(const std::string& arguments)
{
    // Wine's shell once in a thousand times doesn't find a program that is there.
    constexpr int kNotFound = 9009;
    // A second call can't do any work twice, because with this exit code the program never
    // started. Any other code, failures included, is returned as it is.
    Answer answer = CallOnce(arguments);
    return answer.exitCode == kNotFound ? CallOnce(arguments) : answer;
}

// Gives each test an empty folder of its own and deletes it with all its files afterwards.
class Program : public testing::Test {
protected:
    void SetUp() override { std::filesystem::create_directory(m_folder); }
    void TearDown() override { std::filesystem::remove_all(m_folder); }

    std::string Name(const char* name) const { return (m_folder / name).string(); }

    // The process number keeps test programs that run at the same time out of each other's
    // folders.
    std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("program_test" + std::to_string(GetCurrentProcessId()));
};

}  // namespace

TEST_F(Program, TheExitCodeTellsWrongArgumentsFromFailures)
{
    // The space at the end lets the cases below append options directly.
    const std::string filter = "filter Twirl " + kSample + " " + Name("out.png") + " ";
    // Exit code 0 means success, 1 that the plug-in returned an error, and 2 that the arguments or
    // files were of no use. The order counts: the read cases need the out.bmp that the write cases
    // before them left in the folder, and the Targa case relies on its being a BMP.
    const struct {
        std::string arguments;
        int exitCode;
        const char* output;
    } cases[] = {
        {"--help", 0, "./run filter Twirl in.png out.png Angl=120"},
        {"list", 0, "Angl  long  Angle"},
        {"call entrytwirl 0", 0, "EntryTwirl 0: result 0"},
        {"export DraftelExport " + Name("out.qz") + " --paths NUL", 0, "DraftelExport: result 0"},
        {"export DraftelExport " + Name("out.qz") + " --paths " + kSample, 2, "sample.png: line 1"},
        {"call DraftelExport 4 2 3", 0, "EntryDraftelExport 4: result 0"},
        {"call BMP 0 1 17", 1, "EntryBMP 17: result -30501"},
        {"call Twirl 41 -1", 0, "EntryTwirl -1: result 0"},
        {"call Twirl 65537", 2, "no number that fits here"},
        {filter, 0, "Twirl: result 0"},
        {"write BMP " + kSample + " " + Name("out.bmp") + " BtDp=BD24", 0, "BMP: result 0"},
        {"read BMP " + Name("out.bmp") + " " + Name("out.png"), 0, "BMP: result 0"},
        {"write BMP " + kSample + " " + Name("out.bmp") + " BtDp=4444", 0, "BMP: result 0"},
        {"read Targa " + Name("out.bmp") + " " + Name("out.png"), 1, "Targa: result -30501"},
        {"read BMP none.bmp " + Name("out.png"), 2, "none.bmp: there is no such file"},
        {"filter CropPhotos " + kSample + " " + Name("out.png"), 0, "outline 1:  "},
        {filter + "--fail advanceState:1", 1, "Twirl: result -36 (read or write error)"},
        {"film Twirl", 2, "\"film\" is none of filter, read"},
        {"filter Twirl", 2, "./run filter PLUG-IN PICTURE RESULT"},
        {"filter Twrl a.png b.png", 2, "there is no plug-in Twrl"},
        {"filter Twirl none.png " + Name("out.png"), 2, "none.png: there is no such file"},
        {"filter Twirl " + kSample + " out.jpg", 2, "out.jpg: the name of a picture ends in"},
        {"filter Twirl " + kSample + " " + Name("none/out.png"), 2, "there is no such folder"},
        {filter + "--screenshot out.jpg", 2, "out.jpg: the name of a picture ends in"},
        {filter + "--log " + Name("none/log"), 2, "there is no such folder"},
        {filter + "Angle=5", 2, "Angle has more than four characters"},
        {filter + "Angl=twenty", 2, "\"twenty\" is no value"},
        {filter + "Angl=Foo", 2, "Angl is a whole number"},
        {filter + "Amt=5", 2, "Twirl has no parameter Amt, only Angl"},
        {"filter Wind " + kSample + " " + Name("out.png") + " WndM=Foo", 2, "WndM is one of Wnd, Blst, Stgr"},
        {"filter Tiles " + kSample + " " + Name("out.png") + " FlRs=5", 0, "Tiles: result 0"},
        {filter + "--depth 12", 2, "the depth is 8, 16 or 32"},
        {filter + "--depth", 2, "--depth needs a value"},
        {filter + "--deep 8", 2, "there is no option --deep"},
        {filter + "--mode CMYKColor", 2, "the picture has 3"},
        {filter + "--area 0,0,700,10", 2, "640 x 480"},
    };
    for (const auto& c : cases) {
        const Answer answer = Call(c.arguments);
        EXPECT_EQ(answer.exitCode, c.exitCode) << c.arguments;
        // The expected text may stand anywhere in the output, and on failure the whole output is
        // shown.
        EXPECT_NE(answer.output.find(c.output), std::string::npos) << c.arguments << '\n' << answer.output;
    }
}

TEST_F(Program, WritesTheResultTheParametersAndTheLog)
{
    // The script sets the angle to 1 and the command line to 90. The record must say 90, so the
    // command line wins over the script.
    WriteFile(Name("script.json"), R"({"Angl": 1})");
    const Answer answer =
        Call("filter twirl " + kSample + " " + Name("out.pam") + " Angl=90 --depth 16 --script " +
             Name("script.json") + " --record " + Name("record.json") + " --log " + Name("log.json"));
    ASSERT_EQ(answer.exitCode, 0) << answer.output;

    // The sample is brought to 16 bits first. Without that the pictures would differ by their
    // depth alone, and EXPECT_NE below would prove nothing about the filter.
    const Picture before = ConvertDepth(ReadPicture(std::string(TEST_DATA_FOLDER) + "/sample.png"), 16);
    const Picture after = ReadPicture(Name("out.pam"));
    EXPECT_EQ(after.RowBytes(), before.RowBytes());
    EXPECT_NE(after, before);
    EXPECT_EQ(ParseJson(ReadFile(Name("record.json")))["Angl"].Integer(), 90);

    std::vector<Json> lines;
    const std::string log = ReadFile(Name("log.json"));
    // Each line of the log is a JSON value of its own. For a log of "1\n2\n" the position goes 0,
    // 2, 4, and 4 is the size. It is the newline after the last line that ends the loop.
    for (size_t at = 0; at < log.size(); at = log.find('\n', at) + 1)
        lines.push_back(ParseJson(std::string_view(log).substr(at, log.find('\n', at) - at)));
    // This has to stop the test on failure, because the checks below use the first, second and
    // last line.
    ASSERT_GE(lines.size(), 6u);
    EXPECT_EQ(lines[0]["selector"].Text(), "parameters");
    // The framework keeps four fifths of what the host lends.
    EXPECT_EQ(lines[1]["maximumSpace"].Integer(), 200'000'000);
    EXPECT_GT(lines.back()["callbacks"]["advanceState"].Integer(), 0);
    // A missing member reads as null, so this makes sure that "left" was really written before its
    // being empty counts.
    EXPECT_TRUE(lines.back()["left"].IsObject());
    EXPECT_TRUE(lines.back()["left"].Entries().empty());
}

TEST_F(Program, OpensIndexedPicturesAsIndexesOrInColour)
{
    // One row of two pixels in a single plane, whose samples serve as indexes into the colour
    // table.
    Picture picture(2, 1, 1);
    picture.samples = {1, 200};
    WritePicture(Name("in.png"), picture);
    const Answer answer =
        Call("write BMP " + Name("in.png") + " " + Name("out.bmp") + " BtDp=BD8 --mode Indexed");
    ASSERT_EQ(answer.exitCode, 0) << answer.output;
    // The same BMP is read twice, and only the extension of the result differs. The .pam gets the
    // indexes in one plane, the .png three planes of colour. Index 200 becomes 200, 200, 200, so
    // the table is a ramp of greys.
    EXPECT_EQ(Call("read BMP " + Name("out.bmp") + " " + Name("out.pam")).exitCode, 0);
    EXPECT_EQ(ReadPicture(Name("out.pam")).samples, picture.samples);
    EXPECT_EQ(Call("read BMP " + Name("out.bmp") + " " + Name("out.png")).exitCode, 0);
    EXPECT_EQ(ReadPicture(Name("out.png")).samples, (std::vector<uint8_t>{1, 1, 1, 200, 200, 200}));
}

namespace {

class ProgramDisplay : public Program {
protected:
    void TearDown() override
    {
        // This override replaces the one in Program, so the folder is deleted only because of this
        // call. The pause follows it and delays the next test.
        Program::TearDown();
        Sleep(kTimeToSettle);
    }
};

}  // namespace

TEST_F(ProgramDisplay, PicturesOfDialogsLieWhereTheyAreWanted)
{
    std::filesystem::create_directory(m_folder / "sub");
    const std::filesystem::path before = std::filesystem::current_path();
    // The program inherits the current folder, and the relative names in its arguments are
    // resolved there.
    std::filesystem::current_path(m_folder);
    // The second dialog goes to the folder of the file.
    const Answer answer = Call("export DraftelExport sub/out.qz --screenshot dialog.png");
    // This must happen before TearDown, since Windows doesn't delete a folder that is the current
    // one of a running process.
    std::filesystem::current_path(before);
    EXPECT_EQ(answer.exitCode, 0) << answer.output;
    for (const char* name : {"dialog.png", "dialog-2.png"})
        EXPECT_TRUE(exists(m_folder / name)) << name;
}

// ./run overlap 300 goes on for minutes.
TEST_F(ProgramDisplay, SavesInTheBackgroundWhileFiltersRun)
{
    const Answer answer = Call("overlap 2");
    EXPECT_EQ(answer.exitCode, 0) << answer.output;
    // How many files were saved isn't checked, only that the summary appears.
    EXPECT_NE(answer.output.find(" files saved beside "), std::string::npos) << answer.output;
}
