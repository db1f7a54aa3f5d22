#include "layout/ulm/expression_parser.h"

#include <algorithm>
#include <stdexcept>

namespace Velmar {

namespace {

constexpr int kMaximumDepth = 100;
constexpr size_t kAnyCount = std::numeric_limits<size_t>::max();

// Letters and white space are those of ASCII, whatever the locale.
constexpr bool IsSpace(char c)
{
    return c == ' ' || (c >= '\t' && c <= '\r');
}
constexpr bool IsDigit(char c)
{
    return c >= '0' && c <= '9';
}
constexpr bool IsNameStart(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

// ---- numbers wrap around; with an undefined operand the result is undefined ----

constexpr int32_t Wrap(uint32_t value)
{
    return static_cast<int32_t>(value);
}
constexpr bool AreDefined(int32_t a, int32_t b)
{
    return a != kUndefined && b != kUndefined;
}
int32_t Subtract(int32_t a, int32_t b)
{
    return Wrap(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
}
int32_t Add(int32_t a, int32_t b)
{
    return Wrap(static_cast<uint32_t>(a) + static_cast<uint32_t>(b));
}

using Apply = int32_t (*)(int32_t, int32_t);

// An operator of numbers, and one that compares: without both operands nothing is true.
template <Apply apply>
int32_t Calculate(int32_t a, int32_t b)
{
    return AreDefined(a, b) ? apply(a, b) : kUndefined;
}
template <bool (*holds)(int32_t, int32_t)>
int32_t Test(int32_t a, int32_t b)
{
    return AreDefined(a, b) && holds(a, b);
}

int32_t Multiply(int32_t a, int32_t b)
{
    return Wrap(static_cast<uint32_t>(a) * static_cast<uint32_t>(b));
}
int32_t Divide(int32_t a, int32_t b)
{
    return b ? a / b : kUndefined;
}
int32_t Remainder(int32_t a, int32_t b)
{
    return b ? a % b : kUndefined;
}
bool IsLess(int32_t a, int32_t b)
{
    return a < b;
}
bool IsGreater(int32_t a, int32_t b)
{
    return a > b;
}
bool IsNotLess(int32_t a, int32_t b)
{
    return a >= b;
}
bool IsNotGreater(int32_t a, int32_t b)
{
    return a <= b;
}
bool IsEqual(int32_t a, int32_t b)
{
    return a == b;
}
bool IsUnequal(int32_t a, int32_t b)
{
    return a != b;
}
bool AreBoth(int32_t a, int32_t b)
{
    return a && b;
}
bool IsEither(int32_t a, int32_t b)
{
    return a || b;
}

int32_t IsAmongOthers(std::span<const int32_t> values)
{
    const auto isMember = [](int32_t value) { return value >= 0 && value < 32; };
    return isMember(values[0]) && std::ranges::count(values.subspan(1), values[0]) > 0;
}

}  // namespace

void FailOfSyntax()
{
    throw std::logic_error("Warning! (*definition == 0)");
}

CExpressionParser::Level::Level(CExpressionParser& parser)
    : m_parser(parser)
{
    if (parser.m_depth == kMaximumDepth)
        FailOfSyntax();
    ++parser.m_depth;
}

char CExpressionParser::PeekCharacter()
{
    while (m_position < m_text.size() && IsSpace(m_text[m_position]))
        ++m_position;
    return m_position < m_text.size() ? m_text[m_position] : '\0';
}

bool CExpressionParser::IsAtEnd()
{
    return PeekCharacter() == '\0';
}

bool CExpressionParser::Accept(std::string_view mark)
{
    PeekCharacter();
    if (!m_text.substr(m_position).starts_with(mark))
        return false;
    m_position += mark.size();
    return true;
}

std::optional<std::string_view> CExpressionParser::ReadIdentifier()
{
    if (!IsNameStart(PeekCharacter()))
        return std::nullopt;
    const size_t start = m_position;
    while (m_position < m_text.size() && (IsNameStart(m_text[m_position]) || IsDigit(m_text[m_position])))
        ++m_position;
    return m_text.substr(start, m_position - start);
}

std::optional<std::string_view> CExpressionParser::ReadQuotedText()
{
    if (PeekCharacter() != '\'')
        return std::nullopt;
    const size_t start = m_position + 1;
    const size_t end = m_text.find('\'', start);
    if (end == std::string_view::npos)
        return std::nullopt;
    m_position = end + 1;
    return m_text.substr(start, end - start);
}

bool CExpressionParser::AcceptCall(std::string_view name)
{
    Attempt attempt(*this);
    return ReadIdentifier() == name && Accept("(") && attempt.Keep();
}

bool CExpressionParser::ParseOperation(const CExpressionScope& scope, Operand parseOperand,
                                       std::span<const Operator> operators, int32_t& value)
{
    for (const auto& [mark, apply] : operators) {
        Attempt attempt(*this);
        if (!Accept(mark))
            continue;
        if (const auto operand = (this->*parseOperand)(scope)) {
            value = apply(value, *operand);
            return attempt.Keep();
        }
    }
    return false;
}

std::optional<int32_t> CExpressionParser::ParseChain(const CExpressionScope& scope, Operand parseOperand,
                                                     std::span<const Operator> operators, size_t maximumCount)
{
    auto value = (this->*parseOperand)(scope);
    for (size_t count = 0; value && count < maximumCount; ++count) {
        if (!ParseOperation(scope, parseOperand, operators, *value))
            break;
    }
    return value;
}

std::optional<int32_t> CExpressionParser::ParseCondition(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"||", Test<IsEither>}};
    return ParseChain(scope, &CExpressionParser::ParseConjunction, operators, kAnyCount);
}

std::optional<int32_t> CExpressionParser::ParseConjunction(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"&&", Test<AreBoth>}};
    return ParseChain(scope, &CExpressionParser::ParseComparison, operators, kAnyCount);
}

