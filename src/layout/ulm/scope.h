#pragma once
// The named values of a layout text. Scopes nest as the bodies of the text do: a name means the innermost
// variable that bears it, and assigning it again further in hides the outer one.

#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Velmar {

// The result of an expression with a name that nobody has defined. Properties with it count as not given.
constexpr int32_t kUndefined = std::numeric_limits<int32_t>::min();

// A number, a text, or a text of four characters, which is a number, too.
struct UlmValue {
    int32_t integer = kUndefined;
    std::string text;

    static UlmValue FromText(std::string_view text);
};

class CExpressionListener;
class CExpressionScope;
struct CUlmVariableProperty;

// Functions that an embedding program adds to the language: name(argument: value, ...).
class CClientFunctions {
public:
    virtual ~CClientFunctions() = default;

    // The arguments' parent is the scope that the call stands in.
    virtual int32_t Call(const std::string& name, const CExpressionScope& arguments) = 0;
};

class CExpressionScope {
public:
    // Without client functions or a listener of its own a scope has its parent's.
    explicit CExpressionScope(const CExpressionScope* parent = nullptr,
                              CClientFunctions* clientFunctions = nullptr,
                              CExpressionListener* listener = nullptr)
        : m_parent(parent)
        , m_clientFunctions(clientFunctions || !parent ? clientFunctions : parent->m_clientFunctions)
        , m_listener(listener || !parent ? listener : parent->m_listener)
    {
    }
    CExpressionScope(const CExpressionScope&) = delete;
    CExpressionScope& operator=(const CExpressionScope&) = delete;

    const CExpressionScope* GetParent() const { return m_parent; }
    CClientFunctions* GetClientFunctions() const { return m_clientFunctions; }
    CExpressionListener* GetListener() const { return m_listener; }

    // In this scope only.
    void SetVariable(std::string_view name, UlmValue value);
    void SetIntegerValue(std::string_view name, int32_t integer) { SetVariable(name, {integer, {}}); }

    // Here or further out; null when there is none. Valid until the variable is assigned again.
    const UlmValue* FindVariable(std::string_view name) const;
    bool IsDefined(std::string_view name) const { return FindVariable(name); }
    int32_t GetIntegerValue(std::string_view name, int32_t fallback = kUndefined) const;

    // Takes over the variables of the scope itself.
    void CopyVariablesFrom(const CExpressionScope& scope);

    // Describes the variables of the scope itself, by name. One that is both a number and a text, as one of
    // four characters is, has no kind and no value there.
    std::vector<CUlmVariableProperty> ExportVariables() const;

    // ---- texts other than layouts; what can't be read is a logic error ----

    // Whether the condition that the text begins with holds, and whether the text is one at all.
    bool EvaluateCondition(std::string_view text) const;
    bool CheckCondition(std::string_view text) const;
    // A sum: it has no comparisons, not even in parentheses.
    int32_t EvaluateInteger(std::string_view text) const;
    // What is in quotes, or the text of a variable. A name that nobody has defined stands for itself.
    std::string EvaluateString(std::string_view text) const;
    // Executes assignments, step and align_centers, whose values are such sums.
    void ParseStatementList(std::string_view text);

private:
    const CExpressionScope* m_parent;
    CClientFunctions* m_clientFunctions;
    CExpressionListener* m_listener;
    std::map<std::string, UlmValue, std::less<>> m_variables;
};

}  // namespace Velmar
