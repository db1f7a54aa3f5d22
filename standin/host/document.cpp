/*
 * Works out what a document leaves unsaid: its mode, its resolution, how many planes hold colour
 * and which area a filter gets.
 */
#include "standin/host/document.h"

#include "standin/host/modes.h"

#include <algorithm>

namespace StandIn {

namespace {

// All zeros when nothing is selected.
Rect32 BoundsOf(const Picture& selection)
{
    // Starts inside out, so the first selected row replaces every edge. Right and bottom are
    // exclusive: columns 2 to 4 of row 3 give top 3, left 2, bottom 4, right 5. A bottom still 0
    // means that no row had any.
    Rect32 bounds = {selection.height, selection.width, 0, 0};
    for (int32_t row = 0; row < selection.height; ++row) {
        const uint8_t* mask = selection.Row(row);
        const uint8_t* end = mask + selection.width;
        const uint8_t* first = std::find_if(mask, end, [](uint8_t value) { return value != 0; });
        if (first == end)
            continue;
        const auto last = std::find_if(std::reverse_iterator(end), std::reverse_iterator(first),
                                       [](uint8_t value) { return value != 0; });
        bounds = {std::min(bounds.top, row), std::min(bounds.left, static_cast<int32_t>(first - mask)),
                  row + 1, std::max(bounds.right, static_cast<int32_t>(last.base() - mask))};
    }
    return bounds.bottom ? bounds : Rect32{};
}

}  // namespace

Document::Document(Picture picture)
    : Document(std::move(picture), kMode_Bitmap)
{
    // Replaces the placeholder mode. The parameter has been moved from by now, hence the member.
    mode = UsualMode(this->picture.planes, this->picture.depth);
}

Document::Document(Picture picture, ImageMode mode)
    : picture(std::move(picture))
    , mode(mode)
{
    if (this->picture.resolution > 0)
        resolution = this->picture.resolution;
}

int32_t Document::ColorPlanes() const
{
    // Where the mode fixes no number, all planes count as colour, so HasTransparency is false.
    const int32_t planes = InfoOf(mode).planes;
    return planes ? planes : picture.planes;
}

Rect32 Document::FilterArea() const
{
    if (area)
        return *area;
    return selection.samples.empty() ? Rect32{0, 0, picture.height, picture.width} : BoundsOf(selection);
}

}  // namespace StandIn