std::optional<int32_t> CExpressionParser::ParseComparison(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {
        {"<=", Test<IsNotGreater>}, {"<", Test<IsLess>}, {">=", Test<IsNotLess>}, {">", Test<IsGreater>}};
    return ParseChain(scope, &CExpressionParser::ParseEquality, operators, 1);
}

std::optional<int32_t> CExpressionParser::ParseEquality(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"==", Test<IsEqual>}, {"!=", Test<IsUnequal>}};
    return ParseChain(scope, &CExpressionParser::ParseSum, operators, 1);
}

std::optional<int32_t> CExpressionParser::ParseSum(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"+", Calculate<Add>}, {"-", Calculate<Subtract>}};
    return ParseChain(scope, &CExpressionParser::ParseProduct, operators, kAnyCount);
}

std::optional<int32_t> CExpressionParser::ParseProduct(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {
        {"*", Calculate<Multiply>}, {"/", Calculate<Divide>}, {"%", Calculate<Remainder>}};
    return ParseChain(scope, &CExpressionParser::ParseSigned, operators, kAnyCount);
}

std::optional<int32_t> CExpressionParser::ParseSigned(const CExpressionScope& scope)
{
    const Level level(*this);
    const char sign = PeekCharacter();
    if (sign != '+' && sign != '-' && !(sign == '!' && m_hasLogic))
        return ParsePrimary(scope);
    Attempt attempt(*this);
    ++m_position;
    const auto value = ParseSigned(scope);
    if (!value)
        return std::nullopt;
    attempt.Keep();
    return sign == '!' ? !*value : sign == '-' ? Subtract(0, *value) : *value;
}

std::optional<int32_t> CExpressionParser::ParsePrimary(const CExpressionScope& scope)
{
    if (const auto literal = ParseLiteral())
        return literal;
    if (const auto result = ParseCall(scope))
        return result;
    if (const auto result = ParseClientCall(scope))
        return result;
    if (const auto name = ReadIdentifier())
        return scope.GetIntegerValue(*name);

    Attempt attempt(*this);
    if (!Accept("("))
        return std::nullopt;
    const auto value = m_hasLogic ? ParseCondition(scope) : ParseSum(scope);
    if (!value || !Accept(")"))
        return std::nullopt;
    attempt.Keep();
    return value;
}

std::optional<int32_t> CExpressionParser::ParseLiteral()
{
    if (!IsDigit(PeekCharacter()))
        return std::nullopt;
    uint32_t value = 0;
    for (; m_position < m_text.size() && IsDigit(m_text[m_position]); ++m_position)
        value = value * 10 + static_cast<uint32_t>(m_text[m_position] - '0');
    return Wrap(value);
}

std::optional<int32_t> CExpressionParser::ParseCall(const CExpressionScope& scope)
{
    using Values = std::span<const int32_t>;
    static constexpr struct {
        std::string_view name;
        size_t minimumCount, maximumCount;
        int32_t (*call)(Values);
    } functions[] = {
        {"min", 2, kAnyCount, [](Values values) { return std::ranges::min(values); }},
        {"max", 2, kAnyCount, [](Values values) { return std::ranges::max(values); }},
        {"dim", 2, 2,
         [](Values values) { return values[0] > values[1] ? Subtract(values[0], values[1]) : 0; }},
        {"in", 1, kAnyCount, IsAmongOthers},
    };

    for (const auto& function : functions) {
        Attempt attempt(*this);
        if (!AcceptCall(function.name))
            continue;
        std::vector<int32_t> values;
        do {
            const auto value = ParseSum(scope);
            if (!value)
                return std::nullopt;
            values.push_back(*value);
        } while (Accept(","));
        if (values.size() < function.minimumCount || values.size() > function.maximumCount || !Accept(")"))
            return std::nullopt;
        attempt.Keep();
        return function.call(values);
    }
    return std::nullopt;
}

std::optional<int32_t> CExpressionParser::ParseClientCall(const CExpressionScope& scope)
{
    auto* const functions = scope.GetClientFunctions();
    if (!functions)
        return std::nullopt;

    // Arguments have logic wherever the call stands.
    CExpressionParser call = *this;
    call.m_hasLogic = true;
    const auto name = call.ReadIdentifier();
    CExpressionScope arguments(&scope);
    if (!name || !call.Accept("(") || !call.ParseArguments(arguments))
        return std::nullopt;
    m_position = call.m_position;
    return functions->Call(std::string(*name), arguments);
}

bool CExpressionParser::ParseArguments(CExpressionScope& arguments)
{
    if (Accept(")"))
        return true;
    do {
        const auto name = ReadIdentifier();
        if (!name || !Accept(":"))
            return false;
        auto value = ParseValue(arguments, ",)");
        if (!value)
            return false;
        arguments.SetVariable(*name, std::move(*value));
    } while (Accept(","));
    return Accept(")");
}

std::optional<UlmValue> CExpressionParser::ParseValue(const CExpressionScope& scope,
                                                      std::string_view terminators)
{
    {
        Attempt attempt(*this);
        const auto name = ReadIdentifier();
        const char next = PeekCharacter();
        if (name && next && terminators.find(next) != std::string_view::npos) {
            const auto* variable = scope.FindVariable(*name);
            if (!variable)
                throw std::logic_error("Warning! (variable != NULL)");
            attempt.Keep();
            return *variable;
        }
    }
    if (const auto text = ReadQuotedText())
        return UlmValue::FromText(*text);
    if (const auto integer = ParseSum(scope))
        return UlmValue{*integer, {}};
    return std::nullopt;
}

}  // namespace Velmar
