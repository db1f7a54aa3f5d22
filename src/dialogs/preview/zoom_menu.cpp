#include "dialogs/preview/zoom_menu.h"

#include "foundation/ident/identifiers.h"

#include <iterator>

namespace Project {

using namespace Velmar;

namespace {

struct ZoomItem {
    const char* text;
    double zoom;
};

constexpr ZoomItem kZoomItems[] = {
    {"$$$/VelmarFilter/ZoomMenu/6=6%", 0.0625},   {"$$$/VelmarFilter/ZoomMenu/12=12%", 0.125},
    {"$$$/VelmarFilter/ZoomMenu/25=25%", 0.25},   {"$$$/VelmarFilter/ZoomMenu/33=33%", 1.0 / 3},
    {"$$$/VelmarFilter/ZoomMenu/50=50%", 0.5},    {"$$$/VelmarFilter/ZoomMenu/100=100%", 1},
    {"$$$/VelmarFilter/ZoomMenu/200=200%", 2},    {"$$$/VelmarFilter/ZoomMenu/300=300%", 3},
    {"$$$/VelmarFilter/ZoomMenu/400=400%", 4},    {"$$$/VelmarFilter/ZoomMenu/600=600%", 6},
    {"$$$/VelmarFilter/ZoomMenu/800=800%", 8},    {"$$$/VelmarFilter/ZoomMenu/1000=1000%", 10},
    {"$$$/VelmarFilter/ZoomMenu/1200=1200%", 12}, {"$$$/VelmarFilter/ZoomMenu/1600=1600%", 16},
};
constexpr uint32_t kZoomCount = std::size(kZoomItems);

const CObjID kMenu_Zoom = RegisterMenuId("Project/Menu/Zoom");
const CObjID kZoom_First = RegisterCommandIdRange("Project/ZoomMenu/Base", kZoomCount);

}  // namespace

PZoomMenu::PZoomMenu()
    : CMenu(kMenu_Zoom, kMenuItem_DefaultEnabled)
{
    for (uint32_t i = 0; i < kZoomCount; ++i) {
        if (kZoomItems[i].zoom == 1)
            Add<CSeparatorItem>();
        Add<CCommandItem>(kZoomItems[i].text, kZoom_First + i);
        if (kZoomItems[i].zoom == 1)
            Add<CSeparatorItem>();
    }
}

std::optional<double> PZoomMenu::GetZoom(CObjID command)
{
    const uint32_t index = command - kZoom_First;
    return index < kZoomCount ? std::optional(kZoomItems[index].zoom) : std::nullopt;
}

}  // namespace Project
