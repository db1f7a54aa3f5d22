/*
 * Operates the real open and save choosers. RunWith runs a chooser on the test's thread while a
 * second thread waits for its window and then types or clicks like a user. Prepare sets the title
 * that this thread looks for, the starting folder and two file types. What the user did is judged
 * by the result of Run and by the file, folder or name it fills in.
 */
#include "foundation/files/navigator.h"

#include "foundation/files/test_folder.h"
#include "foundation/text/print_string.h"
#include "support/screen.h"

#include <atomic>
#include <dlgs.h>
#include <functional>
#include <thread>

namespace Velmar {
namespace {

class NavigatorDisplay : public TestFolder {
protected:
    // The system makes the chosen folder the current one, which can't be deleted.
    ~NavigatorDisplay() override { SetCurrentDirectoryW(L"C:\\"); }

    // Somebody does this while the chooser runs.
    template <class Run>
    bool RunWith(std::function<void(HWND dialog)> act, Run run)
    {
        std::thread person([&] {
            HWND dialog = WaitForWindow(L"Choose");
            GetFocusedItem(dialog);
            act(dialog);
        });
        const bool isChosen = run();
        // The actions refer to variables of the test, so the thread has to end before this
        // returns.
        person.join();
        return isChosen;
    }

    void Prepare(CNavigator& chooser)
    {
        // Must yield the title that RunWith waits for, which is the part after the equals sign.
        chooser.SetTitle("$$$/Test/Title=Choose");
        chooser.SetDefaultFolder(folder);
        chooser.AddFileType(CFileTypeList("Texts", "TEXT"_4cc, 0, "txt "_4cc));
        chooser.AddFileType(CFileTypeList("Pictures", "TIFF"_4cc, 0, "tif "_4cc));
    }
};

TEST_F(NavigatorDisplay, OpensTheFileThatIsTyped)
{
    const CFile picture = MakeFile(L"\u5199\u771f \u00fc.txt");
    COpenFile chooser(nullptr);
    Prepare(chooser);
    CFile file;
    // Cancelling returns false and leaves the file empty.
    EXPECT_FALSE(RunWith([](HWND) { PressKey(VK_ESCAPE); }, [&] { return chooser.Run(file); }));
    EXPECT_TRUE(file.IsEmpty());
    const auto type = [&](HWND) {
        // Only the name is typed, so the file is found through the default folder.
        TypeText(picture.GetName().GetWString());
        PressKey(VK_RETURN);
    };
    EXPECT_TRUE(RunWith(type, [&] { return chooser.Run(file); }));
    EXPECT_EQ(file.GetPath(), picture.GetPath());
}

TEST_F(NavigatorDisplay, SavesUnderTheProposedName)
{
    CSaveFile chooser(nullptr);
    Prepare(chooser);
    CDirectory chosen;
    CString name = L"\u00dcbersicht.tif";
    const auto save = [&](HWND dialog) {
        // The type passed to Run preselects the matching entry of the chooser's type list, "TIF "
        // fitting "tif " in spite of the capitals.
        EXPECT_EQ(GetTitle(GetDlgItem(dialog, cmb1)), L"Pictures");
        Click(GetDlgItem(dialog, IDOK));
    };
    const CFileTypeList tiff(kAnyFileType, 0, "TIF "_4cc);
    EXPECT_TRUE(RunWith(save, [&] { return chooser.Run(tiff, chosen, name); }));
    EXPECT_EQ(chosen.GetPath(), folder.GetPath());
    EXPECT_EQ(name, CString(L"\u00dcbersicht.tif"));

    // The extension of the selected type is added to a bare name, so "map" becomes "map.tif".
    const auto typeWithoutExtension = [&](HWND) {
        TypeText(L"map");
        PressKey(VK_RETURN);
    };
    EXPECT_TRUE(RunWith(typeWithoutExtension, [&] { return chooser.Run(tiff, chosen, name); }));
    EXPECT_EQ(name, "map.tif");
}

TEST_F(NavigatorDisplay, AsksBeforeAFileIsReplacedUnlessToldNotTo)
{
    MakeFile("old.txt");
    CSaveFile chooser(nullptr);
    Prepare(chooser);
    CDirectory chosen;
    CString name = "old.txt";
    const auto run = [&] { return chooser.Run(CFileTypeList(), chosen, name); };
    const auto refuse = [&](HWND dialog) {
        PressKey(VK_RETURN);
        HWND no = nullptr;
        // The question takes a moment to appear, so this looks at the foreground window until it
        // has a visible No button.
        while (!(no = GetDlgItem(GetForegroundWindow(), IDNO)) || !IsWindowVisible(no))
            Sleep(10);
        Click(no);
        // The chooser must be in front again, or Escape would go to the question that is just
        // closing.
        while (GetForegroundWindow() != dialog)
            Sleep(10);
        PressKey(VK_ESCAPE);
    };
    EXPECT_FALSE(RunWith(refuse, run));
    chooser.SetNoReplacePrompt(true);
    // Return alone must finish now. A question would keep the chooser open, with nobody there to
    // answer it.
    EXPECT_TRUE(RunWith([](HWND) { PressKey(VK_RETURN); }, run));
}

TEST_F(NavigatorDisplay, ShowsControlsOfItsOwn)
{
    constexpr uint16_t kTemplate = 26100;  // of the tests
    constexpr int kKeepPaths = 100;
    struct CChooser : CSaveFile {
        using CSaveFile::CSaveFile;
        void HandleDialogNotify(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) override
        {
            // The base class handles the message first, so its own behaviour is kept.
            CSaveFile::HandleDialogNotify(dialog, message, wParam, lParam);
            if (message == WM_COMMAND && LOWORD(wParam) == kKeepPaths)
                keepsPaths = IsDlgButtonChecked(dialog, kKeepPaths);
        }
        // Set on the thread that runs the dialog and read by the one that clicks, hence atomic.
        std::atomic<bool> keepsPaths = false;
    } chooser(nullptr);
    Prepare(chooser);
    CDirectory chosen;
    CString name = "new.txt";
    HWND controls = nullptr;
    const auto run = [&] {
        return chooser.Run(CFileTypeList(), chosen, name, [&](HWND dialog, CSaveFile& current) {
            EXPECT_EQ(&current, &chooser);
            // The checkbox is looked up in this window, not in the one RunWith passes on.
            controls = dialog;
        });
    };
    chooser.SetTemplate(kTemplate);
    const auto check = [&](HWND) {
        Click(GetDlgItem(controls, kKeepPaths));
        // The click has to be handled before Return closes the chooser. This waits up to about ten
        // seconds for it.
        for (int tries = 0; tries < 1000 && !chooser.keepsPaths; ++tries)
            Sleep(10);
        PressKey(VK_RETURN);
    };
    EXPECT_TRUE(RunWith(check, run));
    EXPECT_TRUE(chooser.keepsPaths);

    chooser.SetTemplate(kTemplate + 1);
    // Called without RunWith because no window should open. Run has to return false by itself.
    EXPECT_FALSE(run()) << "there is no such template";
}

}  // namespace
}  // namespace Velmar
