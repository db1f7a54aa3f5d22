#include "host/selectors.h"
#include "standin/host/host.h"
#include "standin/host/module.h"
#include "tests/dialogs/dialog_run.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <atomic>

using namespace StandIn;

namespace {

// The host does something while a dialog is open: its own timer fires in the dialog's message loop.
class HostTimer {
public:
    explicit HostTimer(std::function<void()> act)
        : m_id(SetTimer(nullptr, 0, 20, [](HWND, UINT, UINT_PTR, DWORD) { Fire(); }))
    {
        s_act = std::move(act);
        s_state = kIdle;
    }
    ~HostTimer() { KillTimer(nullptr, m_id); }

    // For the user's thread: returns when it's done.
    void Run()
    {
        s_state = kDue;
        EXPECT_TRUE(WaitFor([] { return s_state == kDone; }));
    }

private:
    enum State { kIdle, kDue, kRunning, kDone };

    static void Fire()
    {
        State due = kDue;
        if (!s_state.compare_exchange_strong(due, kRunning))
            return;
        s_act();
        s_state = kDone;
    }

    static inline std::function<void()> s_act;
    static inline std::atomic<State> s_state;
    UINT_PTR m_id;
};

ResultCode CallPlugIn(const char* name, int16_t selector, void* record)
{
    intptr_t data = 0;
    ResultCode result = 77;
    Module::Built().Find(name).entry(selector, record, &data, &result);
    return result;
}

}  // namespace

TEST(HostCallsDisplay, LeaveAnOpenDialogItsKeys)
{
    HostTimer host([] {
        AboutRecord about = MakeAboutRecord();
        FormatRecord formatRecord = {};
        FilterRecord filterRecord = {};
        EXPECT_EQ(CallPlugIn("Wave", kFilter_About, &about), kNoError);
        EXPECT_EQ(CallPlugIn("Twirl", kFilter_About, &about), kNoError);
        EXPECT_EQ(CallPlugIn("BMP", kFormat_About, &about), kNoError);
        EXPECT_EQ(CallPlugIn("BMP", kFormat_AskWhetherAccepted, &formatRecord), kFormatCannotRead);
        EXPECT_EQ(CallPlugIn("Wave", kFilter_Prepare, &filterRecord), kGeneralFailure);
        EXPECT_EQ(CallPlugIn("Twirl", kFilter_Finish, &filterRecord), kGeneralFailure);
    });
    Filter filter("Twirl");
    Document document(MakePicture(60, 50, 3));
    const FilterOutcome outcome = RunWithDialog(filter, document, [&](HWND dialog) {
        EnterText(FindControl(dialog, L"Edit"), L"120");
        host.Run();
        PressKey(VK_BACK);
        PressKey(VK_RETURN);
    });
    EXPECT_TRUE(outcome.Succeeded());
    EXPECT_EQ(outcome.recorded, (Script{{"Angl", 12}}));
}
