/*
 * Keeps a GDI font with its colours and background mode, and puts them into a device context.
 * Copies of a CFont point at one Record, and a setter goes through GetOwnRecord, which splits off
 * a private Record while others hold the same one. A change to the font itself reads its LOGFONTW
 * back from the handle, edits that and makes a new font, as a GDI font can't be altered in place.
 * ApplyToPort picks the base font or a scaled one, which is made on demand and kept in the Record.
 */
#include "drawing/text/font.h"

#include "drawing/paint/colour.h"
#include "drawing/port/system_port.h"
#include "foundation/error/exception.h"
#include "foundation/text/locale.h"

#include <algorithm>
#include <iterator>
#include <optional>

namespace Velmar {

namespace {

// Descriptions that differ only in their colours share the font itself.
using SharedFont = std::shared_ptr<std::remove_pointer_t<HFONT>>;

SharedFont MakeFont(const LOGFONTW& description)
{
    return CGdiFont(CreateFontIndirectW(&description));
}

std::optional<LOGFONTW> Describe(HFONT font)
{
    LOGFONTW description;
    if (!GetObjectW(font, sizeof description, &description))
        return {};
    return description;
}

SharedFont GetSystemFont()
{
    return CGdiFont(static_cast<HFONT>(GetStockObject(SYSTEM_FONT)));
}

// Of its characters. The system's own fonts may have the height of a whole line, which is negative here.
int32_t GetFontHeight(HFONT font)
{
    const auto description = Describe(font);
    return description ? -description->lfHeight : 0;
}

SharedFont CloneFont(HFONT font)
{
    const auto description = Describe(font);
    if (!description)
        OSThrowLast();
    SharedFont clone = MakeFont(*description);
    OSThrowNull(clone.get());
    return clone;
}

// The system's own fonts name the width of their letters, too, which would stay behind.
void PutHeight(LOGFONTW& font, int32_t height)
{
    // The width follows the height in proportion: 7 wide at 16 high becomes 14 at 32. This has to
    // come before lfHeight is overwritten, and abs drops the sign that a negative lfHeight brings
    // in.
    if (font.lfHeight != 0)
        font.lfWidth = std::abs(MulDiv(font.lfWidth, height, font.lfHeight));
    // A negative height turns into a positive lfHeight, so a font measured by whole lines stays
    // measured that way: -16 scaled by 2 is -32 and is stored as 32.
    font.lfHeight = -height;
}

void PutStyle(LOGFONTW& font, uint32_t style)
{
    font.lfWeight = style & kFontStyle_Bold ? FW_BOLD : FW_NORMAL;
    font.lfItalic = (style & kFontStyle_Italic) != 0;
    font.lfUnderline = (style & kFontStyle_Underline) != 0;
    font.lfStrikeOut = (style & kFontStyle_StrikeOut) != 0;
}

void PutFace(LOGFONTW& font, const CString& face)
{
    const std::wstring name = CString(face).Localize().GetWString();
    // One place is left for the closing zero: a long name fills 31 of the 32 characters, and the
    // fill below clears whatever follows the name.
    const size_t length = std::min(name.size(), std::size(font.lfFaceName) - 1);
    std::fill(std::copy_n(name.begin(), length, font.lfFaceName), std::end(font.lfFaceName), L'\0');
}

}  // namespace

struct CFont::Record {
    explicit Record(SharedFont baseFont)
        : font(std::move(baseFont))
        , size(GetFontHeight(font.get()))
    {
    }

