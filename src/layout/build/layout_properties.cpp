/*
 * Turns the properties of a view into what its builder needs: option bits, frames, window
 * placement, fonts, tips, sides and colours. The option functions hand their table of flags to
 * GetBits, which starts from a number and lets named flags change single bits. Values of several
 * parts are read under a base name with suffixes, and for sides and pairs the more specific name
 * wins over the general one. Nothing is kept between calls, so a result holds for the properties
 * that the context shows at that moment.
 */
#include "layout/build/layout_properties.h"

#include <algorithm>
#include <span>
#include <string>

namespace Velmar {

namespace {

// Ties the name of a yes-or-no property to the bit that it changes in a set of options.
struct Flag {
    const char* name;
    uint32_t bit;
    bool isOpposite = false;  // true clears the bit
};

// Later flags change bits that earlier ones have set.
constexpr Flag kViewOptions[] = {
    {"view_invisible", kView_Invisible},
    {"view_disabled", kView_Disabled},
    {"view_target", kView_Target},
    {"view_bullseye", kView_Bullseye},
    {"view_tabstop", kView_TabStop},
    {"view_target_ring", kView_TargetRing},
    {"view_context_click", kView_ContextClick},
    {"view_invalid_on_activate", kView_InvalidOnActivate},
    {"view_draw_buffer", kView_DrawBuffer},
    {"view_draw_parts", kView_DrawParts},
    {"view_chunky_scroll", kView_ChunkyScroll},
    {"view_entire_scroll", kView_EntireScroll},
    {"view_big_coordinates", kView_BigCoordinates},
    {"view_ignore_mouse_events", kView_IgnoreMouseEvents},
    {"view_multi_on_mouse_up", kView_MultiOnMouseUp},
    {"view_no_focus_on_click", kView_NoFocusOnClick},
    {"view_no_tab_navigate", kView_NoTabNavigate},
    {"view_supress_surrenders", kView_SupressSurrenders},
    {"no_scale_ui_for_font", kView_NoScaleUIForFont},
};

// Two pairs share a bit: window_can_maximize changes that of window_can_zoom, and
// window_can_minimize that of window_can_collapse. The second name of each pair stands later in
// the table, so it wins when a text gives both.
constexpr Flag kWindowFeatures[] = {
    {"window_can_close", kWin_CanClose},
    {"window_can_move", kWin_CanMove},
    {"window_can_size", kWin_CanSize},
    {"window_has_size_box", kWin_HasSizeBox},
    {"window_live_resize", kWin_LiveResize},
    {"window_can_zoom", kWin_CanZoom},
    {"window_can_collapse", kWin_CanCollapse},
    {"window_can_maximize", kWin_CanZoom},
    {"window_can_minimize", kWin_CanCollapse},
    {"window_can_target", kWin_CanTarget},
    {"window_can_bullseye", kWin_CanBullseye},
    {"window_can_tabstop", kWin_CanTabStop},
    {"window_open_hidden", kWin_OpenHidden},
    {"window_auto_delete", kWin_AutoDelete},
    {"window_disable_owner", kWin_DisableOwner},
    {"window_drop_files", kWin_DropFiles},
    {"window_resolution_independent", kWin_ResolutionIndependent},
};

// text_framed works the other way round: true clears 0x4 and false sets it. No two entries share a
// bit, so their order doesn't matter.
constexpr Flag kTextOptions[] = {
    {"text_multi_line", 0x1},       {"text_auto_grow", 0x2},
    {"text_framed", 0x4, true},     {"text_read_only", 0x8},
    {"text_password", 0x10},        {"text_can_scroll", 0x20},
    {"text_return_is_enter", 0x40}, {"text_ignore_fkeys", 0x80},
    {"text_no_range_alert", 0x100}, {"text_no_invalid_value_alert", 0x200},
};

// The bits start at 0x1 again in each of these tables, so a number is only meaningful together
// with the table it was made with.
constexpr Flag kNumberFormat[] = {
    {"decimal_number", 0x1}, {"decimal_fixed", 0x2}, {"integer_pad", 0x4},
    {"show_plus", 0x8},      {"wrap_around", 0x10},
};

constexpr Flag kStaticOptions[] = {{"static_wrap", 0x1}, {"static_group_title", 0x2}};
constexpr Flag kComboOptions[] = {{"combo_editable", 0x1}, {"combo_custom_items", 0x2}};
constexpr Flag kRadioOptions[] = {{"radio_custom_items", 0x1}, {"radio_report_all", 0x2}};

constexpr Flag kListOptions[] = {
    {"list_multi_select", 0x1}, {"list_contiguous_select", 0x2}, {"list_track_select", 0x4},
    {"list_track_range", 0x8},  {"list_deselect_outside", 0x10},
};

constexpr Flag kCellOptions[] = {
    {"cell_flow_right", 0x1},         {"cell_one_dimension", 0x2}, {"cell_size_variable", 0x4},
    {"cell_variable_resizes", 0x8},   {"cell_fill_empty", 0x10},   {"cell_multi_select", 0x20},
    {"cell_contiguous_select", 0x40}, {"cell_track_select", 0x80}, {"cell_track_range", 0x100},
    {"cell_deselect_outside", 0x200},
};

constexpr Flag kScrollerAttributes[] = {
    {"scroller_horizontal_bar", 0x1}, {"scroller_vertical_bar", 0x2},         {"scroller_size_box", 0x4},
    {"scroller_well_frame", 0x8},     {"scroller_autohide_scrollbars", 0x10},
};

constexpr Flag kAngleSliderOptions[] = {
    {"angle_slider_clockwise", 0x1},
    {"angle_slider_bidirectional", 0x2},
    {"angle_slider_pin_value", 0x4},
};

// Applies four steps, each over the one before: the number under the name or the caller's
// fallback, the flags that the text gives, the bits to take off, the bits to put on. Say the text
// options have the fallback 0x4, and the text sets text_framed and text_password to true. The
// first clears 0x4, the second gives 0x10. With 0x10 in off and 0x1 in on, the result is 0x1.
uint32_t GetBits(const CLayoutContext& context, const char* name, std::span<const Flag> flags,
                 const LayoutBits& bits)
{
    uint32_t set = static_cast<uint32_t>(context.GetInteger(name, static_cast<int32_t>(bits.fallback)));
    for (const auto& flag : flags) {
        // A flag that the text doesn't mention leaves its bit alone; reading it without this check
        // would count it as false and change the bit.
        if (context.HasProperty(flag.name))
            set = context.GetFlag(flag.name) != flag.isOpposite ? set | flag.bit : set & ~flag.bit;
    }
    // As on comes last, a bit that is in both on and off ends up set.
    return (set & ~bits.off) | bits.on;
}

// The laid-out box without its cushions, in the parent's coordinates.
CRectD GetFrame(const CLayoutContext& context, const CView& parent)
{
    // This property replaces the computed position and size altogether, cushions included. Its
    // number goes to the parent, which finds the rectangle.
    if (context.HasProperty("frame_interior"))
        return parent.GetInteriorRect(static_cast<uint32_t>(context.GetInteger("frame_interior")));

    const auto& geometry = context.geometry;
    const auto& cushion = geometry.cushion;
    const CRectD& area = parent.GetLayoutRect();
    // With the area at 10, left 20, width 100 and cushions of 3 and 5, the frame starts at 10 + 20
    // + 3 = 33, is 100 - 3 - 5 = 92 wide and ends at 125. A position that isn't set gives the edge
    // of the area without a cushion, and a size that isn't set gives 0.
    const double left = area.left + (geometry.left ? *geometry.left + cushion.GetLeft() : 0);
    const double top = area.top + (geometry.top ? *geometry.top + cushion.GetTop() : 0);
    const double width = geometry.width ? *geometry.width - cushion.GetLeft() - cushion.GetRight() : 0;
    const double height = geometry.height ? *geometry.height - cushion.GetTop() - cushion.GetBottom() : 0;
    return {left, top, left + width, top + height};
}

// A value of one side or axis, such as "frame_size_left".
double GetPart(const CLayoutProperties& properties, const std::string& name, const char* part,
               double fallback)
{
    return properties.GetDouble((name + part).c_str(), fallback);
}

}  // namespace

uint32_t GetLayoutViewOptions(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "view_options", kViewOptions, bits);
}

