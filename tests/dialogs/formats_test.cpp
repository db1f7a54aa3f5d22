#include "standin/direct/formats.h"
#include "standin/host/files.h"
#include "standin/host/format.h"
#include "standin/host/host.h"
#include "tests/dialogs/dialog_run.h"
#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

std::filesystem::path TestFile()
{
    return std::filesystem::temp_directory_path() / ("format_dialog" + std::to_string(GetCurrentProcessId()));
}

// What the user does in each dialog that comes up.
using Acts = std::vector<std::function<void(HWND dialog)>>;

FormatOutcome SaveAsking(const char* format, Document document, const Acts& acts)
{
    size_t dialogs = 0;
    DialogUser user([&](HWND dialog) {
        if (dialogs < acts.size())
            acts[dialogs](dialog);
        ++dialogs;
    });
    const FormatOutcome outcome = Format(FindFormat(Module::Built(), format))
                                      .Write(document, TestFile(), {.playInfo = kPlay_ShowDialog});
    EXPECT_EQ(dialogs, acts.size());
    EXPECT_FALSE(user.HasLeftOpen());
    EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
    std::filesystem::remove(TestFile());
    return outcome;
}

// Buttons with these labels.
std::function<void(HWND dialog)> Press(std::vector<const wchar_t*> labels)
{
    return [labels](HWND dialog) {
        for (const wchar_t* label : labels)
            Click(FindControl(dialog, L"Button", label));
    };
}

// The host saves another document from the dialog's message loop, with the same data word.
Format* sharedFormat = nullptr;

LRESULT CALLBACK SaveAnother(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message != WM_APP)
        return DefWindowProcW(window, message, wParam, lParam);
    const HostScope host;
    Document document = MakeDocument(kMode_RGBColor, 4);
    const FormatOutcome outcome =
        sharedFormat->Write(document, TestFile() += " 2", {.script = {{"BtDp", 16}}});
    EXPECT_TRUE(outcome.Succeeded() && outcome.IsClean()) << Describe(outcome);
    return 0;
}

}  // namespace

TEST(FormatDialogsDisplay, AnotherDocumentIsSavedMeanwhile)
{
    const HWND window = CreateWindowW(L"STATIC", L"", 0, 0, 0, 0, 0, HWND_MESSAGE, nullptr, nullptr, nullptr);
    SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(SaveAnother));
    Format format("Targa");
    sharedFormat = &format;
    Document document = MakeDocument(kMode_RGBColor, 4);
    FormatOutcome outcome;
    {
        const DialogUser user([=](HWND dialog) {
            SendMessageW(window, WM_APP, 0, 0);
            Click(FindControl(dialog, L"Button", L"OK"));
        });
        outcome = format.Write(document, TestFile(), {.playInfo = kPlay_ShowDialog});
    }
    EXPECT_TRUE(outcome.Succeeded() && outcome.IsClean()) << Describe(outcome);
    EXPECT_TRUE(ReadFile(TestFile()) == Save("Targa", document, {{"BtDp", 32}}));
    EXPECT_TRUE(ReadFile(TestFile() += " 2") == Save("Targa", document, {{"BtDp", 16}}));
    std::filesystem::remove(TestFile());
    std::filesystem::remove(TestFile() += " 2");
    DestroyWindow(window);
}

