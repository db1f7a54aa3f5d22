#pragma once
// How a shape is filled: a colour, or a pattern of two colours, with a transfer mode. Copies share one
// description until one of them changes its own. The system's objects are made when they are first needed.
// Interface thread only.

#include "drawing/paint/paint.h"

#include <memory>

namespace Velmar {

class CBrush {
public:
    explicit CBrush(uint32_t colour = kColour_Black, TransferMode mode = kTransfer_Copy);
    CBrush(const PaintPattern& pattern, uint32_t colour, uint32_t background,
           TransferMode mode = kTransfer_Copy);
    CBrush(const CBitmapHandle& bitmap, TransferMode mode);

    const Paint& GetPaint() const;
    uint32_t GetColour() const { return GetPaint().colour; }
    void SetColour(uint32_t colour);
    void SetColours(uint32_t colour, uint32_t background);

    HBRUSH GetHandle() const;
    HPEN GetEdgePen() const;  // one pixel of the same paint, for the edge of what is filled

    friend bool operator==(const CBrush& a, const CBrush& b);

private:
    struct Record;
    explicit CBrush(const Paint& paint);

    std::shared_ptr<Record> m_record;
};

}  // namespace Velmar
