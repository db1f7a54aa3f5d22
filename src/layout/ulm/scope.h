#pragma once
// The named values of a layout text. Scopes nest as the bodies of the text do: a name means the innermost
// variable that bears it, and assigning it again further in hides the outer one.

#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <string>
#include <string_view>

namespace Velmar {

// The result of an expression with a name that nobody has defined. Properties with it count as not given.
constexpr int32_t kUndefined = std::numeric_limits<int32_t>::min();

// A number, a text, or a text of four characters, which is a number, too.
struct UlmValue {
    int32_t integer = kUndefined;
    std::string text;

    static UlmValue FromText(std::string_view text);
};

class CExpressionScope {
public:
    explicit CExpressionScope(const CExpressionScope* parent = nullptr)
        : m_parent(parent)
    {
    }
    CExpressionScope(const CExpressionScope&) = delete;
    CExpressionScope& operator=(const CExpressionScope&) = delete;

    const CExpressionScope* GetParent() const { return m_parent; }

    // In this scope only.
    void SetVariable(std::string_view name, UlmValue value);
    void SetIntegerValue(std::string_view name, int32_t integer) { SetVariable(name, {integer, {}}); }

    // Here or further out; null when there is none. Valid until the variable is assigned again.
    const UlmValue* FindVariable(std::string_view name) const;
    bool IsDefined(std::string_view name) const { return FindVariable(name); }
    int32_t GetIntegerValue(std::string_view name, int32_t fallback = kUndefined) const;

    // Takes over the variables of the scope itself.
    void CopyVariablesFrom(const CExpressionScope& scope);

private:
    const CExpressionScope* m_parent;
    std::map<std::string, UlmValue, std::less<>> m_variables;
};

}  // namespace Velmar
