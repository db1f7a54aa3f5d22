#include "host/frame/format.h"

#include "foundation/files/entries.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace Project {
namespace {

const std::filesystem::path kFolder =
    std::filesystem::temp_directory_path() / ("Project format " + std::to_string(GetCurrentProcessId()));

class Format : public PFormat {
public:
    void GetPreferenceNames(CString&, CString& fileName) const override { fileName = "Test Prefs.qxp"; }
    void CallMain(int16_t, FormatRecord*, intptr_t*, ResultCode*) override {}
    Velmar::CDirectory GetPreferencesFolder() const override { return Velmar::CDirectory(kFolder.wstring()); }
};

// Closes as soon as it runs. The desktop stands for its window.
struct Dialog : PFrameDialog, Velmar::CExecutable {
    Dialog()
        : CExecutable(Velmar::CProcess::Current(), {}, true, true, false, false)
    {
    }
    HWND GetNativeWindow() override { return GetDesktopWindow(); }
    bool Start() override
    {
        alertOwner = Velmar::CProcess::Current()->GetNativeOwner();
        return false;
    }

    CExecutable& GetExecutable() override { return *this; }
    void PlaceAndShow() override {}
    void CopyWindowState(Velmar::CWindowState&) const override {}
    bool IsAccepted() const override { return true; }
    bool IsActive() const override { return true; }
    bool IsShown() const override { return true; }

    static inline HWND alertOwner;
};

}  // namespace

TEST(FormatFrame, AlertsBelongToTheOpenDialog)
{
    std::filesystem::create_directories(kFolder);
    Format format;
    format.RunDialog([](auto&, auto&) { return std::make_unique<Dialog>(); });
    EXPECT_EQ(Dialog::alertOwner, GetDesktopWindow());
    EXPECT_NE(format.GetNativeOwner(), GetDesktopWindow());
    std::filesystem::remove_all(kFolder);
}

}  // namespace Project