uint32_t GetLayoutViewBinding(const CLayoutContext& context, const LayoutBits& bits)
{
    // Bindings have no flags with names, so only the number and the caller's bits count.
    return GetBits(context, "view_binding", {}, bits);
}

uint32_t GetLayoutWindowFeatures(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "window_features", kWindowFeatures, bits);
}

uint32_t GetLayoutTextOptions(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "text_options", kTextOptions, bits);
}

uint32_t GetLayoutNumberFormat(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "number_format", kNumberFormat, bits);
}

uint32_t GetLayoutStaticOptions(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "static_options", kStaticOptions, bits);
}

uint32_t GetLayoutComboOptions(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "combo_options", kComboOptions, bits);
}

uint32_t GetLayoutRadioOptions(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "radio_options", kRadioOptions, bits);
}

uint32_t GetLayoutListOptions(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "list_options", kListOptions, bits);
}

uint32_t GetLayoutCellOptions(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "cell_options", kCellOptions, bits);
}

uint32_t GetLayoutScrollerAttributes(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "scroller_attributes", kScrollerAttributes, bits);
}

uint32_t GetLayoutAngleSliderOptions(const CLayoutContext& context, const LayoutBits& bits)
{
    return GetBits(context, "angle_slider_options", kAngleSliderOptions, bits);
}

