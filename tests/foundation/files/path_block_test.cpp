/*
 * Checks how a path is cut into root, folders, name and extension, and how far it can climb toward
 * its root. Both tests walk a table of cases and print the path of a row that fails. Only strings
 * are handled, so none of the paths has to exist.
 */
#include "foundation/files/path_block.h"

#include <gtest/gtest.h>

namespace Velmar {
namespace {

TEST(PathBlock, SplitsIntoRootFoldersNameAndExtension)
{
    // The last dot of the name starts the extension, so "file.tar.gz" gives ".gz". A dot in a
    // folder does not count, and a leading dot, as in ".profile", belongs to the name.
    const struct {
        std::wstring root, folders, name, extension;
    } cases[] = {
        {L"C:\\", L"dir\\", L"file.tar", L".gz"},
        {L"\\\\srv\\share\\", L"a\\", L"b", L".txt"},
        {L"C:\\", L"dir.old\\", L"readme", L""},
        {L"C:\\", L"a\\b\\", L"", L""},
        {L"C:", L"a\\", L".profile", L""},
        {L"\\\\", L"srv\\", L"share", L""},
        {L"", L"", L"a", L".b"},
        {L"", L":\\", L"", L""},
        {L"", L"", L":", L""},
        {L"", L"", L"", L""},
    };
    for (const auto& c : cases) {
        // The input is made by joining the expected parts, so each row also states that splitting
        // loses no character.
        const std::wstring path = c.root + c.folders + c.name + c.extension;
        const auto parts = SplitPathBlock(path);
        EXPECT_EQ(parts.root, c.root) << CString(path).GetCString();
        EXPECT_EQ(parts.folders, c.folders) << CString(path).GetCString();
        EXPECT_EQ(parts.name, c.name) << CString(path).GetCString();
        EXPECT_EQ(parts.extension, c.extension) << CString(path).GetCString();
    }
}

TEST(PathBlock, ClimbsToTheRoot)
{
    // The result counts the levels really climbed: 9 asked from "\\srv\share\a\b" give 2, because
    // the share is the root.
    const struct {
        std::wstring path;
        uint32_t levels, steps;
        std::wstring ancestor;
    } cases[] = {
        {L"C:\\a\\b\\", 1, 1, L"C:\\a\\"},
        {L"C:\\a\\file.txt", 1, 1, L"C:\\a\\"},
        {L"C:\\a\\b\\c\\", 2, 2, L"C:\\a\\"},
        {L"C:\\a\\b", 0, 0, L"C:\\a\\b"},
        {L"\\\\srv\\share\\a\\b", 9, 2, L"\\\\srv\\share\\"},
        {L"C:\\", 1, 0, L"C:\\"},
        {L"", 1, 0, L""},
    };
    for (const auto& c : cases) {
        std::wstring ancestor;
        EXPECT_EQ(GetAncestorPathBlock(c.path, c.levels, ancestor), c.steps) << CString(c.path).GetCString();
        EXPECT_EQ(ancestor, c.ancestor) << CString(c.path).GetCString();
    }
}

}  // namespace
}  // namespace Velmar
