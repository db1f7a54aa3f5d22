/*
 * Turns a paint into system brushes and pens, and into the device settings that go with them. A
 * bitmap comes before the pattern, and a paint whose patterned object can't be made falls back to
 * its solid colour. One-bit patterns carry no colours, so the look must be applied to the context
 * before they draw.
 */
#include "drawing/paint/paint.h"

#include <array>

namespace Velmar {

namespace {

constexpr DWORD kSquarePen = PS_GEOMETRIC | PS_ENDCAP_SQUARE | PS_JOIN_MITER | PS_INSIDEFRAME;

int GetRasterOperation(TransferMode mode)
{
    // The cast admits 5 and 7, which the enumeration doesn't name. Values without a case, 0 among
    // them, simply cover.
    switch (static_cast<int>(mode)) {
    case 1:
    case 7:
        return R2_MERGEPEN;
    case 2:
        return R2_NOTXORPEN;
    // Black gives the inverse of the screen, and white leaves the screen as it is.
    case 3:
    case 5:
        return R2_MERGENOTPEN;
    case 4:
        return R2_NOTCOPYPEN;
    case 6:
        return R2_XORPEN;
    default:
        return R2_COPYPEN;
    }
}

CGdiBitmap MakePatternBitmap(const PaintPattern& pattern)
{
    // Clear bits are drawn in the text colour, so the pattern goes in inverted. Rows fill 16 bits.
    std::array<uint16_t, 8> rows;
    for (int i = 0; i < 4; ++i) {
        // With 0x87C3E1F0 as the upper half, row 0 takes 0x87 and stores 0x78. It lies in the low
        // byte, which is first in memory and so holds the left eight pixels.
        rows[i] = static_cast<uint8_t>(~pattern.upper >> (24 - 8 * i));
        rows[i + 4] = static_cast<uint8_t>(~pattern.lower >> (24 - 8 * i));
    }
    return CGdiBitmap(CreateBitmap(8, 8, 1, 1, rows.data()));
}

// Calls make(LOGBRUSH) with the paint's pattern. Null when it has none, or when it fails.
template <class Make>
auto MakeWithPattern(const Paint& paint, Make make) -> decltype(make(LOGBRUSH{}))
{
    if (paint.IsSolid())
        return {};
    // Declared out here so that the bitmap lives until make has returned.
    CGdiBitmap oneBit;
    HBITMAP bitmap = paint.bitmap.Get();
    if (!bitmap) {
        oneBit = MakePatternBitmap(paint.pattern);
        bitmap = oneBit.get();
    }
    if (!bitmap)
        return {};
    return make(
        LOGBRUSH{BS_PATTERN, RgbToPaletteColorRef(paint.colour), reinterpret_cast<ULONG_PTR>(bitmap)});
}

}  // namespace

void PaintLook::ApplyTo(HDC dc) const
{
    SetTextColor(dc, textColour);
    SetBkColor(dc, backgroundColour);
    SetROP2(dc, rasterOperation);
    SetBkMode(dc, OPAQUE);
}

PaintLook Paint::GetLook() const
{
    return {RgbToPaletteColorRef(colour), RgbToPaletteColorRef(background), GetRasterOperation(mode)};
}

CGdiBrush Paint::MakeBrush() const
{
    const auto make = [](const LOGBRUSH& brush) { return CGdiBrush(CreateBrushIndirect(&brush)); };
    CGdiBrush brush = MakeWithPattern(*this, make);
    return brush ? std::move(brush) : CGdiBrush(CreateSolidBrush(RgbToPaletteColorRef(colour)));
}

CGdiPen Paint::MakeSolidPen(int width) const
{
    const LOGBRUSH brush{BS_SOLID, RgbToPaletteColorRef(colour), 0};
    return CGdiPen(ExtCreatePen(kSquarePen, width, &brush, 0, nullptr));
}

CGdiPen Paint::MakePatternPen(int width) const
{
    const auto make = [&](const LOGBRUSH& brush) {
        return CGdiPen(ExtCreatePen(kSquarePen, width, &brush, 0, nullptr));
    };
    CGdiPen pen = MakeWithPattern(*this, make);
    return pen ? std::move(pen) : MakeSolidPen(width);
}

}  // namespace Velmar