// Needs the geometry as the solving has left it, so it belongs into the building of a view and not
// into the search for its default size.
ViewPlacement GetLayoutPlacement(const CLayoutContext& context, const CView& parent,
                                 const LayoutBits& options, const LayoutBits& binding)
{
    const CRectD frame = GetFrame(context, parent);
    ViewPlacement placement;
    placement.frame = frame;
    placement.options = GetLayoutViewOptions(context, options);
    placement.binding = GetLayoutViewBinding(context, binding);
    placement.id = context.GetItemId("view_id");
    // Each axis falls back to the frame on its own: a text that gives just view_bounds_height gets
    // an image as wide as the frame and of its own height.
    placement.imageSize = CPointD{context.GetDouble("view_bounds_width", frame.right - frame.left),
                                  context.GetDouble("view_bounds_height", frame.bottom - frame.top)};
    return placement;
}

// Size and position come from window_size and window_position with their suffixes, not from the
// computed geometry. A side that is missing from the two rectangles counts as 0.
WindowPlacement GetLayoutWindowPlacement(const CLayoutContext& context)
{
    const auto getPoint = [&](const std::string& name, const CPointD& fallback) -> CPointD {
        return {GetPart(context, name, "_x", fallback.x), GetPart(context, name, "_y", fallback.y)};
    };
    const auto getRect = [&](const std::string& name) -> CRectD {
        return {GetPart(context, name, "_left", 0), GetPart(context, name, "_top", 0),
                GetPart(context, name, "_right", 0), GetPart(context, name, "_bottom", 0)};
    };

    // The slop is 2 on each axis unless window_slop_x or window_slop_y says otherwise. It is
    // narrowed to SHORT below, as the window state takes it in that form.
    const CPointD slop = getPoint("window_slop", {2, 2});
    CWindowState state(context.GetInteger("window_monitor"), getPoint("window_size", {}),
                       getPoint("window_position", {}),
                       {ConvertCoordinate<SHORT>(slop.x), ConvertCoordinate<SHORT>(slop.y)});
    state.Set(context.GetInteger("window_state"), getRect("window_last"), getRect("window_user"));

    return {.type = static_cast<uint32_t>(context.GetInteger("window_style", kWin_Document)),
            .features = GetLayoutWindowFeatures(context),
            .state = state,
            .id = context.GetItemId("view_id"),
            .opensWithParent = context.GetFlag("window_auto_open")};
}

