#include "tests/dialogs/dialog_run.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

// Uses the filter's dialog. It must record these parameters, among others, and so must a repetition without
// the dialog.
void CheckDialog(const char* name, std::function<void(HWND dialog)> act, const Script& expected)
{
    SCOPED_TRACE(name);
    Filter filter(name);
    Document document(MakePicture(60, 40, 3));
    const FilterOutcome outcomes[] = {RunWithDialog(filter, document, std::move(act)), filter.Run(document)};
    for (const FilterOutcome& outcome : outcomes) {
        EXPECT_TRUE(outcome.Succeeded() && outcome.IsClean()) << Describe(outcome);
        const Script recorded = outcome.recorded.value_or(Script());
        for (const auto& [key, value] : expected.Entries()) {
            const Value* found = recorded.Find(key);
            EXPECT_TRUE(found && *found == value) << key.Text();
        }
    }
}

void ClickButton(HWND dialog, const wchar_t* label)
{
    Click(FindControl(dialog, L"Button", label));
}

}  // namespace

TEST(OptionDialogsDisplay, TheFilterRunsAsTheUserSays)
{
    struct {
        const char* filter;
        std::vector<const wchar_t*> buttons;
        Script recorded;
    } cases[] = {
        {"Polar", {L"&Polar to Rectangular"}, {{"Cnvr", Enumeration{"PlrR"}}}},
        {"Wind",
         {L"&Blast", L"From the &Left"},
         {{"WndM", Enumeration{"Blst"}}, {"Drct", Enumeration{"Rght"}}}},
        {"Deinterlace",
         {L"&Even Lines", L"&Duplication"},
         {{"IntE", Enumeration{"ElmE"}}, {"IntC", Enumeration{"CrtD"}}}},
        {"Hsbhsl", {L"HSL"}, {{"Inpt", Enumeration{"HSLC"}}, {"Otpt", Enumeration{"HSBl"}}}},
        {"Tiles", {L"&Inverse Image"}, {{"TlNm", 10}, {"TlOf", 10}, {"FlCl", Enumeration{"FlIn"}}}},
        {"RadialBlur", {L"&Zoom", L"&Draft"}, {{"BlrM", Enumeration{"Zm"}}, {"BlrQ", Enumeration{"Drft"}}}},
    };
    for (const auto& c : cases) {
        const auto press = [&](HWND dialog) {
            for (const wchar_t* button : c.buttons)
                ClickButton(dialog, button);
            ClickButton(dialog, L"OK");
        };
        CheckDialog(c.filter, press, c.recorded);
    }
}

TEST(WaveDialogDisplay, ALimitPushesTheOtherOne)
{
    const auto act = [](HWND dialog) {
        EnterText(FindControl(dialog, L"Edit", L"35"), L"3");  // the largest amplitude
        PressKey(VK_TAB);
        EnterText(FindControl(dialog, L"Edit", L"10"), L"150");  // the smallest wavelength
        PressKey(VK_RETURN);
    };
    CheckDialog("Wave", act, {{"AmMn", 2}, {"AmMx", 3}, {"WLMn", 150}, {"WLMx", 151}});
}

TEST(RadialBlurDialogDisplay, TheCentreFollowsThePointerWithinTheFigure)
{
    const auto act = [](HWND dialog) {
        RECT button;
        GetWindowRect(FindControl(dialog, L"Button", L"Cancel"), &button);
        // Above the figure and to the right of it.
        const POINT beyond = {button.right + 10, button.bottom + 20};
        const POINT within = {button.left + 50, button.bottom + 100};
        MovePointer(within);
        MovePointer(within, MOUSEEVENTF_LEFTDOWN);
        MovePointer(beyond);
        MovePointer(beyond, MOUSEEVENTF_LEFTUP);
        ClickButton(dialog, L"OK");
    };
    CheckDialog("RadialBlur", act, {{"Cntr", Object{"Pnt ", {{"Hrzn", 129 / 128.0}, {"Vrtc", 0.0}}}}});
}