    // Has to stand before size, whose initialiser reads this member after the argument was moved
    // into it.
    SharedFont font;
    int32_t size;
    uint32_t textColour = kColour_Black;
    uint32_t backColour = kColour_White;
    bool isOpaque = false;
    SharedFont scaledFont;
    double scale = 1;  // of the scaled font
};

CFont::CFont(bool opaque)
    : CFont(nullptr, opaque)
{
}

CFont::CFont(const CString& face, int32_t size, uint32_t style, bool opaque)
{
    LOGFONTW description{};
    description.lfHeight = -size;
    description.lfCharSet = GetSystemFontCharSet();
    description.lfOutPrecision = OUT_TT_PRECIS;
    description.lfQuality = DRAFT_QUALITY;
    PutStyle(description, style);
    PutFace(description, face);
    SharedFont font = MakeFont(description);
    m_record = std::make_shared<Record>(font ? std::move(font) : GetSystemFont());
    m_record->isOpaque = opaque;
}

CFont::CFont(HFONT font, bool opaque)
    : m_record(std::make_shared<Record>(font ? CloneFont(font) : GetSystemFont()))
{
    m_record->isOpaque = opaque;
}

CFont::Record& CFont::GetOwnRecord()
{
    // The new Record still shares the HFONT and the scaled font with the old one. Counting the
    // owners like this relies on use from one thread.
    if (m_record.use_count() > 1)
        m_record = std::make_shared<Record>(*m_record);
    return *m_record;
}

// A font that can't be read or made stays as it was.
template <class Change>
void CFont::ChangeBaseFont(Change change)
{
    auto description = Describe(m_record->font.get());
    if (!description)
        return;
    change(*description);
    if (SharedFont font = MakeFont(*description)) {
        // The Record is split off only once the new font exists, so a failed change leaves copies
        // sharing and equal. The scaled font came from the old description and has to go.
        Record& record = GetOwnRecord();
        record.font = std::move(font);
        record.scaledFont = nullptr;
    }
}

void CFont::SetTextColor(uint32_t colour)
{
    GetOwnRecord().textColour = colour;
}

void CFont::SetBackColor(uint32_t colour)
{
    GetOwnRecord().backColour = colour;
}

void CFont::SetColors(uint32_t text, uint32_t back)
{
    SetTextColor(text);
    SetBackColor(back);
}

void CFont::SetOpaque(bool opaque)
{
    GetOwnRecord().isOpaque = opaque;
}

void CFont::SetFace(const CString& face)
{
    ChangeBaseFont([&](LOGFONTW& font) { PutFace(font, face); });
}

void CFont::SetHeight(int32_t height)
{
    ChangeBaseFont([&](LOGFONTW& font) { PutHeight(font, height); });
}

void CFont::SetStyleBits(uint32_t style)
{
    ChangeBaseFont([&](LOGFONTW& font) { PutStyle(font, style); });
}

HFONT CFont::GetHandle() const
{
    return m_record->font.get();
}

HFONT CFont::GetScaledHandle(double scale) const
{
    // The Record is filled in even from a const font, and copies that share it share the scaled
    // font too. Asking for another scale lets go of the former one, so a handle shouldn't be kept
    // beyond that.
    Record& record = *m_record;
    if (!record.scaledFont || record.scale != scale) {
        record.scaledFont = nullptr;
        if (auto description = Describe(record.font.get())) {
            PutHeight(*description, TruncateToInt32(record.size * scale));
            record.scaledFont = MakeFont(*description);
        }
        record.scale = scale;
    }
    return record.scaledFont.get();
}

int32_t CFont::GetHeight() const
{
    return GetFontHeight(m_record->font.get());
}

uint32_t CFont::GetStyle() const
{
    const auto description = Describe(m_record->font.get());
    if (!description)
        return kFontStyle_Plain;
    return (description->lfWeight >= FW_BOLD ? kFontStyle_Bold : kFontStyle_Plain) |
           (description->lfItalic ? kFontStyle_Italic : kFontStyle_Plain) |
           (description->lfUnderline ? kFontStyle_Underline : kFontStyle_Plain) |
           (description->lfStrikeOut ? kFontStyle_StrikeOut : kFontStyle_Plain);
}

CString CFont::GetFaceName() const
{
    const auto description = Describe(m_record->font.get());
    return description ? CString(description->lfFaceName) : CString();
}

CString CFont::GetDescription() const
{
    std::string letters = "BIUK...";
    const uint32_t style = GetStyle();
    for (size_t i = 0; i < 4; ++i) {  // in the order of the bits of FontStyle
        if (!(style >> i & 1))
            letters[i] = '.';
    }
    return CString("$$$/Velmar/Font/Description=^0 (^1, ^2)")
        .Localize()
        .ReplaceArgument(0, GetFaceName())
        .ReplaceArgument(1, CString::FromInteger(GetHeight()))
        .ReplaceArgument(2, letters.c_str());
}

HDC CFont::ApplyToPort(const CSystemPort& port, float scale) const
{
    const HDC dc = port.GetDC();
    if (!dc)
        return nullptr;
    // Selecting a font is slow, and the same one is often used again.
    const HFONT font = scale > 1 ? GetScaledHandle(scale) : GetHandle();
    // If the scaled font couldn't be made, the context keeps the font it has, and the colours are
    // still set.
    if (font && font != GetCurrentObject(dc, OBJ_FONT))
        SelectObject(dc, font);
    ::SetTextColor(dc, RgbToPaletteColorRef(m_record->textColour));
    SetBkColor(dc, RgbToPaletteColorRef(m_record->backColour));
    SetBkMode(dc, m_record->isOpaque ? OPAQUE : TRANSPARENT);
    return dc;
}

bool operator==(const CFont& a, const CFont& b)
{
    const CFont::Record& first = *a.m_record;
    const CFont::Record& second = *b.m_record;
    // Fonts are compared by pointer, not by description. A copy whose colour was changed and then
    // set back is equal again, since both still hold the same font.
    return first.font == second.font && first.textColour == second.textColour &&
           first.backColour == second.backColour && first.isOpaque == second.isOpaque;
}

}  // namespace Velmar
