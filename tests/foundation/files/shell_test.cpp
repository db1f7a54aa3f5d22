/*
 * Checks the calls that go through the Windows shell: resolving item lists and shortcuts, making
 * file URLs and opening a document with an application. The fixture supplies a fresh folder and
 * COM, and the tests create real files, a real link and a Notepad window. The last test therefore
 * needs a desktop on which windows can appear.
 */
#include "foundation/files/shell.h"

#include "foundation/files/path_block.h"
#include "foundation/files/test_folder.h"
#include "foundation/text/print_string.h"
#include "support/screen.h"

#include <wrl/client.h>

namespace Velmar {
namespace {

using Microsoft::WRL::ComPtr;

class Shell : public TestFolder {
protected:
    // The shell link is created through COM, which must be initialised on this thread first. The
    // test's own ComPtrs are gone before the destructor ends COM.
    Shell() { CoInitialize(nullptr); }
    ~Shell() override { CoUninitialize(); }

    CVolEntry FindItem(const CVolEntry& entry)
    {
        CVolEntry found;
        const PIDLIST_ABSOLUTE item = ILCreateFromPathW(entry.GetPathBlock().c_str());
        // A failed expectation does not return, so the item list is still freed below.
        EXPECT_TRUE(PathFromItemIDList(item, found));
        ILFree(item);
        return found;
    }
};

TEST_F(Shell, FindsWhatAnItemOrAShortcutNames)
{
    const CFile file = MakeFile(L"Stra\u00dfe.txt");
    const CDirectory inner(folder, "inner", true);
    EXPECT_EQ(FindItem(file).GetPath(), file.GetPath());
    EXPECT_EQ(FindItem(inner).GetPath(), inner.GetPath());

    ComPtr<IShellLinkW> link;
    ASSERT_EQ(CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_PPV_ARGS(&link)), S_OK);
    link->SetPath(inner.GetPathBlock().c_str());
    ComPtr<IPersistFile> persist;
    link.As(&persist);
    // The capitals check that the extension of a shortcut is recognised in either case.
    const CString path = PathOf(L"Link.LNK");
    ASSERT_EQ(persist->Save(path.GetWideCString(), true), S_OK);
    EXPECT_TRUE(IsShortcut(CFile(path)));
    EXPECT_FALSE(IsShortcut(file));
    EXPECT_EQ(FindItem(CFile(path)).GetPath(), inner.GetPath());
}

TEST_F(Shell, MakesUrlsWithEscapedSpaces)
{
    const CFile file = MakeFile("a b.txt");
    // The folder's own name has spaces too, so they are escaped in the expected path as well.
    EXPECT_EQ(MakeFileURL(file), "file:///" + PathOf(L"a%20b.txt").ReplaceAll(" ", "%20"));
    file.Delete();
    EXPECT_EQ(MakeFileURL(file), "");
}

class ShellDisplay : public TestFolder {};

TEST_F(ShellDisplay, OpensADocumentWithAnApplication)
{
    OpenDocumentWith(MakeFile("a, b.txt"), CFile(CDirectory(kFolder_Windows), "notepad.exe", false));
    HWND window = WaitForWindow(L"a, b.txt - Notepad");
    ASSERT_TRUE(window);
    PostMessageW(window, WM_CLOSE, 0, 0);
    // Posting does not wait for the window to close, so this polls for about ten seconds (1000
    // times 10 ms).
    for (int tries = 0; tries < 1000 && IsWindow(window); ++tries)
        Sleep(10);
    EXPECT_FALSE(IsWindow(window)) << "it would keep the next dialogs from the keys";
}

}  // namespace
}  // namespace Velmar