TEST(FormatDialogsDisplay, TheFileIsSavedAsTheUserSays)
{
    const Document color = MakeDocument(kMode_RGBColor, 3);
    struct {
        const char* format;
        Document document;
        Acts acts;
        Script recorded;
    } cases[] = {
        {"AIFF", color, {Press({L"Maya", L"OK"})}, {{"Pltf", Enumeration{"Maya"}}}},
        {"Targa",
         color,
         {Press({L"32 bits/pixel", L"Compress (RLE)", L"OK"})},
         {{"BtDp", 32}, {"Cmpr", true}}},
        {"BMP",
         MakeDocument(kMode_IndexedColor, 1),
         {Press({L"Compress (RLE)", L"Flip row order", L"OK"})},
         {{"Pltf", Enumeration{"Win "}}, {"BtDp", Enumeration{"BD8 "}}, {"Cmpr", true}, {"FlpV", false}}},
        {"BMP",
         color,
         {Press({L"Advanced Modes"}), Press({L"R5 G6 B5", L"OK"})},
         {{"Pltf", Enumeration{"Win "}}, {"BtDp", Enumeration{"x565"}}, {"Cmpr", false}, {"FlpV", false}}},
        {"OpenEXR",
         MakeDocument(kMode_RGB96, 5, 32),
         {Press({L"Use Alpha Channel", L"RLE", L"OK"})},
         {{"BtDp", 16}, {"Cmpr", 1}, {"AChn", 4}}},
        {"PNG",
         color,
         {Press({L"Interlaced", L"Fastest saving", L"OK"})},
         {{"PGIT", Enumeration{"PGIA"}}, {"PNGf", Enumeration{"PGAd"}}, {"Cmpr", 0}}},
        {"GIF", MakeDocument(kMode_IndexedColor, 1), {Press({L"Interlaced", L"OK"})}, {{"Intr", true}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.format);
        const FormatOutcome outcome = SaveAsking(c.format, c.document, c.acts);
        EXPECT_TRUE(outcome.Succeeded()) << Describe(outcome);
        EXPECT_EQ(outcome.recorded, c.recorded);
    }
}

TEST(FormatDialogsDisplay, BMPOffersWhatTheFileCanHold)
{
    const std::vector<std::wstring> labels = {L"1 Bit",          L"4 Bit",          L"8 Bit",
                                              L"16 Bit",         L"24 Bit",         L"32 Bit",
                                              L"Compress (RLE)", L"Flip row order", L"Advanced Modes"};
    std::wstring states;  // a letter for each: off, on, or - when it is disabled
    const auto look = [&](HWND dialog) {
        for (const std::wstring& label : labels) {
            const HWND button = FindControl(dialog, L"Button", label.c_str());
            const bool isOn = SendMessageW(button, BM_GETCHECK, 0, 0) == BST_CHECKED;
            states += !IsWindowEnabled(button) ? L'-' : isOn ? L'x' : L'o';
        }
        states += L' ';
    };
    const auto lookAtBothPlatforms = [&](HWND dialog) {
        look(dialog);
        const HWND os2 = FindControl(dialog, L"Button", L"OS/2");
        Click(os2);
        for (int tries = 0; tries < 200 && SendMessageW(os2, BM_GETCHECK, 0, 0) != BST_CHECKED; ++tries)
            Sleep(10);
        look(dialog);
        Click(FindControl(dialog, L"Button", L"Cancel"));
    };
    Document changed = MakeDocument(kMode_RGBColor, 4);
    changed.formatOptions =
        Open("BMP", Save("BMP", MakeDocument(kMode_RGBColor, 3), {{"BtDp", Enumeration{"BD24"}}}))
            .formatOptions;
    struct {
        Document document;
        std::wstring states;
    } cases[] = {
        {MakeDocument(kMode_Bitmap, 1), L"x------o- x-------- "},
        {MakeDocument(kMode_GrayScale, 1), L"-ox---oo- -ox------ "},
        {MakeDocument(kMode_IndexedColor, 1), L"--x---oo- --x------ "},
        {MakeDocument(kMode_RGBColor, 3), L"---oxo-oo ----x---- "},
        {MakeDocument(kMode_RGBColor, 4), L"---oox-oo ----x---- "},
        {changed, L"---oox-oo ----x---- "},
    };
    for (const auto& c : cases) {
        states.clear();
        EXPECT_EQ(SaveAsking("BMP", c.document, {lookAtBothPlatforms}).result, kUserCancelled);
        EXPECT_EQ(states, c.states);
    }
}
