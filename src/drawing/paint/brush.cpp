/*
 * Keeps a brush's paint in a shared record, beside the system objects made from it. The paint of a
 * record never changes: a new colour brings a new record, so other copies keep their colour and
 * the objects already made still match.
 */
#include "drawing/paint/brush.h"

namespace Velmar {

struct CBrush::Record {
    explicit Record(const Paint& description)
        : paint(description)
    {
    }

    const Paint paint;
    CGdiBrush brush;
    CGdiPen edgePen;
};

CBrush::CBrush(const Paint& paint)
    : m_record(std::make_shared<Record>(paint))
{
}

CBrush::CBrush(uint32_t colour, TransferMode mode)
    : CBrush(Paint{colour, kColour_White, {}, {}, mode})
{
}

CBrush::CBrush(const PaintPattern& pattern, uint32_t colour, uint32_t background, TransferMode mode)
    : CBrush(Paint{colour, background, pattern, {}, mode})
{
}

CBrush::CBrush(const CBitmapHandle& bitmap, TransferMode mode)
    : CBrush(Paint{kColour_Black, kColour_White, {}, bitmap, mode})
{
}

const Paint& CBrush::GetPaint() const
{
    return m_record->paint;
}

void CBrush::SetColour(uint32_t colour)
{
    SetColours(colour, m_record->paint.background);
}

void CBrush::SetColours(uint32_t colour, uint32_t background)
{
    Paint paint = m_record->paint;
    paint.colour = colour;
    paint.background = background;
    *this = CBrush(paint);
}

HBRUSH CBrush::GetHandle() const
{
    // What one copy makes serves all that share the record. The record owns the handle, so callers
    // must not delete it.
    if (!m_record->brush)
        m_record->brush = m_record->paint.MakeBrush();
    return m_record->brush.get();
}

HPEN CBrush::GetEdgePen() const
{
    if (!m_record->edgePen)
        m_record->edgePen = m_record->paint.MakePatternPen(1);
    return m_record->edgePen.get();
}

bool operator==(const CBrush& a, const CBrush& b)
{
    // Brushes made separately from one bitmap differ, since each paint holds a copy of its own.
    return a.m_record == b.m_record || a.GetPaint() == b.GetPaint();
}

}  // namespace Velmar
