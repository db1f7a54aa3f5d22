#include "layout/ulm/scope.h"

#include "layout/ulm/descriptions.h"
#include "layout/ulm/statements.h"

#include <stdexcept>

namespace Velmar {

namespace {

void CheckText(bool isRead)
{
    if (!isRead)
        throw std::logic_error("Warning! (static_cast<long>(paramErr) == static_cast<long>(noErr))");
}

}  // namespace

UlmValue UlmValue::FromText(std::string_view text)
{
    UlmValue value{kUndefined, std::string(text)};
    if (text.size() == 4) {
        uint32_t code = 0;
        for (const char character : text)
            code = code << 8 | static_cast<uint8_t>(character);
        value.integer = static_cast<int32_t>(code);
    }
    return value;
}

void CExpressionScope::SetVariable(std::string_view name, UlmValue value)
{
    const auto found = m_variables.find(name);
    if (found != m_variables.end())
        found->second = std::move(value);
    else
        m_variables.emplace(name, std::move(value));
}

const UlmValue* CExpressionScope::FindVariable(std::string_view name) const
{
    for (const auto* scope = this; scope; scope = scope->m_parent) {
        const auto found = scope->m_variables.find(name);
        if (found != scope->m_variables.end())
            return &found->second;
    }
    return nullptr;
}

int32_t CExpressionScope::GetIntegerValue(std::string_view name, int32_t fallback) const
{
    const auto* variable = FindVariable(name);
    return variable ? variable->integer : fallback;
}

void CExpressionScope::CopyVariablesFrom(const CExpressionScope& scope)
{
    for (const auto& [name, value] : scope.m_variables)
        m_variables.insert_or_assign(name, value);
}

std::vector<CUlmVariableProperty> CExpressionScope::ExportVariables() const
{
    std::vector<CUlmVariableProperty> variables;
    for (const auto& [name, value] : m_variables) {
        auto& variable = variables.emplace_back(CUlmVariableProperty{.name = name, .kind = UlmKind::None});
        const bool isText = value.integer == kUndefined;
        if (!isText && !value.text.empty())
            continue;
        variable.kind = isText ? UlmKind::Text : UlmKind::Integer;
        variable.value = value;
    }
    return variables;
}

bool CExpressionScope::EvaluateCondition(std::string_view text) const
{
    const auto value = CExpressionParser(text, m_listener).ParseCondition(*this);
    return value && *value != kUndefined && *value != 0;
}

bool CExpressionScope::CheckCondition(std::string_view text) const
{
    CExpressionParser parser(text, m_listener);
    CExpressionParser::Attempt attempt(parser);
    return parser.ParseCondition(*this) && parser.IsAtEnd() && attempt.Keep(UlmToken::ConditionText);
}

int32_t CExpressionScope::EvaluateInteger(std::string_view text) const
{
    CExpressionParser parser(text, m_listener, false);
    const auto value = parser.ParseSum(*this);
    CheckText(value && *value != kUndefined && parser.IsAtEnd());
    return *value;
}

std::string CExpressionScope::EvaluateString(std::string_view text) const
{
    CExpressionParser parser(text, m_listener);
    CExpressionParser::Attempt attempt(parser);
    std::string result;
    if (const auto name = parser.ReadIdentifier()) {
        const auto* variable = FindVariable(*name);
        result = variable ? variable->text : *name;
        attempt.Keep(variable ? UlmToken::VariableAsText : UlmToken::WordAsText);
    } else if (const auto quoted = parser.ReadQuotedText()) {
        result = *quoted;
        attempt.Keep(UlmToken::QuoteAsText);
    }
    CheckText(parser.IsAtEnd());
    return result;
}

void CExpressionScope::ParseStatementList(std::string_view text)
{
    CExpressionParser parser(text, m_listener, false);
    CExpressionParser::Attempt attempt(parser);
    while (ParseStatement(parser, *this))
        continue;
    attempt.Keep(UlmToken::StatementList);
    CheckText(parser.IsAtEnd());
}

}  // namespace Velmar
