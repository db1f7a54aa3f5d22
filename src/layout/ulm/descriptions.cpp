/*
 * Holds the fixed tables of the layout language and hands them out by reference. Each table is a
 * static that is built at the first call and not changed afterwards, so callers may keep the
 * references. The enumerations serve two purposes: GetEnumValues lists the values of one of them,
 * while DefineEnumValues sets those of all as variables for expressions.
 */
#include "layout/ulm/descriptions.h"

#include "layout/ulm/view_proxy.h"

#include <stdexcept>

namespace Velmar {

namespace {

using Enumerations = std::map<std::string, std::vector<CUlmVariableProperty>, std::less<>>;

// The map's std::less<> lets GetEnumValues search with a string_view, without making a string of
// it.
const Enumerations& GetEnumerations()
{
    const auto number = [](const char* name, int32_t value) {
        return CUlmVariableProperty{.name = name, .value = {value, {}}};
    };
    static const Enumerations enumerations = {
        {"bool", {number("true", 1), number("false", 0)}},
        {"frame", {number("frame_none", 0), number("frame_bevel", 1), number("frame_rectangle", 2)}},
        {"horizontal",
         {number("align_fill", kUlmAlign_Fill), number("align_center", kUlmAlign_Center),
          number("align_proportional", kUlmAlign_Proportional), number("align_left", kUlmAlign_Start),
          number("align_right", kUlmAlign_End)}},
        {"vertical",
         {number("align_fill", kUlmAlign_Fill), number("align_center", kUlmAlign_Center),
          number("align_proportional", kUlmAlign_Proportional), number("align_top", kUlmAlign_Start),
          number("align_bottom", kUlmAlign_End)}},
        {"placement",
         {number("place_column", kUlmPlace_Column), number("place_row", kUlmPlace_Row),
          number("place_offscreen", kUlmPlace_OffScreen)}},
    };
    return enumerations;
}

}  // namespace

const std::vector<CUlmVariableProperty>& GetEnumValues(std::string_view enumName)
{
    const auto found = GetEnumerations().find(enumName);
    if (found == GetEnumerations().end())
        throw std::invalid_argument("Enum name not found.");
    return found->second;
}

void DefineEnumValues(CExpressionScope& scope)
{
    // All names end up in one scope, and align_fill, align_center and align_proportional are set
    // once for each axis. Both entries hold the same number, so the order doesn't matter; a new
    // value mustn't reuse a name with another number.
    for (const auto& [enumName, values] : GetEnumerations()) {
        for (const auto& value : values)
            scope.SetVariable(value.name, value.value);
    }
}

const std::vector<CUlmVariableProperty>& GetViewPropertyDescriptions(bool isContainer)
{
    // The second string names the enumeration and has to be a key of GetEnumerations, or
    // GetEnumValues throws for it. Entries without one are plain numbers, as their kind stays
    // Integer.
    static const std::vector<CUlmVariableProperty> ofLeaves = {
        {"horizontal", "horizontal"},
        {"vertical", "vertical"},
        {"outset"},
        {"top_outset"},
        {"left_outset"},
        {"bottom_outset"},
        {"right_outset"},
        {"height"},
        {"width"},
        {"inset"},
        {"top_inset"},
    };
    static const std::vector<CUlmVariableProperty> ofContainers = {
        {"placement", "placement"},
        {"horizontal", "horizontal"},
        {"vertical", "vertical"},
        {"child_horizontal", "horizontal"},
        {"child_vertical", "vertical"},
        {"margin"},
        {"margin_height"},
        {"margin_width"},
        {"margin_top"},
        {"margin_left"},
        {"margin_bottom"},
        {"margin_right"},
        {"outset"},
        {"top_outset"},
        {"left_outset"},
        {"bottom_outset"},
        {"right_outset"},
        {"height"},
        {"width"},
        {"spacing"},
        {"inset"},
        {"top_inset"},
    };
    return isContainer ? ofContainers : ofLeaves;
}

const std::vector<CUlmFunctionProperty>& GetBuiltinFunctionDescriptions()
{
    // Parts of the parameter lists below: a required one stands for one argument, a repeated one
    // for any number, even none. So min, with two required and one repeated, takes two numbers or
    // more.
    const CUlmVariableProperty number{.isRequired = true};
    const CUlmVariableProperty moreNumbers{.isRepeated = true};
    const CUlmVariableProperty target{.kind = UlmKind::Reference, .isRequired = true};
    const CUlmVariableProperty moreTargets{.kind = UlmKind::Reference, .isRepeated = true};
    // The functions that give a number are carried out by CExpressionParser::ParseCall, which has
    // a table of its own; a change to one table concerns the other.
    static const std::vector<CUlmFunctionProperty> functions = {
        {"align_centers", UlmKind::None, {number, number, moreNumbers, target, moreTargets}},
        {"dim", UlmKind::Integer, {number, number}},
        {"in", UlmKind::Integer, {number, number, moreNumbers}},
        {"max", UlmKind::Integer, {number, number, moreNumbers}},
        {"min", UlmKind::Integer, {number, number, moreNumbers}},
        {"step", UlmKind::None, {number, number, target, moreTargets}},
    };
    return functions;
}

}  // namespace Velmar
