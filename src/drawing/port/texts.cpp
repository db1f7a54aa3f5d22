/*
 * Measures, shortens and draws texts with GDI calls on the port's device context. Lengths are
 * scaled to device pixels for the calls and divided again for the answer, except in
 * GetFontMetrics, which selects the font at scale 1. Plain texts are written by TextOutW, and
 * those with mnemonics or line breaks by DrawTextW. Selecting a font replaces the one selected
 * before, so it has to come before the metrics, the measurement or the output that depend on it.
 */
#include "drawing/port/device_drawing.h"
#include "drawing/theme/draw_tools.h"

#include <algorithm>
#include <bit>

namespace Velmar {

namespace {

UINT GetPrefixFormat(uint32_t flags)
{
    // kText_HideMnemonics counts only together with kText_Mnemonics; alone it changes nothing, and
    // ampersands are written as they are.
    if (!(flags & kText_Mnemonics))
        return DT_NOPREFIX;
    return flags & kText_HideMnemonics ? DT_HIDEPREFIX : 0;
}

UINT GetAlignFormat(TextAlign align)
{
    if (align == TextAlign::Centre)
        return DT_CENTER;
    return align == TextAlign::Right ? DT_RIGHT : DT_LEFT;
}

SIZE MeasureLines(HDC dc, const std::wstring& text, int width, UINT format)
{
    // DT_CALCRECT draws nothing and writes the needed size into the rectangle. The width matters
    // for word breaking; callers with a single line pass 0.
    RECT rect{0, 0, width, 0};
    DrawTextW(dc, text.data(), static_cast<int>(text.size()), &rect, format | DT_CALCRECT);
    return {rect.right - rect.left, rect.bottom - rect.top};
}

// How far below the given line the baseline is.
int GetBaselineOffset(const TEXTMETRICW& metrics, TextLine line)
{
    // Device y grows downward, so a positive offset puts the baseline below the point. With an
    // ascent of 12, a descent of 4 and a leading of 1, Top gives 13, Centre 17 / 2 - 4 = 4 and
    // Bottom -5. The 1 added in Centre puts the spare pixel of an odd height below the point.
    switch (line) {
    case TextLine::Top:
        return metrics.tmAscent + metrics.tmExternalLeading;
    case TextLine::Ascent:
        return metrics.tmAscent;
    case TextLine::Centre:
        return (metrics.tmAscent + 1 + metrics.tmDescent) / 2 - metrics.tmDescent;
    case TextLine::Descent:
        return -metrics.tmDescent;
    case TextLine::Bottom:
        return -metrics.tmExternalLeading - metrics.tmDescent;
    default:
        return 0;
    }
}

// The text with an ellipsis in the place of all but so many of its characters.
CString Shorten(const CString& text, const CString& ellipsis, uint32_t kept, TextTrim trim)
{
    // Five kept characters become three in front and two behind for Middle; Start leaves all five
    // behind the ellipsis, End all five before it.
    uint32_t head = (kept + 1) / 2;
    if (trim == TextTrim::Start)
        head = 0;
    else if (trim == TextTrim::End)
        head = kept;
    const uint32_t tail = kept - head;
    return CString::CreateFromIndexCount(text, 0, head) + ellipsis +
           CString::CreateFromIndexCount(text, text.GetLength() - tail, tail);
}

}  // namespace

FontMetrics CSystemPort::GetFontMetrics(const CFont& font)
{
    const CDeviceDrawing device(*this);
    SelectFont(font, 1);
    TEXTMETRICW metrics{};
    GetTextMetricsW(device.GetDC(), &metrics);
    return {static_cast<double>(metrics.tmAscent), static_cast<double>(metrics.tmDescent),
            static_cast<double>(metrics.tmExternalLeading), static_cast<double>(metrics.tmMaxCharWidth),
            static_cast<double>(metrics.tmAveCharWidth)};
}

double CSystemPort::MeasureText(const CString& text, const CFont& font, uint32_t flags)
{
    const CDeviceDrawing device(*this);
    SelectFont(font, device.GetScale());
    const std::wstring units = text.GetWString();
    // GetTextExtentPoint32W would count the ampersands, so DrawTextW measures here. This way adds
    // no room for the last character.
    if (flags & kText_Mnemonics)
        return MeasureLines(device.GetDC(), units, 0, DT_SINGLELINE | GetPrefixFormat(flags)).cx /
               device.GetScale();

    // The last character counts twice: that leaves room for what leans or reaches over the end.
    SIZE all{};
    SIZE last{};
    GetTextExtentPoint32W(device.GetDC(), units.data(), static_cast<int>(units.size()), &all);
    if (!units.empty())
        GetTextExtentPoint32W(device.GetDC(), &units.back(), 1, &last);
    // With 40 pixels for the whole text and 6 for its last character, scale 2 gives 23 units.
    return (all.cx + last.cx) / device.GetScale();
}

CPointD CSystemPort::MeasureTextBox(const CString& text, const CFont& font, double width, uint32_t flags)
{
    const CDeviceDrawing device(*this);
    const double scale = device.GetScale();
    SelectFont(font, device.GetScale());
    const bool wraps = flags & kText_Wrap;
    // Without kText_Wrap the given width has no influence, as the text is measured as one line.
    const SIZE size =
        MeasureLines(device.GetDC(), text.GetWString(), wraps ? TruncateToInt32(scale * width) : 0,
                     (wraps ? DT_WORDBREAK : DT_SINGLELINE) | GetPrefixFormat(flags));
    return {size.cx / scale, size.cy / scale};
}

void CSystemPort::TruncateText(CString& text, const CFont& font, double maximumWidth, TextTrim trim,
                               uint32_t flags)
{
    // Two units are held back from the width, but the limit stays at least 1. An empty text
    // measures 0 and returns below, so length - 1 can't wrap around.
    const double limit = std::max(maximumWidth - 2, 1.0);
    if (trim == TextTrim::None || MeasureText(text, font, flags) <= limit)
        return;
    const CString ellipsis = CString("$$$/Velmar/Ellipsis=...").Localize();
    const uint32_t length = text.GetLength();
    CString best;
    uint32_t kept = 0;
    // Searches in halving steps for the largest number of characters that fits with the ellipsis,
    // assuming that more characters are wider. For a length of 10 the steps are 8, 4, 2 and 1: if
    // 6 fit, 8 is refused, 4 and 6 are taken, and 7 is refused.
    for (uint32_t step = std::bit_floor(length - 1); step > 0; step /= 2) {
        if (kept + step >= length)
            continue;
        CString candidate = Shorten(text, ellipsis, kept + step, trim);
        if (MeasureText(candidate, font, flags) <= limit) {
            best = std::move(candidate);
            kept += step;
        }
    }
    // When not even one character fits beside the ellipsis, best is still empty, and so the text
    // ends up empty, without an ellipsis.
    text = std::move(best);
}

void CSystemPort::ApplyTextColour(HDC dc, uint32_t flags) const
{
    // The first bit found wins: theme, brush, then pen. Without any of them the colour in the
    // device context stays.
    if (flags & kText_ThemeColour)
        SetTextColor(dc, RgbToPaletteColorRef(CDrawTools::Get().GetColour(kColour_DisabledText)));
    else if (flags & kText_BrushColour)
        SetTextColor(dc, RgbToPaletteColorRef(m_brush.GetColour()));
    else if (flags & kText_PenColour)
        SetTextColor(dc, RgbToPaletteColorRef(m_pen.GetColour()));
}

void CSystemPort::DrawText(const CString& text, const CPointD& point, const CFont& font, TextAlign align,
                           TextLine line, uint32_t flags)
{
    const CDeviceDrawing device(*this);
    const HDC dc = device.GetDC();
    SelectFont(font, device.GetScale());
    ApplyTextColour(dc, flags);
    TEXTMETRICW metrics{};
    GetTextMetricsW(dc, &metrics);
    const std::wstring units = text.GetWString();
    const POINT place = device.TruncatePoint(point);
    const int baseline = place.y + GetBaselineOffset(metrics, line);

    if (!(flags & kText_Mnemonics)) {
        UINT alignment = TA_BASELINE;
        if (align == TextAlign::Centre)
            alignment |= TA_CENTER;
        else if (align == TextAlign::Right)
            alignment |= TA_RIGHT;
        // DrawTextW counts on the default alignment, so the former one has to come back after
        // TextOutW.
        const UINT former = SetTextAlign(dc, alignment);
        TextOutW(dc, place.x, baseline, units.data(), static_cast<int>(units.size()));
        SetTextAlign(dc, former);
        return;
    }

    const UINT format = DT_SINGLELINE | GetPrefixFormat(flags);
    const SIZE size = MeasureLines(dc, units, 0, format);
    RECT rect;
    rect.left = place.x;
    if (align == TextAlign::Centre)
        rect.left -= size.cx / 2;
    else if (align == TextAlign::Right)
        rect.left -= size.cx;
    // DrawTextW wants the top of the line, not its baseline, so the ascent is taken off. A centred
    // text 31 pixels wide at x = 100 spans 85 to 116.
    rect.top = baseline - metrics.tmAscent;
    rect.right = rect.left + size.cx;
    rect.bottom = rect.top + size.cy;
    DrawTextW(dc, units.data(), static_cast<int>(units.size()), &rect, format | GetAlignFormat(align));
}

void CSystemPort::DrawTextInRect(const CString& text, const CRectD& rect, const CFont& font, TextAlign align,
                                 TextLine line, uint32_t flags)
{
    if (rect.left >= rect.right || rect.top >= rect.bottom)
        return;
    CPointD point{rect.left, rect.top};
    if (align == TextAlign::Centre)
        point.x = (rect.left + rect.right) / 2;
    else if (align == TextAlign::Right)
        point.x = rect.right;
    // The comparison relies on the order of TextLine: Baseline, Descent and Bottom come after
    // Centre and take the bottom edge. In a rectangle from 10 to 30, Top and Ascent use 10, Centre
    // 20 and those three 30. The rectangle only places the text and doesn't clip it.
    if (line == TextLine::Centre)
        point.y = (rect.top + rect.bottom) / 2;
    else if (line > TextLine::Centre)
        point.y = rect.bottom;
    DrawText(text, point, font, align, line, flags);
}

void CSystemPort::DrawWrappedText(const CString& text, const CRectD& rect, const CFont& font, TextAlign align,
                                  uint32_t flags)
{
    const CDeviceDrawing device(*this);
    RECT pixels = device.TruncateRect(ToDoubleRect(ToIntRect(rect)));
    SelectFont(font, device.GetScale());
    ApplyTextColour(device.GetDC(), flags);
    const std::wstring units = text.GetWString();
    // Breaks lines whether or not kText_Wrap is set. As DT_NOCLIP isn't given, what reaches beyond
    // the rectangle is cut off.
    DrawTextW(device.GetDC(), units.data(), static_cast<int>(units.size()), &pixels,
              DT_WORDBREAK | GetPrefixFormat(flags) | GetAlignFormat(align));
}

}  // namespace Velmar
