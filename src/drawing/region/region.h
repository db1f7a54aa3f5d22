#pragma once
// An area made of rectangles, in interface units. It is kept in whole parts of a unit, so joining, cutting
// and comparing are exact. The edges of device pixels are whole parts, too, at all scales that screens
// usually have: what is clipped ends where what is drawn does. Views keep their visible and their invalid
// areas in it, ports clip with it.

#include "drawing/port/gdi_object.h"
#include "drawing/region/region_algebra.h"
#include "foundation/math/geometry.h"

namespace Velmar {

class CBRVRegion {
public:
    CBRVRegion() = default;  // empty
    explicit CBRVRegion(const CRectD& rect) { SetRect(rect); }

    void Clear() { m_area = {}; }
    void SetRect(const CRectD& rect);  // without a width or a height it leaves nothing
    void SetRectMinusRect(const CRectD& rect, const CRectD& hole);
    // Cells of one size in columns and rows. Counts and gaps are given across and down.
    void SetGrid(const CPointD& origin, const CPointD& count, const CPointD& cellSize, const CPointD& gap);

    // Each answers whether something is left.
    bool Intersect(const CBRVRegion& other);
    bool UnionWith(const CBRVRegion& other);
    bool Subtract(const CBRVRegion& other);
    bool Xor(const CBRVRegion& other);

    void Offset(double dx, double dy);
    void Offset(const CPointD& delta) { Offset(delta.x, delta.y); }
    // Moves the place at these fractions of the width and the height onto the point: {0.5, 0.5} centres it.
    void AlignTo(const CPointD& point, const CPointD& fractions);
    void Shrink(double dx, double dy);  // every edge moves inward; negative distances grow
    // Carries the area along with the map that takes one rectangle into the other.
    void Transform(const CRectD& from, const CRectD& to);
    // Leaves a border one unit wide: the area's own, or the one around it.
    void Outline(bool inside);

    bool IsEmpty() const { return m_area.boxes.empty(); }
    bool IsRectangle() const { return m_area.boxes.size() <= 1; }
    // Left and top edges are inside, right and bottom edges outside.
    bool ContainsPoint(const CPointD& point) const;
    bool IntersectsRect(const CRectD& rect) const;
    CRectD GetBounds() const;  // zeros when empty

    friend bool operator==(const CBRVRegion&, const CBRVRegion&) = default;

    // To and from the system's regions, whose units are device pixels: the scale says how many make a unit.
    CGdiRegion ToHRGN(float scale) const;
    void FromHRGN(HRGN region, double scale);  // empty when it can't be read
    // 2 when the device context had a clip region. Else the area stays: 1 for none, 0 for a failure.
    int FromClipRegion(HDC dc);
    // What the system answers: ERROR, NULLREGION, SIMPLEREGION or COMPLEXREGION.
    int FromUpdateRegion(HWND window, bool erase);
    int ReadWindowRegion(HWND window);

private:
    BoxRegion m_area;  // in parts of a unit
};

}  // namespace Velmar
