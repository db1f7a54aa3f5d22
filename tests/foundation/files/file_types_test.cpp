/*
 * Checks how CFileTypeList decides whether a file belongs to it, how copies share their data, how
 * codes convert to text, and how CNavigator turns such lists into the filter of a system chooser.
 * A code packs four characters, and shorter ones are padded.
 */
#include "foundation/files/file_types.h"

#include "foundation/files/navigator.h"
#include "foundation/text/print_string.h"

#include <gtest/gtest.h>

namespace Velmar {
namespace {

TEST(FileTypes, MatchByExtensionOrByTypeAndCreator)
{
    const CFileTypeList pictures("Pictures", "TIFF"_4cc, "QVDM"_4cc, "jpg "_4cc);
    const CFileTypeList any("All", kAnyFileType, "\0???"_4cc, 0);
    const CFileTypeList none;
    // Either the extension fits, whatever its case and whether padded with a blank or a zero, or
    // type and creator both fit exactly. So "tiff" with the right creator fails where "TIFF"
    // passes.
    const struct {
        const CFileTypeList& list;
        FourCharCode type, creator, extension;
        bool matches;
    } cases[] = {
        {pictures, 0, 0, "JPG "_4cc, true},
        {pictures, 0, 0, "jpg\0"_4cc, true},
        {pictures, 0, 0, "jpeg"_4cc, false},
        {pictures, 0, 0, 0, false},
        {pictures, "TIFF"_4cc, "QVDM"_4cc, "xyz "_4cc, true},
        {pictures, "tiff"_4cc, "QVDM"_4cc, 0, false},
        {pictures, "TIFF"_4cc, "other"[0], 0, false},
        {any, "what"_4cc, "ever"_4cc, 0, true},
        {none, "what"_4cc, "ever"_4cc, "x   "_4cc, false},
    };
    // The difference of the addresses is the row's index, which names the failing case.
    for (const auto& c : cases)
        EXPECT_EQ(c.list.Matches(c.type, c.creator, c.extension), c.matches) << &c - cases;
}

TEST(FileTypes, ShareChangesUntilTheyHaveARecordOfTheirOwn)
{
    CFileTypeList list("Pictures", 0, 0, "tif "_4cc);
    // Both objects use one record, so the extension added to the copy appears in the list too.
    // After Unshare the copy can be emptied while the list keeps its two.
    CFileTypeList copy = list;
    copy.AddExtension("tiff"_4cc);
    EXPECT_EQ(list.GetExtensions().size(), 2u);
    copy.Unshare();
    copy.ClearExtensions();
    EXPECT_EQ(list.GetExtensions().size(), 2u);
    EXPECT_EQ(copy.GetFirstExtension(), 0u);
    EXPECT_EQ(copy.GetFirstType(), "????"_4cc);
}

TEST(FileTypes, CodesAreTextAndBack)
{
    EXPECT_EQ(CodeToText("tif "_4cc), "tif");
    EXPECT_EQ(CodeToText("TIFF"_4cc), "TIFF");
    EXPECT_EQ(TextToCode("tif", false), "tif "_4cc);
    // Text beyond four characters is dropped, and true asks for capitals.
    EXPECT_EQ(TextToCode("jpeg2", true), "JPEG"_4cc);
}

TEST(FileTypes, FillTheFilterOfAChooser)
{
    CNavigator chooser(nullptr);
    // Each string in a filter ends with a zero, and one more ends the whole. An empty filter is
    // two zeros.
    EXPECT_EQ(chooser.BuildFilterW(), std::wstring(2, L'\0'));
    CFileTypeList pictures("$$$/Test/Pictures=Pictures", 0, 0, "tif "_4cc);
    pictures.AddExtension("tiff"_4cc);
    chooser.AddFileType(pictures);
    // This list has no extension and the next no name, so neither appears in the filter.
    chooser.AddFileType(CFileTypeList("No extension", "TEXT"_4cc, 0, 0));
    chooser.AddFileType(CFileTypeList("", 0, 0, "txt "_4cc));
    // The length is given because the text contains zeros: 8 + 1 for the name, 12 + 1 for the
    // patterns and 1 for the end make 23.
    EXPECT_EQ(chooser.BuildFilterW(), std::wstring(L"Pictures\0*.tif;*.tiff\0\0", 23));
}

}  // namespace
}  // namespace Velmar
