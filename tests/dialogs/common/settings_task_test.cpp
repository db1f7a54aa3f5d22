/*
 * Runs a small filter with a dialog of two numbers and checks undo and redo from the keyboard. A
 * change of a field reaches HandleValueMessage, which pushes a PSettingsTask holding the settings
 * from before; undoing it brings that one setting back through CopyFrom. Afterwards the test looks
 * at the filter's settings, at the title of the next undo and at what a new filter reads from the
 * preferences folder.
 */
#include "dialogs/common/settings_task.h"

#include "dialogs/common/dialog.h"
#include "foundation/run/message.h"
#include "host/frame/filter.h"
#include "tests/dialogs/dialog_run.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Project;
using namespace Velmar;

namespace {

// The layout below uses the same names as view ids, which is how the dialog finds its fields.
const CObjID kAngleField = RegisterItemId("Test/Settings/Angle");
const CObjID kTurnsField = RegisterItemId("Test/Settings/Turns");

// The process id keeps test runs at the same time out of each other's preferences.
const std::filesystem::path kFolder =
    std::filesystem::temp_directory_path() / ("Spin filter " + std::to_string(GetCurrentProcessId()));

struct SpinSettings : PSettings {
    // Copies one setting only, so that undoing the angle leaves the turns alone. Any id other than
    // the angle's counts as the turns.
    void CopyFrom(const PSettings& other, uint32_t setting) override
    {
        const auto& source = dynamic_cast<const SpinSettings&>(other);
        if (setting == kAngleField)
            angle = source.angle;
        else
            turns = source.turns;
    }
    // Must read in the order in which Write puts them out, as the stream carries no names.
    CStream& Read(CStream& stream) override
    {
        angle = stream.ReadSInt32();
        turns = stream.ReadSInt32();
        return stream;
    }
    CStream& Write(CStream& stream) const override
    {
        stream.WriteSInt32(angle);
        stream.WriteSInt32(turns);
        return stream;
    }

    int32_t angle = 10;
    int32_t turns = 1;
};

class PFilterSpin : public PFilter {
public:
    void GetPreferenceNames(CString&, CString& fileName) const override
    {
        fileName = "Spin Filter Prefs.qxp";
    }
    CDirectory GetPreferencesFolder() const override { return CDirectory(kFolder.wstring()); }
    void CallMain(int16_t, FilterRecord*, intptr_t*, ResultCode*) override {}
    std::unique_ptr<PSettings> MakeSettings() const override { return std::make_unique<SpinSettings>(); }
    SpinSettings& GetSpin() { return dynamic_cast<SpinSettings&>(GetSettings()); }
};

// Every change of a field can be undone.
class PDialogSpin : public PDialog {
public:
    explicit PDialogSpin(PFilterSpin& filter)
        : PDialog(filter, "Spin")
        , m_filter(filter)
    {
        SpinSettings& settings = EditRecord(filter.GetSpin());
        EditNumber(kAngleField, settings.angle);
        EditNumber(kTurnsField, settings.turns);
        SetInitialFocus(kAngleField);
    }

    bool HandleValueMessage(CValueMessage& message) override
    {
        // The copy must be taken before the base class handles the message, because that stores
        // the new value.
        const SpinSettings before = m_filter.GetSpin();
        // The field's id also serves as the id of the setting, so CopyFrom can compare it with
        // kAngleField.
        auto task = std::make_unique<PSettingsTask>(before, message.GetWhat(), message.GetWhat());
        const bool isHandled = PDialog::HandleValueMessage(message);
        const SpinSettings& now = m_filter.GetSpin();
        // Messages that change nothing push no task, or an undo would seem to do nothing.
        if (now.angle != before.angle || now.turns != before.turns)
            m_filter.GetTaskStack()->Push(std::move(task));
        return isHandled;
    }

private:
    PFilterSpin& m_filter;
};

constexpr const char* kLayout =
    "PDialog(window_title: 'Spin', window_features: kWin_CanMove + kWin_CanTarget) {"
    "    CFramePane(placement: place_column, margin: 8, spacing: 8) {"
    "    CEditNumber(view_id: 'Test/Settings/Angle', width: 60, number_maximum: 99);"
    "    CEditNumber(view_id: 'Test/Settings/Turns', width: 60, number_maximum: 99);"
    "    CPushButton(view_id: 'Project/Dialog/OKButton', button_label: 'OK', default_button: true); } }";

std::string UndoTitle(PFilter& filter)
{
    CString title;
    filter.GetTaskStack()->GetUndoTitle(title);
    return std::string(title.GetBytes());
}

}  // namespace

TEST(SettingsTaskDisplay, TheDialogShowsWhatIsUndoneAndRedone)
{
    std::filesystem::create_directories(kFolder);
    PFilterSpin filter;
    StandIn::DialogUser user([&](HWND dialog) {
        const HWND angle = FindControl(dialog, L"Edit");
        const HWND turns = FindControl(dialog, L"Edit", nullptr, 1);
        // The dialog handles keys in its own time, so the texts are waited for and not compared at
        // once.
        const auto shows = [&](const wchar_t* angleText, const wchar_t* turnsText) {
            return WaitFor([&] { return GetTitle(angle) == angleText && GetTitle(turns) == turnsText; });
        };
        EnterText(angle, L"5");
        EnterText(turns, L"7");
        EXPECT_TRUE(shows(L"5", L"7"));
        // The last change goes first: the turns return from 7 to 1, then the angle from 5 to 10.
        // The redo brings back only the angle, so the dialog closes with 5 and 1.
        PressTogether({VK_CONTROL, VK_MENU, 'Z'});
        EXPECT_TRUE(shows(L"5", L"1"));
        PressTogether({VK_CONTROL, VK_MENU, 'Z'});
        EXPECT_TRUE(shows(L"10", L"1"));
        PressTogether({VK_CONTROL, VK_SHIFT, 'Z'});
        EXPECT_TRUE(shows(L"5", L"1"));
        Click(FindControl(dialog, L"Button", L"OK"));
    });
    EXPECT_TRUE(filter.RunDialog([&](CExecutable&, const CWindowState&) {
        auto dialog = std::make_unique<PDialogSpin>(filter);
        dialog->LoadLayoutFromText(kLayout);
        return dialog;
    }));
    EXPECT_EQ(filter.GetSpin().angle, 5);
    EXPECT_EQ(filter.GetSpin().turns, 1);
    EXPECT_EQ(UndoTitle(filter), "Undo Filter Setting");
    // A new filter has an angle of 10 until it reads the preferences, so 5 proves that they were
    // saved. The folder can only be removed after this.
    EXPECT_EQ(PFilterSpin().GetSpin().angle, 5) << "the next run begins with what was chosen";
    std::filesystem::remove_all(kFolder);
}
