#pragma once
// The faces of styled buttons and the arrow of flyouts. The button says how it is doing, then it lets the
// graphic draw and puts its label or icon into the content rectangle.
//
// A face of one's own derives from CButtonGraphic and is registered under a name, which layout texts give as
// "button_style_class":
//     RegisterButtonGraphicStyle("CRoundGraphic", MakeButtonGraphic<CRoundGraphic>);

#include "drawing/port/system_port.h"
#include "imaging/picture/state_icon.h"

#include <memory>
#include <optional>

namespace Velmar {

// A picture for every state that a button can be in; these are the pictures of state icons.
CStateIcon::State GetButtonDrawState(bool enabled, bool active, bool pressed, bool rollover);

// Those from Push to SmallRound are only names, which the host's automation reads: they look plain.
enum class ButtonStyle {
    Plain,
    Bevel,
    Push,
    Check,
    Radio,
    Round,
    SmallCheck,
    SmallRadio,
    SmallRound,
    Disclosure,
    Tool,
    None
};

// What layout texts give as "button_style". An unknown one is plain.
ButtonStyle GetButtonStyle(int32_t number);

class CButtonGraphic;
using ButtonGraphicFactory = std::unique_ptr<CButtonGraphic> (*)();

class CButtonGraphic : public CGraphic {
public:
    explicit CButtonGraphic(ButtonStyle style = ButtonStyle::Plain)
        : m_style(style)
    {
    }

    CButtonGraphic(const CButtonGraphic&) = delete;
    CButtonGraphic& operator=(const CButtonGraphic&) = delete;

    ButtonStyle GetStyle() const { return m_style; }

    // Of the style that is registered under the name; else what the fallback makes, or a plain one.
    static std::unique_ptr<CButtonGraphic> CreateByName(const CString& className,
                                                        ButtonGraphicFactory fallback = nullptr);

    void SetRect(const CRectD& rect) { m_rect = rect; }
    void SetState(bool enabled, bool active, bool pressed, bool rollover, bool isDefault);
    void SetValue(int32_t value) { m_value = value; }                  // 0 off, 1 on, 2 mixed
    void SetShiftOnClick(bool shift) { m_shiftOnClick = shift; }       // the content moves while pressed
    void SetBackground(const CBrush& brush) { m_background = brush; }  // of the view that it is drawn in

    void Draw(CSystemPort& port) const override;
    // Whether the button has to draw its whole background before. Else only what lies outside the rectangle.
    virtual bool NeedsBackground() const;

    virtual CRectD GetContentRect() const;
    virtual CRectD GetContentInsets() const;  // on each side
    virtual CPointD GetMinimumContentSize() const;

protected:
    const CRectD& GetRect() const { return m_rect; }
    CStateIcon::State GetState() const { return m_state; }
    int32_t GetValue() const { return m_value; }
    bool IsDefault() const { return m_isDefault; }  // the button has the keys
    CBrush GetBackground() const;

private:
    ButtonStyle m_style;
    CRectD m_rect;
    CStateIcon::State m_state = CStateIcon::kNormal;
    int32_t m_value = 0;
    bool m_isDefault = false;
    bool m_shiftOnClick = false;
    std::optional<CBrush> m_background;
};

template <class Graphic>
std::unique_ptr<CButtonGraphic> MakeButtonGraphic()
{
    return std::make_unique<Graphic>();
}

// The first one that is registered under a name stays until the name is given up.
void RegisterButtonGraphicStyle(const char* className, ButtonGraphicFactory factory);
void UnregisterButtonGraphicStyle(const char* className);

class CFlyoutGraphic : public CGraphic {
public:
    CFlyoutGraphic(const CRectD& rect, CStateIcon::State state, bool isSmall)
        : m_rect(rect)
        , m_state(state)
        , m_isSmall(isSmall)
    {
    }

    void Draw(CSystemPort& port) const override;
    static CPointD GetSize(bool isSmall);

private:
    CRectD m_rect;
    CStateIcon::State m_state;
    bool m_isSmall;
};

}  // namespace Velmar
