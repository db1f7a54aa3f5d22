#include "dialogs/preview/host_pixels.h"

#include "drawing/port/image_port.h"
#include "foundation/error/service.h"
#include "host/bridge/lumeno_filter.h"
#include "host/selectors.h"

#include <gmock/gmock.h>

using namespace Project;
using testing::ElementsAre;
using testing::Pair;

namespace {

class Filter : public Velmar::CLumenoFilter {
private:
    void CallSelector(int16_t) override {}
    bool SplitMemoryBudget(uint32_t, uint32_t&, uint32_t&) const override { return false; }
};

std::vector<std::pair<int64_t, int32_t>> masks;  // the plane of each and its kind

ResultCode NoteMasks(const PixelMap* pixels, const Rect32*, int32_t, int32_t, void*)
{
    masks.clear();
    for (const PixelMask* mask = pixels->masks; mask; mask = mask->next)
        masks.emplace_back(mask->data - pixels->data, mask->kind);
    return kNoError;
}

}  // namespace

TEST(HostPixels, ShowLayerMasksAlsoWithoutTheTransparency)
{
    FilterRecord record = {};
    record.imageMode = kMode_RGBColor;
    record.depth = 8;
    record.inLayerPlanes = 3;
    record.inTransparencyMask = record.inLayerMasks = record.inInvertedLayerMasks = 1;
    record.displayProc = NoteMasks;
    intptr_t data = 0;
    {
        Filter filter;
        filter.Call(kFilter_Continue, &record, &data);
        Velmar::CImage port(Velmar::ImageColours::Display, 8, 8);
        char pixel[6] = {};
        const HostPixels pixels = {.data = pixel, .rows = 1, .columns = 1, .rowBytes = 6, .planes = 6};
        DisplayHostPixels(record, pixels, true, port, {});
        EXPECT_THAT(masks, ElementsAre(Pair(3, 0), Pair(4, 0), Pair(5, 4)));
        DisplayHostPixels(record, pixels, false, port, {});
        EXPECT_THAT(masks, ElementsAre(Pair(4, 0), Pair(5, 4)));
    }
    Velmar::CService::ShutDown();
}
