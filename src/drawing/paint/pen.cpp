/*
 * Keeps a pen's paint and sizes in a shared record, beside the system objects made from them.
 * Paint and sizes never change within a record, so a new colour brings a new one and other copies
 * keep theirs. One pen serves scales up to 1.1, and a second one the last larger scale asked for.
 */
#include "drawing/paint/pen.h"

#include "drawing/paint/brush.h"

namespace Velmar {

struct CPen::Record {
    Record(const Paint& description, int32_t penWidth, int32_t penHeight)
        : paint(description)
        , width(penWidth)
        , height(penHeight)
    {
    }

    // Goes by units, not pixels: a solid pen of width 1 is thin even at scale 3, where its handle
    // is 3 pixels wide.
    bool IsThin() const { return width < 2 && paint.IsSolid(); }
    CGdiPen MakePen(int pixelWidth) const;

    const Paint paint;
    const int32_t width;
    const int32_t height;
    CGdiPen pen;
    CGdiBrush brush;
    CGdiPen scaledPen;
    float scale = 1;  // of the scaled pen
};

// A one-bit pattern gets only a solid pen here; its pattern comes from GetBrush, with which wide
// lines are filled. Thin pens, and those that couldn't be made, end as plain PS_SOLID ones.
CGdiPen CPen::Record::MakePen(int pixelWidth) const
{
    CGdiPen made;
    if (paint.bitmap)
        made = paint.MakePatternPen(pixelWidth);
    else if (!IsThin())
        made = paint.MakeSolidPen(pixelWidth);
    return made ? std::move(made)
                : CGdiPen(CreatePen(PS_SOLID, pixelWidth, RgbToPaletteColorRef(paint.colour)));
}

CPen::CPen(const Paint& paint, int32_t width, int32_t height)
    : m_record(std::make_shared<Record>(paint, width, height < 0 ? width : height))
{
}

CPen::CPen(int32_t width, int32_t height, TransferMode mode)
    : CPen(kColour_Black, width, height, mode)
{
}

CPen::CPen(uint32_t colour, int32_t width, int32_t height, TransferMode mode)
    : CPen(Paint{colour, kColour_White, {}, {}, mode}, width, height)
{
}

CPen::CPen(const PaintPattern& pattern, int32_t width, int32_t height, TransferMode mode)
    : CPen(Paint{kColour_Black, kColour_White, pattern, {}, mode}, width, height)
{
}

CPen::CPen(const CBrush& brush, int32_t width, int32_t height)
    : CPen(brush.GetPaint(), width, height)
{
}

const Paint& CPen::GetPaint() const
{
    return m_record->paint;
}

int32_t CPen::GetWidth() const
{
    return m_record->width;
}

int32_t CPen::GetHeight() const
{
    return m_record->height;
}

void CPen::SetColour(uint32_t colour)
{
    Paint paint = m_record->paint;
    paint.colour = colour;
    *this = CPen(paint, m_record->width, m_record->height);
}

HPEN CPen::GetHandle(float scale) const
{
    Record& record = *m_record;
    if (scale <= 1.1f) {
        if (!record.pen)
            record.pen = record.MakePen(record.width);
        return record.pen.get();
    }
    // Another scale replaces the pen, so a handle got for a former large scale must not be used
    // after this.
    if (!record.scaledPen || record.scale != scale) {
        // The width is cut to whole pixels: 3 at scale 1.5 gives 4, and 1 stays 1.
        record.scaledPen = record.MakePen(static_cast<int>(static_cast<float>(record.width) * scale));
        record.scale = scale;
    }
    return record.scaledPen.get();
}

HBRUSH CPen::GetBrush() const
{
    if (!m_record->brush)
        m_record->brush = m_record->paint.MakeBrush();
    return m_record->brush.get();
}

bool CPen::IsThin() const
{
    return m_record->IsThin();
}

bool operator==(const CPen& a, const CPen& b)
{
    return a.m_record == b.m_record ||
           (a.GetWidth() == b.GetWidth() && a.GetHeight() == b.GetHeight() && a.GetPaint() == b.GetPaint());
}

}  // namespace Velmar
