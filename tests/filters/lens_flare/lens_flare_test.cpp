#include "tests/filters/common/filter_checks.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace StandIn;

namespace {

Script Light(double x, double y, const char* lens, int32_t brightness = 100)
{
    return {{"Brgh", brightness},
            {"FlrC", Object{"Pnt ", {{"Hrzn", x}, {"Vrtc", y}}}},
            {"Lns ", Enumeration{lens}}};
}

}  // namespace

TEST(LensFlare, KeepsItsPromisesToTheHost)
{
    for (const char* lens : {"Zm  ", "PnVs", "Nkn ", "Nkn1"}) {
        SCOPED_TRACE(lens);
        CheckFilter("LensFlare", Light(0.3, 0.6, lens, 130));
    }
}

TEST(LensFlare, IsBrightestWhereTheLightIs)
{
    for (const char* lens : {"Zm  ", "PnVs", "Nkn ", "Nkn1"}) {
        SCOPED_TRACE(lens);
        Document document(Picture(200, 100, 3));
        ASSERT_TRUE(Filter("LensFlare").Run(document, {.script = Light(0.25, 0.5, lens)}).Succeeded());
        const uint8_t* row = document.picture.Row(50);
        EXPECT_GT(row[50 * 3], 250);
        EXPECT_LT(row[190 * 3], 100);
    }
}

TEST(LensFlare, LightOutsideThePictureIsCutOff)
{
    for (const double place : {-0.2, 1.3, -1e30, 1e30}) {
        SCOPED_TRACE(place);
        Document document(Picture(300, 70, 3));
        EXPECT_TRUE(
            Filter("LensFlare").Run(document, {.script = Light(place, place, "Nkn1", 300)}).Succeeded());
    }
}

TEST(LensFlare, BrightnessHasLimits)
{
    Document document(MakePicture(10, 10, 3));
    const FilterOutcome outcome = Filter("LensFlare").Run(document, {.script = Light(0.5, 0.5, "Zm  ", 999)});
    ASSERT_TRUE(outcome.recorded);
    EXPECT_EQ(*outcome.recorded, Light(0.5, 0.5, "Zm  ", 300));
}

TEST(LensFlare, RecordsAPlaceThatIsANumber)
{
    Document document(MakePicture(10, 10, 3));
    const FilterOutcome outcome = Filter("LensFlare").Run(document, {.script = Light(1e300, NAN, "Zm  ")});
    ASSERT_TRUE(outcome.recorded);
    EXPECT_EQ(*outcome.recorded, Light(0, 0, "Zm  "));
}

TEST(LensFlare, RefusesWhatItCannotDo)
{
    const struct {
        void (*change)(FilterRecord& record);
        ResultCode result;
    } cases[] = {
        {[](FilterRecord& record) { record.samplingSupport = 0; }, kHostLacksCapability},
        {[](FilterRecord& record) { record.imageMode = kMode_LabColor; }, kFilterBadMode},
    };
    for (const auto& c : cases) {
        Document document(MakePicture(10, 10, 3));
        const FilterOutcome outcome = Filter("LensFlare").Run(document, {.changeFilterRecord = c.change});
        EXPECT_EQ(outcome.result, c.result);
        EXPECT_TRUE(outcome.IsClean());
    }
}
