#pragma once
// How a line is drawn: a paint as of a brush, with a width and a height in interface units. Copies share one
// description until one of them changes its own. The system's objects are made when they are first needed.
// Interface thread only.

#include "drawing/paint/paint.h"

#include <memory>

namespace Velmar {

class CBrush;

class CPen {
public:
    // A negative height is the same as the width.
    explicit CPen(int32_t width = 1, int32_t height = 1, TransferMode mode = kTransfer_Copy);
    CPen(uint32_t colour, int32_t width, int32_t height, TransferMode mode = kTransfer_Copy);
    CPen(const PaintPattern& pattern, int32_t width, int32_t height, TransferMode mode = kTransfer_Copy);
    CPen(const CBrush& brush, int32_t width, int32_t height);

    const Paint& GetPaint() const;
    uint32_t GetColour() const { return GetPaint().colour; }
    int32_t GetWidth() const;
    int32_t GetHeight() const;
    void SetColour(uint32_t colour);

    HPEN GetHandle(float scale = 1) const;  // made for the scale when that is above 1.1
    HBRUSH GetBrush() const;                // the same paint, for dots and for the frames of regions
    bool IsThin() const;                    // a plain line of one pixel

    friend bool operator==(const CPen& a, const CPen& b);

private:
    struct Record;
    CPen(const Paint& paint, int32_t width, int32_t height);

    std::shared_ptr<Record> m_record;
};

}  // namespace Velmar