CFont GetLayoutFont(const CLayoutProperties& properties, const char* name, ThemeFont fallback)
{
    // The property counts from kFont_System, so 0 means that font. The fallback is a ThemeFont and
    // has to be brought to the same count: kFont_System + 2 becomes 2.
    return CDrawTools::Get().GetFontByIndex(properties.GetInteger(name, fallback - kFont_System));
}

// Each kind of tip is looked up by itself, so a view can get several, for example one for its
// enabled and one for its disabled state.
void ApplyLayoutViewTips(const CLayoutContext& context, CView& view)
{
    static constexpr struct {
        const char* name;
        TipKind kind;
    } tips[] = {
        {"view_tip", kTip_Always},
        {"view_tip_enabled", kTip_Enabled},
        {"view_tip_disabled", kTip_Disabled},
        {"view_help", kTip_Help},
        {"view_help_enabled", kTip_HelpEnabled},
        {"view_help_disabled", kTip_HelpDisabled},
    };

    for (const auto& tip : tips) {
        // Texts may differ between systems.
        auto text = context.GetString((std::string(tip.name) + "_win").c_str());
        // An empty text under the name with "_win" counts like a missing one, so it can't suppress
        // the general text.
        if (text.IsEmpty())
            text = context.GetString(tip.name);
        if (!text.IsEmpty())
            view.AddTip(text, tip.kind);
    }
}

// The search goes from the side to its axis, then to the bare name, then to the fallback. With
// frame_size 4, frame_size_x 6 and frame_size_left 1, the left side is 1, the right one 6, and top
// and bottom are 4.
CRectD GetLayoutSides(const CLayoutProperties& properties, const char* name, const CRectD& fallback)
{
    const auto getSide = [&](const char* axis, const char* side, double value) {
        return GetPart(properties, name, side,
                       GetPart(properties, name, axis, properties.GetDouble(name, value)));
    };
    return {getSide("_x", "_left", fallback.left), getSide("_y", "_top", fallback.top),
            getSide("_x", "_right", fallback.right), getSide("_y", "_bottom", fallback.bottom)};
}

// The bare name serves both axes, and a suffix overrides it for one: 5 under the name and 8 under
// the name with "_y" give (5, 8).
CPointD GetLayoutPair(const CLayoutProperties& properties, const char* name, const CPointD& fallback)
{
    return {GetPart(properties, name, "_x", properties.GetDouble(name, fallback.x)),
            GetPart(properties, name, "_y", properties.GetDouble(name, fallback.y))};
}

// Replaces single bytes of the fallback, so a text may give just one component. With the fallback
// 0x102030 and 300 under the name with "_g", the value is limited to 255 and the result is
// 0x10FF30.
uint32_t GetLayoutColour(const CLayoutProperties& properties, const char* name, uint32_t fallback)
{
    // Red, green and blue, or what the other models have in their places.
    static constexpr const char* components[3][3] = {
        {"_r", "_c", "_h"}, {"_g", "_m", "_s"}, {"_b", "_y", "_v"}};

    uint32_t colour = fallback;
    for (int i = 0; i < 3; ++i) {
        // The shifts are 16, 8 and 0 for the three rows. The top byte is never touched and stays
        // that of the fallback.
        const int shift = 16 - 8 * i;
        for (const char* component : components[i]) {
            const auto property = std::string(name) + component;
            if (!properties.HasProperty(property.c_str()))
                continue;
            // The limits matter beyond the range itself: a larger or negative number would spill
            // into the neighbouring bytes.
            const auto value =
                static_cast<uint32_t>(std::clamp(properties.GetInteger(property.c_str()), 0, 255));
            colour = (colour & ~(0xFFu << shift)) | value << shift;
            // The first name found in a row decides, so "_r" goes before "_c" and "_c" before
            // "_h". Each row searches anew, and nothing demands that all three components come
            // from the same model.
            break;
        }
    }
    return colour;
}

}  // namespace Velmar
