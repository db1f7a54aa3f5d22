#include "layout/ulm/statements.h"

#include <algorithm>
#include <vector>

namespace Velmar {

namespace {

using Attempt = CExpressionParser::Attempt;

int32_t AddWrapping(int32_t a, int32_t b)
{
    return static_cast<int32_t>(static_cast<uint32_t>(a) + static_cast<uint32_t>(b));
}

std::vector<int32_t> ParseSums(CExpressionParser& parser, const CExpressionScope& scope)
{
    std::vector<int32_t> sums;
    for (;;) {
        Attempt attempt(parser);
        if (!sums.empty() && !parser.Accept(","))
            return sums;
        const auto sum = parser.ParseSum(scope);
        if (!sum)
            return sums;
        sums.push_back(*sum);
        attempt.Keep();
    }
}

// What follows the sums of a statement: , &name ... );
std::optional<std::vector<std::string_view>> ParseTargets(CExpressionParser& parser)
{
    std::vector<std::string_view> names;
    while (parser.Accept(",")) {
        const auto name = parser.Accept("&") ? parser.ReadIdentifier() : std::nullopt;
        if (!name)
            return std::nullopt;
        names.push_back(*name);
    }
    if (names.empty() || !parser.Accept(")") || !parser.Accept(";"))
        return std::nullopt;
    return names;
}

bool ParseStepStatement(CExpressionParser& parser, CExpressionScope& scope)
{
    Attempt attempt(parser);
    if (!parser.AcceptCall("step"))
        return false;
    const auto sums = ParseSums(parser, scope);
    const auto targets = ParseTargets(parser);
    if (sums.size() != 2 || !targets)
        return false;

    int32_t value = sums[0];
    for (const auto name : *targets) {
        scope.SetIntegerValue(name, value);
        value = AddWrapping(value, sums[1]);
    }
    return attempt.Keep(UlmToken::StepStatement, UlmToken::SpecialStatement, UlmToken::Statement);
}

bool ParseAlignStatement(CExpressionParser& parser, CExpressionScope& scope)
{
    Attempt attempt(parser);
    if (!parser.AcceptCall("align_centers"))
        return false;
    const auto sums = ParseSums(parser, scope);
    const auto targets = ParseTargets(parser);
    if (!targets || sums.size() != targets->size() + 1)
        return false;

    const int32_t base = sums[0];
    const auto sizes = std::span(sums).subspan(1);
    const int64_t largest = std::max(0, std::ranges::max(sizes));
    for (size_t i = 0; i < sizes.size(); ++i)
        scope.SetIntegerValue((*targets)[i],
                              AddWrapping(base, static_cast<int32_t>((largest - sizes[i]) / 2)));
    return attempt.Keep(UlmToken::AlignStatement, UlmToken::SpecialStatement, UlmToken::Statement);
}

bool ParseAssignment(CExpressionParser& parser, CExpressionScope& scope)
{
    Attempt attempt(parser);
    const auto name = parser.ReadIdentifier();
    if (!name || !parser.Accept("="))
        return false;
    auto value = parser.ParseValue(scope, ";");
    if (!value || !parser.Accept(";"))
        return false;
    scope.SetVariable(*name, std::move(*value));
    return attempt.Keep(UlmToken::Assignment, UlmToken::Statement);
}

}  // namespace

bool ParseStatement(CExpressionParser& parser, CExpressionScope& scope)
{
    return ParseStepStatement(parser, scope) || ParseAlignStatement(parser, scope) ||
           ParseAssignment(parser, scope);
}

}  // namespace Velmar
