#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

Script Choose(const char* layout, bool isRunLength = false, bool isTopDown = false, bool isOS2 = false)
{
    return {{"BtDp", Enumeration{layout}},
            {"Cmpr", isRunLength},
            {"FlpV", isTopDown},
            {"Pltf", Enumeration{isOS2 ? "OS2" : "Win"}}};
}

}  // namespace

TEST(BMP, KeepsItsPromisesToTheHost)
{
    CheckFormat("BMP", Choose("BD1"), MakeDocument(kMode_Bitmap, 1));
    CheckFormat("BMP", Choose("BD8", true), MakeDocument(kMode_GrayScale, 1));
    CheckFormat("BMP", Choose("BD8", false, false, true), MakeDocument(kMode_IndexedColor, 1));
    CheckFormat("BMP", Choose("BD24", false, true), MakeDocument(kMode_RGBColor, 3));
    CheckFormat("BMP", Choose("x888"), MakeDocument(kMode_RGBColor, 3));
    CheckFormat("BMP", Choose("BD32"), MakeDocument(kMode_RGBColor, 4));
}

TEST(BMP, SurvivesDamagedFiles)
{
    CheckDamagedFiles("BMP", Save("BMP", MakeDocument(kMode_Bitmap, 1), Choose("BD1")));
    CheckDamagedFiles("BMP", Save("BMP", MakeDocument(kMode_GrayScale, 1), Choose("BD4", true)));
    CheckDamagedFiles("BMP", Save("BMP", MakeDocument(kMode_IndexedColor, 1), Choose("BD8", true)));
    CheckDamagedFiles("BMP", Save("BMP", MakeDocument(kMode_RGBColor, 3), Choose("x565")));
}
