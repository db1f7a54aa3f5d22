#pragma once
// What the layout language knows by itself, described for tools that show or edit layouts: the values of its
// enumerations, the layout properties of views, and the built-in functions. The descriptions live as long as
// the module.

#include "layout/ulm/scope.h"

#include <vector>

namespace Velmar {

enum class UlmKind : uint32_t {
    None = 0,
    Integer = 1,
    Reference = 2,  // the name of a variable that is set, as in &name
    Text = 3,
};

// A variable, a property of a view, a parameter, or a value of an enumeration.
struct CUlmVariableProperty {
    std::string name{};
    std::string enumName{};  // the enumeration that its values are from, if any
    UlmKind kind = UlmKind::Integer;
    UlmValue value{};
    bool isRequired = false;  // a parameter that is given once
    bool isRepeated = false;  // one that may follow any number of times
};

struct CUlmFunctionProperty {
    std::string name;
    UlmKind kind;  // of the result
    std::vector<CUlmVariableProperty> parameters;

    bool IsStatement() const { return kind == UlmKind::None; }
};

// Of "bool", "frame", "horizontal", "vertical" or "placement"; throws std::invalid_argument for other names.
const std::vector<CUlmVariableProperty>& GetEnumValues(std::string_view enumName);

// Makes the values of all enumerations known to a layout.
void DefineEnumValues(CExpressionScope& scope);

const std::vector<CUlmVariableProperty>& GetViewPropertyDescriptions(bool isContainer);
const std::vector<CUlmFunctionProperty>& GetBuiltinFunctionDescriptions();

}  // namespace Velmar
