/*
 * Chooses how a styled button looks and paints it. SetState boils its flags down to one CStateIcon
 * state; Draw passes that with the style and the value to FindLook, which reads the style's table,
 * and then paints the Look it gets with the skin, a plain brush or a chevron picture. The
 * rectangle and the state have to be set before Draw and GetContentRect, which both read them.
 * Separately, a map from class names to factories lets CreateByName make built-in and registered
 * graphics alike.
 */
#include "drawing/theme/button_graphic.h"

#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"

#include <map>
#include <string>

namespace Velmar {

namespace {

// Nothing has to stay first: kNoLooks is value-initialised, so its entries are the enumerator with
// value zero.
enum class Look { Nothing, Background, Window, Face, PressedFace, DisabledFace, ChevronDown, ChevronUp };

// By the button's value: off, on and mixed.
struct StyleLooks {
    Look normal[3];
    Look pressed[3];
    Look rollover[3];
    Look disabled[3];  // or in a window that isn't active
    Look asDefault;    // while nothing else is going on
};

using enum Look;

constexpr StyleLooks kPlainLooks = {
    {Background, PressedFace, PressedFace},
    {PressedFace, PressedFace, PressedFace},
    {Background, PressedFace, PressedFace},
    {Background, DisabledFace, DisabledFace},
    Face,
};
constexpr StyleLooks kBevelLooks = {
    {Face, PressedFace, Face},
    {PressedFace, Face, Face},
    {Face, PressedFace, Face},
    {Face, DisabledFace, DisabledFace},
    Face,
};
// The chevron follows the value alone, as the four rows are alike; the state shows in the picture
// that Draw takes from the icon.
constexpr StyleLooks kDisclosureLooks = {
    {ChevronDown, ChevronUp, ChevronUp},
    {ChevronDown, ChevronUp, ChevronUp},
    {ChevronDown, ChevronUp, ChevronUp},
    {ChevronDown, ChevronUp, ChevronUp},
    Face,
};
constexpr StyleLooks kToolLooks = {
    {Window, PressedFace, PressedFace},
    {PressedFace, PressedFace, PressedFace},
    {Face, PressedFace, PressedFace},
    {Window, DisabledFace, DisabledFace},
    Window,
};
constexpr StyleLooks kNoLooks = {};

const StyleLooks& LooksOf(ButtonStyle style)
{
    switch (style) {
    case ButtonStyle::Bevel:
        return kBevelLooks;
    case ButtonStyle::Disclosure:
        return kDisclosureLooks;
    case ButtonStyle::Tool:
        return kToolLooks;
    case ButtonStyle::None:
        return kNoLooks;
    default:
        return kPlainLooks;
    }
}

template <ButtonStyle Style>
std::unique_ptr<CButtonGraphic> MakeOwnStyle()
{
    return std::make_unique<CButtonGraphic>(Style);
}

// By the names of their classes.
auto& GetFactories()
{
    // Built at the first call, so styles may be registered before main, whatever the order of
    // static initialisers. less<> allows finding a name without making a std::string of it.
    static std::map<std::string, ButtonGraphicFactory, std::less<>> factories = {
        {"CButtonGraphic", MakeOwnStyle<ButtonStyle::Plain>},
        {"CBevelButtonGraphic", MakeOwnStyle<ButtonStyle::Bevel>},
        {"CDisclosureButtonGraphic", MakeOwnStyle<ButtonStyle::Disclosure>},
        {"CToolButtonGraphic", MakeOwnStyle<ButtonStyle::Tool>},
        {"CEmptyButtonGraphic", MakeOwnStyle<ButtonStyle::None>},
    };
    return factories;
}

Look FindLook(ButtonStyle style, CStateIcon::State state, int32_t value, bool isDefault)
{
    const StyleLooks& looks = LooksOf(style);
    // Values other than 1 and 2, such as -1 or 3, count as off and can't index beyond the three
    // columns.
    const int32_t column = value == 1 || value == 2 ? value : 0;
    switch (state) {
    case CStateIcon::kPressed:
        return looks.pressed[column];
    case CStateIcon::kRollover:
        return looks.rollover[column];
    case CStateIcon::kInactive:
    case CStateIcon::kDisabled:
    case CStateIcon::kDisabledInactive:
        return looks.disabled[column];
    default:
        // A button that is on or mixed shows that, whether it has the keys or not.
        return isDefault && column == 0 ? looks.asDefault : looks.normal[column];
    }
}

}  // namespace

CStateIcon::State GetButtonDrawState(bool enabled, bool active, bool pressed, bool rollover)
{
    // The tests go from strongest to weakest: a button that is pressed in an inactive window is
    // kInactive, and one both pressed and under the pointer is kPressed.
    if (!enabled)
        return active ? CStateIcon::kDisabled : CStateIcon::kDisabledInactive;
    if (!active)
        return CStateIcon::kInactive;
    if (pressed)
        return CStateIcon::kPressed;
    return rollover ? CStateIcon::kRollover : CStateIcon::kNormal;
}

ButtonStyle GetButtonStyle(int32_t number)
{
    // None has to stay the last enumerator. It is 11, so 12 gives Plain.
    const bool isKnown = number >= 0 && number <= static_cast<int32_t>(ButtonStyle::None);
    return isKnown ? static_cast<ButtonStyle>(number) : ButtonStyle::Plain;
}

void RegisterButtonGraphicStyle(const char* className, ButtonGraphicFactory factory)
{
    // emplace leaves an existing entry alone, and the built-in names are there from the start, so
    // registering under one of them has no effect until it has been unregistered.
    GetFactories().emplace(className, factory);
}

void UnregisterButtonGraphicStyle(const char* className)
{
    GetFactories().erase(className);
}

std::unique_ptr<CButtonGraphic> CButtonGraphic::CreateByName(const CString& className,
                                                             ButtonGraphicFactory fallback)
{
    const auto found = GetFactories().find(className.GetBytes());
    // A registered name wins over the fallback. A factory that is null or gives null ends in a
    // plain graphic, so the result isn't null.
    if (found != GetFactories().end())
        fallback = found->second;
    auto graphic = fallback ? fallback() : nullptr;
    return graphic ? std::move(graphic) : std::make_unique<CButtonGraphic>();
}

void CButtonGraphic::SetState(bool enabled, bool active, bool pressed, bool rollover, bool isDefault)
{
    m_state = GetButtonDrawState(enabled, active, pressed, rollover);
    // A disabled button or one in an inactive window doesn't count as the default, whatever the
    // caller says.
    m_isDefault = isDefault && enabled && active;
}

CBrush CButtonGraphic::GetBackground() const
{
    return m_background ? *m_background : CDrawTools::Get().GetBrush(kBrush_Panel);
}

void CButtonGraphic::Draw(CSystemPort& port) const
{
    CDrawTools& tools = CDrawTools::Get();
    const CBrush background = GetBackground();
    const auto drawFace = [&](const WidgetState& state) {
        CWidgetSkin(port, background.GetColour()).DrawButtonFace(m_rect, state);
    };
    const auto drawChevron = [&](ThemeIcon icon) {
        port.DrawRect(m_rect, &background);
        port.DrawPicture(tools.GetIcon(icon).GetPicture(m_state), m_rect);
    };

    switch (FindLook(m_style, m_state, m_value, m_isDefault)) {
    case Look::Nothing:
        return;
    case Look::Background:
        return port.DrawRect(m_rect, &background);
    case Look::Window:
        return port.DrawRect(m_rect, &tools.GetBrush(kBrush_Window));
    case Look::Face:
        return drawFace({});
    case Look::PressedFace:
        return drawFace({.pressed = true});
    case Look::DisabledFace:
        return drawFace({.enabled = false});
    case Look::ChevronDown:
        return drawChevron(kIcon_DiscloseChevronDown);
    case Look::ChevronUp:
        return drawChevron(kIcon_DiscloseChevronUp);
    }
}

bool CButtonGraphic::NeedsBackground() const
{
    // A None button paints nothing, so what was there before would show through unless the button
    // cleared it first.
    return m_style == ButtonStyle::Disclosure || m_style == ButtonStyle::None;
}

CRectD CButtonGraphic::GetContentRect() const
{
    const CRectD insets = GetContentInsets();
    // The bool becomes 1 or 0. Both edges move by it, so the size stays: a rectangle of 0, 0, 40,
    // 20 gives 2, 2, 38, 18, and 3, 3, 39, 19 while pressed.
    const double shift = m_style == ButtonStyle::Tool && m_shiftOnClick && m_state == CStateIcon::kPressed;
    return {m_rect.left + insets.left + shift, m_rect.top + insets.top + shift,
            m_rect.right - insets.right + shift, m_rect.bottom - insets.bottom + shift};
}

CRectD CButtonGraphic::GetContentInsets() const
{
    switch (m_style) {
    case ButtonStyle::Bevel:
    case ButtonStyle::Tool:
    case ButtonStyle::None:
        return {2, 2, 2, 2};
    case ButtonStyle::Disclosure:
        return {1, 1, 1, 1};
    default:
        return {2, 2, 2, 3};
    }
}

CPointD CButtonGraphic::GetMinimumContentSize() const
{
    switch (m_style) {
    case ButtonStyle::Bevel:
    case ButtonStyle::Tool:
        return {23, 19};
    case ButtonStyle::Disclosure:
        return {15, 14};
    default:
        return {22, 18};
    }
}

void CFlyoutGraphic::Draw(CSystemPort& port) const
{
    const auto& icon = CDrawTools::Get().GetIcon(m_isSmall ? kIcon_IconTabFlyout : kIcon_QUIBFlyout);
    port.DrawPicture(icon.GetPicture(m_state), m_rect);
}

CPointD CFlyoutGraphic::GetSize(bool isSmall)
{
    return isSmall ? CPointD{14, 7} : CPointD{18, 13};
}

}  // namespace Velmar
