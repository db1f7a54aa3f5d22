#pragma once
// A font with the colours to write in. Copies share one description until one of them changes its own.
// Interface thread only.

#include "drawing/port/gdi_object.h"
#include "foundation/text/string.h"

#include <memory>

namespace Velmar {

class CSystemPort;

enum FontStyle : uint32_t {
    kFontStyle_Plain = 0,
    kFontStyle_Bold = 1,
    kFontStyle_Italic = 2,
    kFontStyle_Underline = 4,
    kFontStyle_StrikeOut = 8,
};

class CFont {
public:
    // The system's font. Opaque text has its background colour behind it, which is white at first.
    explicit CFont(bool opaque = false);
    CFont(const CString& face, int32_t size, uint32_t style, bool opaque = false);  // the face may be a key
    explicit CFont(HFONT font, bool opaque = false);  // takes a copy of it; null gives the system's font

    void SetTextColor(uint32_t colour);
    void SetBackColor(uint32_t colour);
    void SetColors(uint32_t text, uint32_t back);
    void SetOpaque(bool opaque);
    void SetFace(const CString& face);  // or its key
    void SetHeight(int32_t height);     // scaled forms keep the size that the font was made with
    void SetStyleBits(uint32_t style);

    HFONT GetHandle() const;
    // Made for exactly this scale, and kept until another is asked for. Null when it can't be made.
    HFONT GetScaledHandle(double scale) const;
    int32_t GetHeight() const;
    uint32_t GetStyle() const;  // bits of FontStyle
    CString GetFaceName() const;
    // For people: the face, the height, and letters for bold, italic, underlined and struck out, as in
    // "Tahoma (11, B.U....)".
    CString GetDescription() const;

    // Selects the font and its colours into the port's device context. Null when the port has none.
    HDC ApplyToPort(const CSystemPort& port, float scale) const;

    // Copies are equal until one of them changes. Fonts that were made apart aren't, whatever they look like.
    friend bool operator==(const CFont& a, const CFont& b);

private:
    struct Record;
    Record& GetOwnRecord();
    template <class Change>
    void ChangeBaseFont(Change change);

    std::shared_ptr<Record> m_record;
};

}  // namespace Velmar
