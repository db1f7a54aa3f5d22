#include "layout/ulm/layout_parser.h"

#include <algorithm>
#include <stdexcept>

namespace Velmar {

namespace {

using Attempt = CExpressionParser::Attempt;

int32_t AddWrapping(int32_t a, int32_t b)
{
    return static_cast<int32_t>(static_cast<uint32_t>(a) + static_cast<uint32_t>(b));
}

std::string_view WithoutByteOrderMark(std::string_view text)
{
    constexpr std::string_view kMark = "\xEF\xBB\xBF";
    return text.starts_with(kMark) ? text.substr(kMark.size()) : text;
}

}  // namespace

CLayoutParser::CLayoutParser(std::string_view text, CGenerator& generator)
    : m_parser(WithoutByteOrderMark(text))
    , m_generator(generator)
{
}

std::unique_ptr<CViewProxy> CLayoutParser::ParseLayout(CExpressionScope& scope)
{
    Views views;
    ParseViewList(scope, nullptr, views);
    if (!m_parser.IsAtEnd())
        FailOfSyntax();
    if (views.size() != 1)
        throw std::logic_error("Warning! (viewProxyList.list->size() == 1)");
    return std::move(views.front());
}

void CLayoutParser::ParseViewList(CExpressionScope& scope, const CViewProxy* parent, Views& views)
{
    const CExpressionParser::Level level(m_parser);
    for (;;) {
        if (ParseStepStatement(scope) || ParseAlignStatement(scope) || ParseAssignment(scope))
            continue;
        auto view = ParseView(scope, parent);
        if (!view)
            return;
        views.push_back(std::move(view));
    }
}

bool CLayoutParser::ParseStepStatement(CExpressionScope& scope)
{
    Attempt attempt(m_parser);
    if (!m_parser.AcceptCall("step"))
        return false;
    const auto sums = ParseSums(scope);
    const auto targets = ParseTargets();
    if (sums.size() != 2 || !targets)
        return false;

    int32_t value = sums[0];
    for (const auto name : *targets) {
        scope.SetIntegerValue(name, value);
        value = AddWrapping(value, sums[1]);
    }
    return attempt.Keep();
}

bool CLayoutParser::ParseAlignStatement(CExpressionScope& scope)
{
    Attempt attempt(m_parser);
    if (!m_parser.AcceptCall("align_centers"))
        return false;
    const auto sums = ParseSums(scope);
    const auto targets = ParseTargets();
    if (!targets || sums.size() != targets->size() + 1)
        return false;

    const int32_t base = sums[0];
    const auto sizes = std::span(sums).subspan(1);
    const int64_t largest = std::max(0, std::ranges::max(sizes));
    for (size_t i = 0; i < sizes.size(); ++i)
        scope.SetIntegerValue((*targets)[i],
                              AddWrapping(base, static_cast<int32_t>((largest - sizes[i]) / 2)));
    return attempt.Keep();
}

std::vector<int32_t> CLayoutParser::ParseSums(const CExpressionScope& scope)
{
    std::vector<int32_t> sums;
    for (;;) {
        Attempt attempt(m_parser);
        if (!sums.empty() && !m_parser.Accept(","))
            return sums;
        const auto sum = m_parser.ParseSum(scope);
        if (!sum)
            return sums;
        sums.push_back(*sum);
        attempt.Keep();
    }
}

std::optional<std::vector<std::string_view>> CLayoutParser::ParseTargets()
{
    std::vector<std::string_view> names;
    while (m_parser.Accept(",")) {
        const auto name = m_parser.Accept("&") ? m_parser.ReadIdentifier() : std::nullopt;
        if (!name)
            return std::nullopt;
        names.push_back(*name);
    }
    if (names.empty() || !m_parser.Accept(")") || !m_parser.Accept(";"))
        return std::nullopt;
    return names;
}

bool CLayoutParser::ParseAssignment(CExpressionScope& scope)
{
    Attempt attempt(m_parser);
    const auto name = m_parser.ReadIdentifier();
    if (!name || !m_parser.Accept("="))
        return false;
    auto value = ParseValue(scope, ";");
    if (!value || !m_parser.Accept(";"))
        return false;
    scope.SetVariable(*name, std::move(*value));
    return attempt.Keep();
}

std::unique_ptr<CViewProxy> CLayoutParser::ParseView(CExpressionScope& scope, const CViewProxy* parent)
{
    Attempt attempt(m_parser);
    const auto className = m_parser.ReadIdentifier();
    if (!className || !m_parser.Accept("("))
        return nullptr;
    std::unique_ptr<CViewProxy> view;
    {
        CExpressionScope header(&scope);
        if (!ParseArguments(header))
            return nullptr;
        view = std::make_unique<CViewProxy>(m_generator, *className, header, parent);
    }
    if (!m_parser.Accept(";")) {
        if (!m_parser.Accept("{"))
            return nullptr;
        CExpressionScope body(&scope);
        ParseViewList(body, view.get(), view->children);
        if (!m_parser.Accept("}"))
            return nullptr;
    }
    attempt.Keep();
    return view;
}

bool CLayoutParser::ParseArguments(CExpressionScope& header)
{
    if (m_parser.Accept(")"))
        return true;
    do {
        const auto name = m_parser.ReadIdentifier();
        if (!name || !m_parser.Accept(":"))
            return false;
        auto value = ParseValue(header, ",)");
        if (!value)
            return false;
        header.SetVariable(*name, std::move(*value));
    } while (m_parser.Accept(","));
    return m_parser.Accept(")");
}

std::optional<UlmValue> CLayoutParser::ParseValue(const CExpressionScope& scope, std::string_view terminators)
{
    {
        Attempt attempt(m_parser);
        const auto name = m_parser.ReadIdentifier();
        const char next = m_parser.PeekCharacter();
        if (name && next && terminators.find(next) != std::string_view::npos) {
            const auto* variable = scope.FindVariable(*name);
            if (!variable)
                throw std::logic_error("Warning! (variable != NULL)");
            attempt.Keep();
            return *variable;
        }
    }
    if (const auto text = m_parser.ReadQuotedText())
        return UlmValue::FromText(*text);
    if (const auto integer = m_parser.ParseSum(scope))
        return UlmValue{*integer, {}};
    return std::nullopt;
}

}  // namespace Velmar
