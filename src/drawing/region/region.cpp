/*
 * Keeps an area as boxes in whole parts of a unit and converts it from and to rectangles and the
 * system's regions. Lengths are rounded to parts on the way in; joining, cutting and shrinking are
 * then left to the integer functions of the region algebra. New areas are built through
 * RegionFromBoxes, so the boxes given to it may overlap or come in any order. The way to a system
 * region multiplies by the scale and rounds to pixels, the way back divides by it.
 */
#include "drawing/region/region.h"

#include "drawing/scale/scale_factor.h"
#include "foundation/error/exception.h"

#include <algorithm>

namespace Velmar {

namespace {

// To a unit. Divided by 5, 6, 7, 8, 9, 10, 12, 14 or 16 quarters, as screens are enlarged, it stays whole.
constexpr double kParts = 2520;
// Far beyond any screen, and still exact.
constexpr double kFarthest = 1e15;

// Halves round up, below zero too. 0.8 units, a pixel at scale 1.25, become exactly 2016 parts.
// The limits have to be applied before the cast, which is undefined for a double that int64_t
// can't hold.
int64_t ToParts(double value)
{
    return static_cast<int64_t>(std::clamp(std::floor(value * kParts + 0.5), -kFarthest, kFarthest));
}

// The far edges are rounded by way of the size, so that moving a rectangle doesn't change it.
RegionBox ToBox(const CRectD& rect)
{
    const int64_t x = ToParts(rect.left);
    const int64_t y = ToParts(rect.top);
    return {x, x + ToParts(rect.right - rect.left), y, y + ToParts(rect.bottom - rect.top)};
}

// A box lists both x edges before both y edges, a rectangle left, top, right and bottom. kParts is
// a double, so the division keeps fractions.
CRectD ToRect(const RegionBox& box)
{
    return {box.x1 / kParts, box.y1 / kParts, box.x2 / kParts, box.y2 / kParts};
}

CGdiRegion MakeDeviceRegion(const RegionBox& box, double scale)
{
    // With 0.51 instead of 0.5, an edge on half a pixel still rounds up when floating point makes
    // it a trace smaller. One unit at scale 1.5 ends at pixel 2. Boxes that share an edge get the
    // same pixel for it, so no gap opens between them.
    const auto toDevice = [&](int64_t edge) {
        return static_cast<int>(std::floor(edge / kParts * scale + 0.51));
    };
    CGdiRegion region(CreateRectRgn(toDevice(box.x1), toDevice(box.y1), toDevice(box.x2), toDevice(box.y2)));
    OSThrowNull(region.get());
    return region;
}

CGdiRegion MakeEmptyDeviceRegion()
{
    // This may hold null; the callers test for it and answer with a failure.
    return CGdiRegion(CreateRectRgn(0, 0, 0, 0));
}

}  // namespace

void CBRVRegion::SetRect(const CRectD& rect)
{
    m_area = RegionFromBoxes({ToBox(rect)});
}

void CBRVRegion::SetRectMinusRect(const CRectD& rect, const CRectD& hole)
{
    SetRect(rect);
    Subtract(CBRVRegion(hole));
}

void CBRVRegion::SetGrid(const CPointD& origin, const CPointD& count, const CPointD& cellSize,
                         const CPointD& gap)
{
    std::vector<RegionBox> cells;
    // Counts are compared as doubles, so 2.5 rows make 3, and a count of zero or less leaves the
    // area empty.
    for (int row = 0; row < count.y; ++row)
        for (int column = 0; column < count.x; ++column) {
            // With an origin of 5, cells 10 wide and gaps of 2, the columns start at 5, 17 and 29.
            const double left = origin.x + column * (cellSize.x + gap.x);
            const double top = origin.y + row * (cellSize.y + gap.y);
            cells.push_back(ToBox({left, top, left + cellSize.x, top + cellSize.y}));
        }
    m_area = RegionFromBoxes(cells);
}

bool CBRVRegion::Intersect(const CBRVRegion& other)
{
    m_area = RegionIntersect(m_area, other.m_area);
    return !IsEmpty();
}

bool CBRVRegion::UnionWith(const CBRVRegion& other)
{
    m_area = RegionUnion(m_area, other.m_area);
    return !IsEmpty();
}

bool CBRVRegion::Subtract(const CBRVRegion& other)
{
    m_area = RegionSubtract(m_area, other.m_area);
    return !IsEmpty();
}

bool CBRVRegion::Xor(const CBRVRegion& other)
{
    m_area = RegionXor(m_area, other.m_area);
    return !IsEmpty();
}

void CBRVRegion::Offset(double dx, double dy)
{
    RegionOffset(m_area, ToParts(dx), ToParts(dy));
}

void CBRVRegion::AlignTo(const CPointD& point, const CPointD& fractions)
{
    // Bounds from 0 to 100, a fraction of 0.5 and a target of 80 give a move of 30.
    const CRectD bounds = GetBounds();
    Offset(point.x - std::lerp(bounds.left, bounds.right, fractions.x),
           point.y - std::lerp(bounds.top, bounds.bottom, fractions.y));
}

void CBRVRegion::Shrink(double dx, double dy)
{
    RegionShrink(m_area, ToParts(dx), ToParts(dy));
}

void CBRVRegion::Transform(const CRectD& from, const CRectD& to)
{
    const double width = from.right - from.left;
    const double height = from.bottom - from.top;
    // When from has no width or height, all edges on that axis fall together and nothing is left
    // of the area. From 0 to 100 onto 50 to 250 the scale is 2, so x = 10 lands on 70.
    const double scaleX = width != 0 ? (to.right - to.left) / width : 0;
    const double scaleY = height != 0 ? (to.bottom - to.top) / height : 0;
    const auto mapX = [&](int64_t x) { return ToParts((x / kParts - from.left) * scaleX + to.left); };
    const auto mapY = [&](int64_t y) { return ToParts((y / kParts - from.top) * scaleY + to.top); };

    // Every edge is rounded on its own, so boxes that touch still do.
    std::vector<RegionBox> boxes;
    boxes.reserve(m_area.boxes.size());
    for (const RegionBox& box : m_area.boxes)
        boxes.push_back({mapX(box.x1), mapX(box.x2), mapY(box.y1), mapY(box.y2)});
    m_area = RegionFromBoxes(boxes);
}

void CBRVRegion::Outline(bool inside)
{
    CBRVRegion other = *this;  // smaller or larger by the border
    // Inside, other keeps the places whose neighbours one unit away on all four sides belong to
    // the area as well: a square of 10 by 10 shrinks to 8 by 8, and Xor leaves the rim. Outside,
    // the moved copies add a strip of 10 by 1 on each side, without the corners.
    for (const CPointD& step : {CPointD{-1, 0}, {0, -1}, {1, 0}, {0, 1}}) {
        CBRVRegion moved = *this;
        moved.Offset(step);
        inside ? other.Intersect(moved) : other.UnionWith(moved);
    }
    Xor(other);
}

bool CBRVRegion::ContainsPoint(const CPointD& point) const
{
    return RegionContainsPoint(m_area, ToParts(point.x), ToParts(point.y));
}

bool CBRVRegion::IntersectsRect(const CRectD& rect) const
{
    return RegionOverlapsBox(m_area, ToBox(rect));
}

CRectD CBRVRegion::GetBounds() const
{
    return ToRect(m_area.extents);
}

CGdiRegion CBRVRegion::ToHRGN(float scale) const
{
    // An empty area takes this way, too; its extents are zeros and make an empty region.
    if (IsRectangle())
        return MakeDeviceRegion(m_area.extents, scale);
    CGdiRegion region = MakeDeviceRegion({}, scale);
    for (const RegionBox& box : m_area.boxes)
        CombineRgn(region.get(), region.get(), MakeDeviceRegion(box, scale).get(), RGN_OR);
    return region;
}

void CBRVRegion::FromHRGN(HRGN region, double scale)
{
    // Room for the header and its rectangles, aligned for both.
    const DWORD size = GetRegionData(region, 0, nullptr);
    std::vector<RGNDATAHEADER> buffer(size / sizeof(RGNDATAHEADER) + 1);
    const auto data = reinterpret_cast<RGNDATA*>(buffer.data());
    // A size of 0 means that the region can't be read. One that is merely empty passes and brings
    // no rectangles.
    if (size == 0 || GetRegionData(region, size, data) == 0) {
        Clear();
        return;
    }
    const auto rects = reinterpret_cast<const RECT*>(data->Buffer);
    std::vector<RegionBox> boxes;
    boxes.reserve(data->rdh.nCount);
    for (DWORD i = 0; i < data->rdh.nCount; ++i) {
        const RECT& rect = rects[i];
        // An edge at pixel 5 and scale 1.25 is at 4 units, which are 10080 parts.
        boxes.push_back(
            ToBox({rect.left / scale, rect.top / scale, rect.right / scale, rect.bottom / scale}));
    }
    m_area = RegionFromBoxes(boxes);
}

int CBRVRegion::FromClipRegion(HDC dc)
{
    const CGdiRegion clip = MakeEmptyDeviceRegion();
    // GetClipRgn answers 1, 0 or -1. A helper region that couldn't be made counts as -1, too.
    const int answer = clip ? GetClipRgn(dc, clip.get()) : -1;
    if (answer == 1)
        FromHRGN(clip.get(), VelmarSDKWrapper::GetDCScaleFactor(dc));
    return answer + 1;
}

int CBRVRegion::FromUpdateRegion(HWND window, bool erase)
{
    const CGdiRegion update = MakeEmptyDeviceRegion();
    // BeginPaint validates the update region, so this has to be read before it. NULLREGION is no
    // failure: it empties the area, while ERROR leaves it as it was.
    const int type = update ? GetUpdateRgn(window, update.get(), erase) : ERROR;
    if (type != ERROR)
        FromHRGN(update.get(), VelmarSDKWrapper::Get().GetWindowScaleFactor(window));
    return type;
}

int CBRVRegion::ReadWindowRegion(HWND window)
{
    const CGdiRegion shape = MakeEmptyDeviceRegion();
    // A window without a region of its own answers ERROR, too, and the area stays. The shape is
    // measured from the window's corner, not from its client area.
    const int type = shape ? GetWindowRgn(window, shape.get()) : ERROR;
    if (type != ERROR)
        FromHRGN(shape.get(), VelmarSDKWrapper::Get().GetWindowScaleFactor(window));
    return type;
}

}  // namespace Velmar
