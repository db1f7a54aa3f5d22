// The program behind ./run: reads the command line and hands it to its form.

#include "foundation/base/platform.h"

#include "standin/host/dialog_user.h"
#include "standin/host/files.h"
#include "standin/host/module.h"
#include "standin/host/picture_file.h"
#include "standin/host/screens.h"
#include "standin/program/forms.h"

#include <algorithm>
#include <iostream>

#include <shellapi.h>

using namespace StandIn;

namespace {

struct Form {
    const char* name;
    const char* words;
    size_t leastWords;
    size_t mostWords;
    int (*run)(const CommandLine& line);
};

constexpr Form kForms[] = {
    {"filter", "PLUG-IN PICTURE RESULT", 3, 3, RunFilterForm},
    {"read", "FORMAT FILE RESULT", 3, 3, RunReadForm},
    {"write", "FORMAT PICTURE FILE", 3, 3, RunWriteForm},
    {"export", "PLUG-IN FILE", 2, 2, RunExportForm},
    {"call", "ENTRY SELECTOR ...", 2, kAllWords, RunCallForm},
    {"list", "", 0, 0, RunListForm},
    {"bench", "[PLUG-IN ...]", 0, kAllWords, RunBenchForm},
    {"overlap", "[SECONDS]", 0, 1, RunOverlapForm},
};

constexpr const char* kHelp = R"(Drives the plug-ins of LumenoPlugins.dll as their host would.

  ./run                                            twirls the sample picture
  ./run filter Twirl in.png out.png Angl=120       runs a filter with scripting parameters
  ./run read BMP picture.bmp out.png               opens a file through a format
  ./run write BMP in.png picture.bmp BtDp=BD24     saves a picture through a format
  ./run export DraftelExport out.qz --paths FILE   exports the paths of a document
  ./run call EntryTwirl 6                          selectors, one after another, with each result code
  ./run list                                       the plug-ins with their parameters
  ./run bench Twirl                                speed and memory; without a name, of every plug-in
  ./run bench --dialog                             how soon previews follow a changed value
  ./run overlap 60                                 saves in the background while filters run, and compares

A plug-in goes by its name in "./run list", in any case of letters. The exit code is 0 when it succeeded, 1
when it failed and 2 when an argument is wrong.

Pictures are PNG, PAM (samples up to 255, or 32768 for 16 bits, in any number of planes) or PFM (floats). The
content tells what a picture is, for a new one its name. A plane more than the mode has is transparency.
Outlines that a filter has found are printed and drawn onto the result.

Scripting parameters are written KEY=VALUE:
  120  1.5  true       a whole number, a float, a flag
  PnVs                 a word of up to four characters: an enumeration's value
  '"text"'             a text
  '{"unit": "#Prc", "value": 50}'    '{"object": "Pnt ", "Hrzn": 0.5, "Vrtc": 0.5}'    '[1, 2]'
  '{"file": "map.qxd"}'              '{"data": "00ff"}'

Options:
  --script FILE        scripting parameters as a JSON object, in which {"enum": "PnVs"} is an enumeration's
                       value; KEY=VALUE wins
  --record FILE        writes the parameters that the plug-in recorded, in the same form
  --dialog             lets the plug-in show its dialog, on the display that $DISPLAY names
  --screenshot FILE    a picture of the dialog, which is closed with Enter then; needs no display. Where a
                       file is to be chosen, it's cancelled
  --scale PERCENT      of the screen that the dialog comes up on
  --depth 8|16|32      bits a sample
  --mode NAME          GrayScale, RGBColor, CMYKColor, LABColor, IndexedColor, Bitmap ...
  --resolution PPI     pixels per inch, in place of the picture's own
  --foreground R,G,B   or one number for grey; the same for --background
  --selection MASK     a grey picture: white is selected
  --area L,T,R,B       the part of the picture to work on
  --property KEY=VALUE a property of the document
  --max-space BYTES    the memory that the host lends
  --size W,H           of a document without a picture
  --picture FILE       what bench measures on, in place of a large one of its own
  --paths FILE         [{"name": "Path 1", "text": "...", "target": true}]; an empty file means no paths
  --log FILE           a line of JSON for every selector, then one with the calls and what was left open
  --fail WHAT:N        makes the n-th call of that name fail; the log's last line has the names
  --cancel N           answers the n-th question whether to stop with yes
  --module FILE        another build of the module
)";

// In UTF-8. The run-time library's own arguments have lost what the system's code page lacks.
std::vector<std::string> Arguments()
{
    int count = 0;
    wchar_t** words = CommandLineToArgvW(GetCommandLineW(), &count);
    std::vector<std::string> arguments;
    for (int i = 1; i < count; ++i) {
        const std::u8string text = std::filesystem::path(words[i]).u8string();
        arguments.emplace_back(text.begin(), text.end());
    }
    LocalFree(words);
    return arguments;
}

// The pictures of further dialogs have a number behind their name.
void TakeScreenshot(HWND dialog, int number, std::filesystem::path screenshot)
{
    if (number > 1)
        screenshot.replace_filename(screenshot.stem().string() + "-" + std::to_string(number) +
                                    screenshot.extension().string());
    WritePicture(screenshot, TakeFinishedPicture(dialog));
}

const Form& FindForm(const std::string& name)
{
    const auto* form = std::ranges::find(kForms, name, &Form::name);
    if (form != std::end(kForms))
        return *form;
    std::string names;
    for (const Form& each : kForms)
        names += std::string(names.empty() ? "" : ", ") + each.name;
    throw ArgumentError("\"" + name + "\" is none of " + names);
}

int Run(const std::vector<std::string>& arguments)
{
    if (arguments.empty() || std::ranges::find(arguments, "--help") != arguments.end()) {
        std::cout << kHelp;
        return arguments.empty() ? 2 : 0;
    }
    const Form& form = FindForm(arguments[0]);
    const CommandLine line = ParseCommandLine({arguments.begin() + 1, arguments.end()}, form.mostWords);
    if (line.words.size() < form.leastWords)
        throw ArgumentError("something is missing: ./run " + std::string(form.name) + " " + form.words);
    SetScreenScale(line.screenScale);
    std::exception_ptr problem;  // of the user's thread
    std::optional<DialogUser> user;
    if (!line.screenshot.empty())
        user.emplace([&](HWND dialog) {
            try {
                TakeScreenshot(dialog, user->DialogCount(), line.screenshot);
            } catch (...) {
                problem = std::current_exception();
            }
            AcceptDialog(dialog);
        });
    const int exitCode = form.run(line);
    user.reset();
    if (problem)
        std::rethrow_exception(problem);
    return exitCode;
}

int Complain(const std::exception& error, int exitCode)
{
    std::cerr << error.what() << '\n';
    if (exitCode == 2)
        std::cerr << "./run --help shows every form with an example.\n";
    return exitCode;
}

}  // namespace

int main()
{
    SetConsoleOutputCP(CP_UTF8);
    try {
        return Run(Arguments());
    } catch (const ArgumentError& error) {
        return Complain(error, 2);
    } catch (const ModuleError& error) {
        return Complain(error, 2);
    } catch (const FileError& error) {
        return Complain(error, 2);
    } catch (const std::invalid_argument& error) {
        return Complain(error, 2);
    } catch (const std::exception& error) {
        return Complain(error, 1);
    }
}
