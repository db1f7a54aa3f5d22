/*
 * Works out where the tabs of a bar lie, in which order they are drawn and which one a point hits.
 * All three functions depend on their arguments alone. Drawing and hit test share one order, so a
 * click goes to the tab that lies on top.
 */
#include "sheets/tabs/tab_row.h"

#include "foundation/math/rectangles.h"

#include <algorithm>

namespace Velmar {

std::vector<TabPlace> PlaceTabs(const CRectD& row, std::vector<double> widths, const TabRowMeasures& measures)
{
    const size_t count = widths.size();
    if (count == 0)
        return {};
    // Leaves a sliver for every other tab: a row of 200 with three tabs and slivers of 10 allows
    // 180. The minimum width wins in a shorter row, which also keeps the bounds of the clamp in
    // order.
    const double widest =
        std::max(measures.minimumWidth, RectWidth(row) - static_cast<double>(count - 1) * measures.sliver);
    std::vector<double> lefts;
    double left = row.left;
    for (double& width : widths) {
        width = std::clamp(width, measures.minimumWidth, widest);
        lefts.push_back(left);
        left += width + measures.gap;
    }

    // In a row that is too long, the distances between the left edges shrink alike.
    const double offset = lefts.back() - row.left;
    const double limit = std::min(offset, row.right - widths.back() - row.left);
    // With left edges 0, 80 and 160, a last width of 70 and a row of 200, the offset 160 has to
    // shrink to 130, so the edges become 0, 65 and 130.
    if (offset > 0 && limit < offset) {
        for (size_t i = 0; i < count; ++i) {
            const double moved = Floor((lefts[i] - row.left) * limit / offset + 0.5);
            lefts[i] = row.left + std::max(moved, static_cast<double>(i) * measures.sliver);
        }
        // A wide tab could still cover those after it, so each has to end early enough to leave
        // them their slivers.
        for (size_t i = 0; i < count; ++i) {
            const double end = row.right - static_cast<double>(count - 1 - i) * measures.sliver;
            lefts[i] = std::min(lefts[i], end - widths[i]);
        }
    }

    std::vector<TabPlace> places;
    for (size_t i = 0; i < count; ++i) {
        const CRectD rect = {lefts[i], row.top, lefts[i] + widths[i], row.bottom};
        places.push_back({rect, CBRVRegion(rect + measures.reach)});
        // The band belongs to every tab, so a point in it hits the topmost one.
        places.back().region.UnionWith(CBRVRegion(measures.band));
    }
    return places;
}

std::vector<size_t> GetTabDrawingOrder(size_t count, size_t current, size_t pressed)
{
    std::vector<size_t> order;
    const bool hasCurrent = current < count;
    const auto append = [&](size_t tab) {
        if (!hasCurrent || tab != pressed)
            order.push_back(tab);
    };
    // The test comes before the decrement, so the unsigned index stops safely at zero. Five tabs
    // with 2 current give 4, 3, 0, 1, 2; with 4 pressed, 3, 0, 1, 4, 2.
    for (size_t tab = count; tab-- > (hasCurrent ? current + 1 : 0);)
        append(tab);
    if (!hasCurrent)
        return order;
    for (size_t tab = 0; tab < current; ++tab)
        append(tab);
    if (pressed < count && pressed != current)
        order.push_back(pressed);
    order.push_back(current);
    return order;
}

size_t FindTabAt(std::span<const TabPlace> tabs, size_t current, const CPointD& point)
{
    const auto order = GetTabDrawingOrder(tabs.size(), current);
    // Searches from the tab drawn last, as regions overlap.
    const auto found = std::find_if(order.rbegin(), order.rend(), [&](size_t tab) {
        return tabs[tab].region.ContainsPoint({Floor(point.x), Floor(point.y)});
    });
    return found == order.rend() ? kNoTab : *found;
}

}  // namespace Velmar
