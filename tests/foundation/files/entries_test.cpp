/*
 * Checks entries, folders and folder items, mostly against real files. The tests of names build
 * paths with Named and touch no disk; those derived from TestFolder work in the folder it
 * provides, where MakeFile makes files and PathOf gives full paths. Failures arrive as CFileError,
 * which carries a system code and names the entry concerned. The link test also starts programs
 * outside Wine.
 */
#include "foundation/files/entries.h"

#include "foundation/files/file_error.h"
#include "foundation/files/file_port.h"
#include "foundation/files/folder_item.h"
#include "foundation/files/test_folder.h"
#include "foundation/text/print_string.h"

#include <atomic>
#include <functional>
#include <gmock/gmock.h>
#include <thread>

namespace Velmar {
namespace {

using testing::UnorderedElementsAre;

// An entry's path needs nothing on the disk.
CVolEntry Named(const wchar_t* path)
{
    CVolEntry entry;
    entry.SetPathBlock(path);
    return entry;
}

TEST(EntryNames, ComeFromThePath)
{
    const struct {
        const wchar_t* path;
        CString name, baseName, extension;
        FourCharCode type;
        uint32_t depth;
    } cases[] = {
        {L"C:\\a\\b.txt", "b.txt", "b", "txt", 0x74787400, 2},
        {L"C:\\a\\b\\", "b", "b", "", 0, 2},
        {L"C:\\a\\.profile", ".profile", ".profile", "", 0, 2},
        {L"C:\\archive.tar.gz", "archive.tar.gz", "archive.tar", "gz", 0x677A0000, 1},
        {L"C:\\x.tiff", "x.tiff", "x", "tiff", "tiff"_4cc, 1},
        {L"C:\\x.jpeg2", "x.jpeg2", "x", "jpeg2", 0, 1},
        {L"C:\\\u65e5\u672c.\u00fcb", L"\u65e5\u672c.\u00fcb", L"\u65e5\u672c", L"\u00fcb", 0x00620000, 1},
    };
    for (const auto& c : cases) {
        const CVolEntry entry = Named(c.path);
        EXPECT_EQ(entry.GetName(), c.name);
        EXPECT_EQ(entry.GetBaseName(), c.baseName) << c.name.GetBytes();
        EXPECT_EQ(entry.GetExtension(), c.extension) << c.name.GetBytes();
        EXPECT_EQ(entry.GetFileType(), c.type) << c.name.GetBytes();
        EXPECT_EQ(entry.GetDepth(), c.depth) << c.name.GetBytes();
    }
}

TEST(EntryNames, AreTheSameWithATrailingBackslashButNotInOtherLetters)
{
    // Paths are compared as text. Two spellings of one folder count as different, although the
    // file system may treat them as the same.
    EXPECT_TRUE(Named(L"C:\\dir").IsSameAs(Named(L"C:\\dir\\")));
    EXPECT_FALSE(Named(L"C:\\DIR\\").IsSameAs(Named(L"C:\\dir\\")));
}

class Entries : public TestFolder {};

TEST_F(Entries, SayWhichFileFailedAndWhy)
{
    const CFile file = MakeFile("file");
    const CDirectory inner(folder, "inner", true);
    const CFile deleted = MakeFile("deleted");
    // The object keeps its path after the file is gone, which the row "deleted" below relies on.
    deleted.Delete();
    const CFile readOnly = MakeFile("read only");
    // Makes Delete fail below. The attribute is taken back at the end so that the file can be
    // removed.
    SetFileAttributesW(readOnly.GetPathBlock().c_str(), FILE_ATTRIBUTE_READONLY);

    // The last argument true allows making what is missing, yet a name already taken by the other
    // kind still fails. A missing file is reported as ERROR_FILE_NOT_FOUND, a missing folder as
    // ERROR_DIRECTORY.
    const struct {
        const char* name;
        DWORD code;
        std::function<void()> work;
    } cases[] = {
        {"missing", ERROR_FILE_NOT_FOUND, [&] { CVolEntry(folder, "missing"); }},
        {"missing", ERROR_FILE_NOT_FOUND, [&] { CFile(folder, "missing", false); }},
        {"missing", ERROR_DIRECTORY, [&] { CDirectory(folder, "missing", false); }},
        {"missing", ERROR_DIRECTORY, [&] { CDirectory(PathOf(L"missing")); }},
        {"inner", ERROR_FILE_NOT_FOUND, [&] { CFile(folder, "inner", true); }},
        {"file", ERROR_DIRECTORY, [&] { CDirectory(folder, "file", true); }},
        {"file", ERROR_PATH_NOT_FOUND, [&] { CFile(CDirectory(file), "new", true); }},
        {"deleted", ERROR_FILE_NOT_FOUND, [&] { CFilePort(deleted, kOpen_Read); }},
        {"read only", ERROR_ACCESS_DENIED, [&] { readOnly.Delete(); }},
    };
    for (const auto& c : cases) {
        try {
            c.work();
            ADD_FAILURE() << c.name << ": no failure";
        } catch (const CFileError& error) {
            EXPECT_EQ(error.GetCode(), c.code) << c.name;
            CString reason;
            // Asks the system for the same reason, so the check holds in whatever language it
            // answers.
            CSystemError(c.code).GetExplanation(reason);
            const CString explanation = error.GetReportExplanation();
            EXPECT_TRUE(explanation.StartsWith(PathOf(L"") + c.name)) << explanation.GetBytes();
            // An empty reason would match the end of any text, so it is ruled out first.
            EXPECT_TRUE(reason.IsNotEmpty() && explanation.EndsWith(reason)) << explanation.GetBytes();
        }
    }
    SetFileAttributesW(readOnly.GetPathBlock().c_str(), FILE_ATTRIBUTE_NORMAL);
}

TEST_F(Entries, MayBeMadeByTwoAtOnce)
{
    std::atomic<int> arrivals = 0;
    const auto makeAll = [&] {
        for (int i = 1; i <= 200; ++i) {
            const CString name = CString::FromInteger(i);
            // Both threads meet here before each round: in round 3 they go on once the count is 6.
            // Since neither can run ahead, they try to make the same entry at nearly the same
            // moment. A thread that left the loop early would keep the other spinning for good.
            for (++arrivals; arrivals < 2 * i;)
                continue;
            // One of the two comes second and has to accept the entry that the other has just
            // made.
            EXPECT_NO_THROW(CDirectory(folder, name, true));
            EXPECT_NO_THROW(CFile(folder, name + ".txt", true));
        }
    };
    std::thread other(makeAll);
    makeAll();
    other.join();
}

TEST_F(Entries, KeepTheirNamesInTheListing)
{
    // The third name lies beyond 16 bits and takes two wchar_t on Windows. The last file is hidden
    // below and must be listed all the same.
    const wchar_t* names[] = {L"\u00c4rger.txt", L"\u5199\u771f.tif", L"\U0001F600", L".profile", L"hidden"};
    for (const wchar_t* name : names)
        MakeFile(name);
    // The path of a folder ends with a backslash, so a name can be appended directly.
    SetFileAttributesW((folder.GetPathBlock() + L"hidden").c_str(), FILE_ATTRIBUTE_HIDDEN);
    CDirectory(folder, "inner", true);

    std::vector<std::wstring> listed;
    for (const CVolEntry& entry : folder.GetEntries()) {
        EXPECT_EQ(entry.IsDirectory(), entry.GetName() == "inner");
        EXPECT_TRUE(entry.GetParent().IsSameAs(folder));
        listed.push_back(entry.GetName().GetWString());
    }
    EXPECT_THAT(listed, UnorderedElementsAre(names[0], names[1], names[2], names[3], names[4], L"inner"));

    const CDirectory gone(folder, "inner", false);
    EXPECT_TRUE(gone.GetEntries().empty());
    gone.Delete();
    // A folder that no longer exists lists nothing instead of throwing.
    EXPECT_TRUE(gone.GetEntries().empty());
}

TEST_F(Entries, AreFoundUnderNamesThatLookLikeKeys)
{
    // Three dollar signs alone don't make a key. "$$$ prices=2.txt" stays whole, while the name
    // with a slash and an equals sign further down is cut to "prices.txt".
    for (const char* name : {"$$$", "$$$ prices=2.txt", "$$$Velmar"})
        EXPECT_EQ(MakeFile(name).GetName(), name);
    EXPECT_EQ(folder.GetEntries().size(), 3u);
    EXPECT_EQ(MakeFile("$$$/Test/Name=prices.txt").GetName(), "prices.txt");
}

TEST_F(Entries, TellTheirSizeTimesAndKind)
{
    CVolEntryInfo info;
    // Starts out true, so the false expected below proves that GetInfo has set it.
    EXPECT_TRUE(info.isHidden);
    const CFile file = MakeFile("file");
    // Larger than 32 bits can hold, so a size cut to its lower half would be noticed.
    CFilePort(file, kOpen_ReadWrite).SetSize(5'000'000'000);
    file.GetInfo(info);
    EXPECT_EQ(info.size, 5'000'000'000u);
    EXPECT_FALSE(info.isDirectory || info.isReadOnly || info.isHidden);
    // Counted in steps of 100 nanoseconds: 600,000,000 of them are 60 seconds.
    constexpr uint64_t kMinute = 600'000'000;
    EXPECT_NEAR(static_cast<double>(info.modificationTime), static_cast<double>(GetSystemTimeStamp()),
                kMinute);

    file.Delete();
    // Asking about a deleted file doesn't throw. The time becomes 0, while the size keeps the
    // value from the call before.
    file.GetInfo(info);
    EXPECT_EQ(info.modificationTime, 0u);
    EXPECT_EQ(info.size, 5'000'000'000u) << "what isn't known stays";
}

// Wine neither makes links nor removes them, but the system below does.
void RunBelow(std::wstring command, const CDirectory& folder, const std::function<bool()>& isDone)
{
    STARTUPINFOW startup = {};
    startup.cb = sizeof(startup);
    PROCESS_INFORMATION process;
    // CreateProcessW may write into the command line, which is why the command is taken by value.
    // The folder becomes the working directory, so relative names in the command start from there.
    ASSERT_TRUE(CreateProcessW(nullptr, command.data(), nullptr, nullptr, false, 0, nullptr,
                               folder.GetPathBlock().c_str(), &startup, &process));
    CloseHandle(process.hProcess);
    CloseHandle(process.hThread);
    // Waits for the effect rather than for the process, for up to 1000 times 10 ms, about ten
    // seconds. A failed assertion leaves only this function, and the calling test goes on.
    for (int tries = 0; tries < 1000 && !isDone(); ++tries)
        Sleep(10);
    ASSERT_TRUE(isDone());
}

TEST_F(Entries, DeletingALinkLeavesWhatItLeadsTo)
{
    const CFile kept(CDirectory(folder, "target", true), "kept", true);
    const CDirectory inner(folder, "inner", true);
    // Looks for the file through the link, so it is true only while the link exists and leads to
    // the target.
    const auto isLinked = [&] { return CVolEntry::Find(PathOf(L"inner\\link\\kept")).Exists(); };
    RunBelow(L"Z:\\bin\\ln -s ../target link", inner, isLinked);
    // Delete must give up at the link. Following it would remove the kept file in the target
    // folder.
    EXPECT_THROW(inner.Delete(), CFileError);
    EXPECT_TRUE(kept.Exists());
    // Takes the link away again, since Delete can't, so that the folder can be cleared.
    RunBelow(L"Z:\\bin\\rm link", inner, std::not_fn(isLinked));
}

TEST_F(Entries, CopyFoldersWithTheirContents)
{
    const CDirectory source(folder, "source", true);
    const CDirectory inner(source, "inner", true);
    CFilePort(CFile(inner, "file", true), kOpen_ReadWrite).Write("new", 3);
    const CDirectory target(folder, "target", true);

    // Without a name of its own the copy is called like its source, here target\source.
    const CVolEntry copy = source.CopyTo(target, false);
    const CFile copied(PathOf(L"target\\source\\inner\\file"));
    EXPECT_EQ(CVolEntryInfo(copied).size, 3u);

    // Cut to one byte, the existing copy can be told from a fresh one of three. A refused copy
    // returns an empty entry and leaves the 1; a permitted one brings back the 3.
    CFilePort(copied, kOpen_ReadWrite).SetSize(1);
    EXPECT_TRUE(CFile(inner, "file", false).CopyTo(copied.GetParent(), false).IsEmpty());
    EXPECT_EQ(CVolEntryInfo(copied).size, 1u) << "it stays";
    CFile(inner, "file", false).CopyTo(copied.GetParent(), "file", true);
    EXPECT_EQ(CVolEntryInfo(copied).size, 3u);

    // A folder copied into its own subfolder would keep meeting its own copy. The call is refused,
    // and inner still holds just its one file.
    EXPECT_TRUE(source.CopyTo(inner, true).IsEmpty()) << "into itself";
    EXPECT_EQ(inner.GetEntries().size(), 1u);
}

TEST_F(Entries, ArePlacedByTextAndMadeWithTheFoldersAboveThem)
{
    CDirectory made;
    const CString path = PathOf(L"new\\deeper");
    // The last argument decides whether missing folders are made. Without it the call returns
    // false, and neither the disk nor the result changes.
    EXPECT_FALSE(CVolEntry::SetDirectoryFromPath(path, made, false));
    EXPECT_TRUE(made.IsEmpty() && folder.GetEntries().empty());
    EXPECT_TRUE(CVolEntry::SetDirectoryFromPath(path, made, true));
    EXPECT_TRUE(made.Exists());
    // The path given had no backslash at the end, but a folder's path has one.
    EXPECT_EQ(made.GetPath(), path + "\\");

    CFile file;
    CString slashes = PathOf(L"a\\b\\c.txt");
    // Forward slashes have to work as well, and the resulting path has backslashes again.
    slashes.ReplaceAllInPlace("\\", "/");
    EXPECT_TRUE(CVolEntry::SetFromPath(slashes, file, true));
    EXPECT_TRUE(CFile(PathOf(L"a\\b\\c.txt")).Exists());
    // Now the file exists, so it is found without permission to make it.
    EXPECT_TRUE(CVolEntry::SetFromPath(slashes, file, false));
    EXPECT_EQ(file.GetName(), "c.txt");
    EXPECT_EQ(file.GetParent().GetPath(), PathOf(L"a\\b\\"));

    EXPECT_FALSE(CVolEntry::SetDirectoryFromPath(slashes, made, true)) << "a file";
    // Servers and drives that don't exist, and texts that name no place. These must fail even
    // though making folders is allowed, and must leave the earlier result in place, as the last
    // check shows.
    for (const char* nowhere :
         {"\\\\no-server\\share\\dir", "\\\\no-server", "Q:\\dir", "Q:", ":", ":\\", ""})
        EXPECT_FALSE(CVolEntry::SetDirectoryFromPath(nowhere, made, true)) << nowhere;
    EXPECT_FALSE(CVolEntry::Find("\\no-server").Exists()) << "made on the current drive";
    EXPECT_EQ(made.GetPath(), path + "\\");
}

TEST_F(Entries, ANameInAFolderMayBecomeEitherKind)
{
    // Nothing on the disk decides yet what this name is, so it passes for both kinds. For the
    // existing file below only one holds.
    const CFolderItem missing(PathOf(L"new.tar.gz"));
    EXPECT_TRUE(missing.GetFolder().IsSameAs(folder));
    EXPECT_EQ(missing.GetPath(), PathOf(L"new.tar.gz"));
    EXPECT_EQ(missing.GetBaseName(), "new.tar");
    EXPECT_EQ(missing.GetExtension(), "gz");
    EXPECT_TRUE(missing.IsFile() && missing.IsDirectory());
    const CFolderItem file(MakeFile("file"));
    EXPECT_TRUE(file.IsFile() && !file.IsDirectory());
    // The parent folder must exist; otherwise the item has an empty folder instead of failing.
    EXPECT_TRUE(CFolderItem(PathOf(L"missing\\new")).GetFolder().IsEmpty());
}

TEST(SystemFolders, AreThere)
{
    // Covers the values 0 to 15. A kind added beyond them is tested only when this bound is
    // raised.
    for (uint32_t kind = 0; kind <= 15; ++kind) {
        const CDirectory folder(static_cast<FolderKind>(kind));
        EXPECT_TRUE(folder.Exists() && folder.GetPathBlock().ends_with(L'\\'))
            << kind << ' ' << folder.GetPath().GetBytes();
    }
}

TEST(SystemFolders, AreTheTemporaryOnesOnTheirVolumeOnly)
{
    const CDirectory temporary(kFolder_Temporary);
    const CDirectory here(temporary, 99);
    // The second entry selects the volume. On the same volume the usual temporary folder is
    // returned, on another one its root, and for the documents kind the current folder.
    EXPECT_TRUE(CDirectory(kFolder_Temporary, here).IsSameAs(temporary));
    EXPECT_EQ(CDirectory(kFolder_Temporary, Named(L"Z:\\")).GetPath(), "Z:\\");
    EXPECT_TRUE(CDirectory(kFolder_Documents, here).IsSameAs(CDirectory(kFolder_Current)));
}

}  // namespace
}  // namespace Velmar
