#pragma once
// The label of a dialog: one line, shortened if need be, or several. It may serve another pane. The letter
// behind an ampersand, pressed with Alt, gives that pane the keys; and dragging the label sideways changes
// the number in it.

#include "windows/pane/pane.h"

#include <optional>

namespace Velmar {

enum StaticTextOption : uint32_t { kStatic_NoOptions = 0, kStatic_Wrap = 1, kStatic_GroupTitle = 2 };

struct StaticTextStyle {
    TextAlign alignX = TextAlign::Left;
    TextLine alignY = TextLine::Top;
    TextTrim trim = TextTrim::None;
    uint32_t options = kStatic_NoOptions;
    CObjID hotKeyId = {};  // of the pane that the letter leads to; a label with its own leads to the next one
    CObjID scrubId = {};   // of the pane whose number can be dragged
};

// As layout texts give alignments: 0 is the default, 1 the start, 2 the centre, 3 the end.
TextAlign ToTextAlign(int32_t layoutAlign);

// Views whose labels have the colour of group titles derive from it.
class CTitleGround {
protected:
    virtual ~CTitleGround() = default;
};

class CStaticText : public CPane {
public:
    // Texts may be localisation keys.
    CStaticText(CView& enclosingView, const ViewPlacement& placement, const CString& text, const CFont& font,
                const StaticTextStyle& style = {});

    const CString& GetText() const { return m_text; }
    void SetText(const CString& text);
    CObjID GetHotKeyId() const { return m_style.hotKeyId; }
    void SetHotKeyId(CObjID id);
    CObjID GetScrubId() const { return m_style.scrubId; }
    void SetScrubId(CObjID id) { m_style.scrubId = id; }

    void SetFont(const CFont& font) { Change(m_font, font); }
    void SetTextAlignX(TextAlign align) { Change(m_style.alignX, align); }
    void SetTextAlignY(TextLine align) { Change(m_style.alignY, align); }
    void SetTextTrim(TextTrim trim) { Change(m_style.trim, trim); }
    void SetWrap(bool on) { ChangeOption(kStatic_Wrap, on); }
    void SetGroupTitle(bool on) { ChangeOption(kStatic_GroupTitle, on); }

    bool TakeTarget() override;  // for the pane that the label serves

    CPointD GetMinimumSize() const override;

protected:
    void SetWorldScale(float oldScale, float newScale) override;
    void Draw(const CViewRegion& request) override;
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool TrackBegin(CViewTracker& tracker) override;
    bool TrackStep(CViewTracker& tracker, bool moved, bool modifiersChanged) override;
    bool TrackIdle(CViewTracker& tracker, double time) override;
    void TrackEnd(CViewTracker& tracker, bool cancelled) override;

private:
    bool Wraps() const { return m_style.options & kStatic_Wrap; }
    uint32_t GetTextFlags() const;
    uint32_t GetTextColour() const;
    template <class Field>
    void Change(Field& field, const Field& value)
    {
        field = value;
        m_minimumSize.reset();
        InvalidateVisible();
    }
    void ChangeOption(StaticTextOption option, bool on)
    {
        Change(m_style.options, on ? m_style.options | option : m_style.options & ~option);
    }

    CPane* FindServedPane(CObjID id) const;
    CPane* FindHotKeyTarget() const { return FindServedPane(m_style.hotKeyId); }
    CPane* FindScrubTarget() const { return FindServedPane(m_style.scrubId); }
    bool CanScrubNow() const;
    void ScrubTarget(const CEventRecord& event, double delta, uint32_t kind);

    CString m_text;
    CFont m_font;
    StaticTextStyle m_style;
    mutable std::optional<CPointD> m_minimumSize;  // until the text or the scale changes
};

}  // namespace Velmar
