#include "layout/ulm/view_proxy.h"

namespace Velmar {

namespace {

// The layout's own properties count also where the text assigns them outside of all views.
constexpr std::string_view kLayoutProperties[] = {
    "alwaysL2R",    "reverse",       "width",        "height",        "max_height",       "inset",
    "top_inset",    "horizontal",    "vertical",     "placement",     "child_horizontal", "child_vertical",
    "spacing",      "left_offset",   "top_offset",   "margin",        "margin_width",     "margin_height",
    "margin_top",   "margin_left",   "margin_right", "margin_bottom", "cushion",          "cushion_x",
    "cushion_y",    "cushion_left",  "cushion_top",  "cushion_right", "cushion_bottom",   "outset",
    "outset_width", "outset_height", "outset_left",  "outset_top",    "outset_right",     "outset_bottom",
    "width_outset", "height_outset", "left_outset",  "top_outset",    "right_outset",     "bottom_outset",
};

// From the outermost body inwards, so that the header's own arguments come last.
void CopyVisibleVariables(const CExpressionScope& scope, CExpressionScope& properties)
{
    if (const auto* parent = scope.GetParent()) {
        CopyVisibleVariables(*parent, properties);
        properties.CopyVariablesFrom(scope);
        return;
    }
    for (const auto name : kLayoutProperties) {
        if (const auto* variable = scope.FindVariable(name))
            properties.SetVariable(name, *variable);
    }
}

void SetDefault(CExpressionScope& properties, std::string_view name, int32_t value)
{
    if (value && !properties.IsDefined(name))
        properties.SetIntegerValue(name, value);
}

}  // namespace

CViewProxy::CViewProxy(CGenerator& generator, std::string_view className, const CExpressionScope& header,
                       const CViewProxy* parent)
    : m_className(className)
{
    CopyVisibleVariables(header, m_properties);
    if (parent) {
        SetDefault(m_properties, "horizontal", parent->childHorizontal);
        SetDefault(m_properties, "vertical", parent->childVertical);
    }
    generator.BeginView(m_className, m_properties);
    ReadProperties(header);
}

void CViewProxy::ReadProperties(const CExpressionScope& header)
{
    const auto read = [this](std::string_view name, UlmLength fallback = 0) -> UlmLength {
        const int32_t value = m_properties.GetIntegerValue(name);
        return value == kUndefined ? fallback : value;
    };
    const auto readChoice = [&](std::string_view name, int32_t fallback = 0) {
        return static_cast<int32_t>(read(name, fallback));
    };

    width = read("width");
    height = read("height");
    maxHeight = read("max_height");
    inset = read("inset");
    topInset = read("top_inset");
    const UlmLength allOutsets = read("outset");
    outset = {read("left_outset", allOutsets), read("top_outset", allOutsets),
              read("right_outset", allOutsets), read("bottom_outset", allOutsets)};
    horizontal = readChoice("horizontal");
    vertical = readChoice("vertical");

    const int32_t generalSpacing = header.GetIntegerValue("gSpace");
    spacing = read("spacing", generalSpacing == kUndefined ? 0 : generalSpacing);
    isReversed = read("reverse") != 0;
    placement = readChoice("placement");
    childHorizontal =
        readChoice("child_horizontal", placement == kUlmPlace_OffScreen ? kUlmAlign_Fill : kUlmAlign_Unset);
    childVertical = readChoice("child_vertical");

    const UlmLength allMargins = read("margin");
    const UlmLength marginWidth = read("margin_width", allMargins);
    const UlmLength marginHeight = read("margin_height", allMargins);
    margin = {read("margin_left", marginWidth), read("margin_top", marginHeight),
              read("margin_right", marginWidth), read("margin_bottom", marginHeight)};
    leftOffset = read("left_offset");
    topOffset = read("top_offset");
    labelWidth = read("label_width");
    hasLabelWidth = m_properties.IsDefined("label_width");
}

CView* CViewProxy::Emit(CGenerator& generator, CView* parent)
{
    const struct {
        std::string_view name;
        UlmLength value;
    } results[] = {
        {"left", left},
        {"top", top},
        {"width", width},
        {"height", height},
        {"max_height", maxHeight},
        {"left_outset", outset.left},
        {"top_outset", outset.top},
        {"right_outset", outset.right},
        {"bottom_outset", outset.bottom},
        {"label_width", labelWidth},
    };
    for (const auto& result : results)
        m_properties.SetIntegerValue(result.name, static_cast<int32_t>(result.value));

    auto* const view = generator.EmitView(m_className, m_properties, parent);
    for (const auto& child : children)
        child->Emit(generator, view);
    return view;
}

}  // namespace Velmar
