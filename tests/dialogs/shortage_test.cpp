// Dialogs for which the system hasn't got everything: a request for memory, or for an object to draw with, is
// refused. Then the user hears of it, or the dialog works all the same.
//
// A sample of Twirl's requests is refused. This refuses one request from each place in the code that the
// named plug-ins reach, some four a second; what one has reached is left out for the next. Filters must paint
// the same each time, unlike Wind. Nothing else may use the display meanwhile, as it would take the keys
// away:
//
//     LUMENO_ALL="Wave BMP DraftelExport" tools/wine.sh build/release/tests.exe --gtest_filter='Shortage*'

#include "standin/host/export.h"
#include "standin/host/files.h"
#include "standin/host/format.h"
#include "standin/host/module_memory.h"
#include "tests/dialogs/dialog_run.h"
#include "tests/filters/common/filter_checks.h"
#include "tests/formats/common/format_checks.h"
#include "tests/support/open_things.h"

#include <dlgs.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <sstream>
#include <utility>

using namespace StandIn;

namespace {

bool IsOfTheSystem(HWND window)
{
    wchar_t name[100] = {};
    GetClassNameW(window, name, std::size(name));
    return name == std::wstring(L"#32770");
}

bool HasButton(HWND dialog, const wchar_t* text)
{
    const HWND button = FindWindowExW(dialog, nullptr, L"Button", text);
    return button && IsWindowVisible(button);
}

GUITHREADINFO WindowsWithKeys(HWND dialog)
{
    GUITHREADINFO info = {};
    info.cbSize = sizeof(info);
    GetGUIThreadInfo(GetWindowThreadProcessId(dialog, nullptr), &info);
    return info;
}

// Enter and Escape close dialogs and alerts alike. An alert may come up over the dialog, and then has the
// keys. They are posted: one too many goes with its window, and doesn't close the next dialog.
void Close(HWND dialog, WORD key)
{
    const bool isComplete =
        IsOfTheSystem(dialog) || (HasButton(dialog, L"OK") && HasButton(dialog, L"Cancel"));
    EXPECT_TRUE(isComplete || !IsWindowVisible(dialog)) << "a button is missing";
    const bool choosesFile = GetDlgItem(dialog, cmb13);
    for (int tries = 0; tries < 20 && IsWindowVisible(dialog); ++tries) {
        const GUITHREADINFO info = WindowsWithKeys(dialog);
        PostMessageW(info.hwndFocus ? info.hwndFocus : dialog, WM_KEYDOWN, choosesFile ? VK_ESCAPE : key, 0);
        for (int i = 0; i < 50 && WindowsWithKeys(dialog).hwndActive == info.hwndActive; ++i)
            Sleep(10);
    }
}

// A plug-in that asks the user something.
class Asking {
public:
    explicit Asking(std::string_view name)
        : m_plugIn(Module::Built().Find(name))
    {
    }

    // What it has made; nothing when it has failed or was cancelled.
    std::string Use(WORD key)
    {
        const RunOptions options = {.playInfo = kPlay_ShowDialog};
        DialogUser user([key](HWND dialog) { Close(dialog, key); });
        std::string made = m_kind == "Filter" ? RunFilter(options) : WriteFile(options);
        EXPECT_FALSE(user.HasLeftOpen());
        return made;
    }

private:
    std::string RunFilter(const RunOptions& options)
    {
        Document document(MakePicture(60, 50, 3));
        if (!Succeeds(m_filter.Run(document, options)))
            return {};
        return {document.picture.samples.begin(), document.picture.samples.end()};
    }

    std::string WriteFile(const RunOptions& options)
    {
        const auto file =
            std::filesystem::temp_directory_path() / ("shortage" + std::to_string(GetCurrentProcessId()));
        Document document =
            m_plugIn.name == "OpenEXR" ? MakeDocument(kMode_RGB96, 5, 32) : MakeDocument(kMode_RGBColor, 3);
        const bool succeeds = m_kind == "Format" ? Succeeds(m_format.Write(document, file, options))
                                                 : Succeeds(m_export.Run(document, file, options));
        std::string made = succeeds ? ReadFile(file) : "";
        std::filesystem::remove(file);
        return made;
    }

    static bool Succeeds(const Outcome& outcome)
    {
        EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
        return outcome.Succeeded();
    }

    const PlugIn& m_plugIn;
    const std::string m_kind = m_plugIn.properties["Kind"].Text();
    Filter m_filter{m_plugIn};
    Format m_format{m_plugIn};
    Export m_export{m_plugIn};
};

// The system keeps some things for the next time, and Wine's dialog for files a handle each time. What a
// refusal adds to that every time is lost.
class Losses {
public:
    explicit Losses(Asking& plugIn, WORD key)
    {
        plugIn.Use(key);
        const uint32_t handles = std::exchange(m_open, CountOpenThings()).handles;
        m_usualHandles = std::max(m_open.handles, handles) - handles;
    }

    bool HaveGrown()
    {
        const OpenThings before = std::exchange(m_open, CountOpenThings());
        return m_open.gdiObjects > before.gdiObjects || m_open.windows > before.windows ||
               m_open.handles > before.handles + m_usualHandles;
    }

private:
    OpenThings m_open = CountOpenThings();
    uint32_t m_usualHandles;
};

// One request from each place that the plug-in reaches, or a sample of these.
void RefuseRequests(Asking& plugIn, WORD key, bool all)
{
    std::vector<Request> requests;
    std::string expected;
    {
        const RequestSearch search;
        expected = plugIn.Use(key);
        requests = search.Found();
    }
    Losses losses(plugIn, key);
    for (size_t i = 0; i < requests.size(); i += all ? 1 : requests.size() / 5 + 1) {
        const Request& request = requests[i];
        SCOPED_TRACE(request.call + request.callers);
        if (all)
            std::cout << i << " of " << requests.size() << std::endl;
        int tries = 0;
        do {
            const Refusal refusal(request);
            const std::string made = plugIn.Use(key);
            EXPECT_TRUE(made.empty() || made == expected) << "a success without the result";
        } while (losses.HaveGrown() && ++tries < 6);
        EXPECT_LT(tries, 6) << "something is lost each time";
    }
}

}  // namespace

TEST(ShortageDisplay, IsReportedOrOvercome)
{
    const char* names = std::getenv("LUMENO_ALL");
    std::istringstream list(names ? names : "Twirl");
    for (std::string name; list >> name;) {
        Asking plugIn(name);
        for (int i = 0; i < 8; ++i)
            plugIn.Use(VK_ESCAPE);  // each shows the next of the busy pointer's pictures, which stay
        for (const WORD key : {VK_RETURN, VK_ESCAPE})
            RefuseRequests(plugIn, key, names);
    }
}
