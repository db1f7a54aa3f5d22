#pragma once
// The tabs of a bar. They stand side by side, and where there isn't room for all of them they overlap: the
// current tab lies on top, those on each side of it lie under one another, the farther the deeper.

#include "drawing/region/region.h"

#include <span>
#include <vector>

namespace Velmar {

struct TabPlace {
    CRectD rect;
    CBRVRegion region;  // where a click is for this tab
};

struct TabRowMeasures {
    double minimumWidth = 0;
    double sliver = 0;  // what is to be seen of each tab at least
    double gap = 0;     // between two tabs
    CRectD reach = {};  // from the edges of a tab to those of its region
    CRectD band = {};   // what lies below the bar belongs to every region, too
};

constexpr size_t kNoTab = static_cast<size_t>(-1);

// Of these widths, as far as the row has room.
std::vector<TabPlace> PlaceTabs(const CRectD& row, std::vector<double> widths,
                                const TabRowMeasures& measures);

// From the deepest one to the current one. A tab that is held down lies right under that.
std::vector<size_t> GetTabDrawingOrder(size_t count, size_t current, size_t pressed = kNoTab);

size_t FindTabAt(std::span<const TabPlace> tabs, size_t current, const CPointD& point);

}  // namespace Velmar
