/*
 * Parses and evaluates layout expressions in one pass, without building a tree. Each level of
 * precedence is a method that reads its operands with the next tighter one, from ParseCondition
 * down to ParsePrimary, which goes back up for parentheses. They share m_position, and what is
 * read under an Attempt counts only once Keep is called, so that after a failure another form can
 * be tried. An empty optional means that the text doesn't fit, whereas kUndefined is the value of
 * an expression that fits but has no result.
 */
#include "layout/ulm/expression_parser.h"

#include "layout/ulm/mistake.h"

#include <utility>
#include <vector>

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
    // The sums are done unsigned because signed overflow is undefined behaviour. 2147483647 + 1
    // comes back as -2147483648.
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
// This goes for != and || too: 1 || 1/0 is 0, since 1/0 is undefined.
template <bool (*holds)(int32_t, int32_t)>
int32_t Test(int32_t a, int32_t b)
{
    return AreDefined(a, b) && holds(a, b);
}

int32_t Multiply(int32_t a, int32_t b)
{
    return Wrap(static_cast<uint32_t>(a) * static_cast<uint32_t>(b));
}
// A zero divisor gives kUndefined, which Calculate then carries through what surrounds it: 5 + 1/0
// is undefined as well.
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

// in(3, 1, 3) is 1, as 3 is found among the rest; in(40, 40) is 0, as only 0 to 31 can be members.
// There must be at least one value, which the loop in ParseCall ensures.
int32_t IsAmongOthers(std::span<const int32_t> values)
{
    const auto isMember = [](int32_t value) { return value >= 0 && value < 32; };
    return isMember(values[0]) && std::ranges::count(values.subspan(1), values[0]) > 0;
}

}  // namespace

void CExpressionParser::Fail(const char* check) const
{
    constexpr std::string_view kSpaces = " \t\n\v\f\r";
    size_t start = m_text.find_first_not_of(kSpaces, std::max(m_furthest, m_position));
    // In "width + ", read past the plus sign, only a space is left. The last word then begins
    // after the space at 5, so start is 6 and "+" is named. With a single word no space is found,
    // and npos + 1 wraps to 0.
    if (start == m_text.npos)  // it ends too early: the last word
        start = m_text.find_last_of(kSpaces, m_text.find_last_not_of(kSpaces)) + 1;
    const size_t end = m_text.find_first_of(kSpaces, start);
    throw CLayoutMistake(check, m_text, m_text.substr(start, end - start));
}

CExpressionParser::Level::Level(CExpressionParser& parser)
    : m_parser(parser)
{
    // The count goes up only after this check, since no destructor runs for an object whose
    // constructor throws.
    if (parser.m_depth == kMaximumDepth)
        parser.FailOfSyntax();
    ++parser.m_depth;
}

// Moves m_position past white space, and leaves it there even if the caller then accepts nothing.
// '\0' stands for the end of the text.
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

void CExpressionParser::Notify(UlmToken kind, size_t start) const
{
    // The range may have spaces at both ends: ParseChain notes its start before they are skipped,
    // and PeekCharacter runs ahead of the end. A listener has to be set, as m_listener isn't
    // tested here.
    size_t end = m_position;
    while (start < end && IsSpace(m_text[start]))
        ++start;
    while (start < end && IsSpace(m_text[end - 1]))
        --end;
    m_listener->Notify(kind, m_text.substr(start, end - start));
}

bool CExpressionParser::Accept(std::string_view mark, UlmToken kind)
{
    PeekCharacter();
    if (!m_text.substr(m_position).starts_with(mark))
        return false;
    m_position += mark.size();
    Report(kind, m_position - mark.size());
    return true;
}

std::optional<std::string_view> CExpressionParser::ReadIdentifier()
{
    if (!IsNameStart(PeekCharacter()))
        return std::nullopt;
    const size_t start = m_position;
    while (m_position < m_text.size() && (IsNameStart(m_text[m_position]) || IsDigit(m_text[m_position])))
        ++m_position;
    Report(UlmToken::Identifier, start);
    return m_text.substr(start, m_position - start);
}

// The text ends at the next quotation mark; there is no escape for one. Without a closing mark
// nothing is taken. The report includes the marks, the result doesn't.
std::optional<std::string_view> CExpressionParser::ReadQuotedText()
{
    if (PeekCharacter() != '\'')
        return std::nullopt;
    const size_t start = m_position + 1;
    const size_t end = m_text.find('\'', start);
    if (end == std::string_view::npos)
        return std::nullopt;
    m_position = end + 1;
    Report(UlmToken::Quote, start - 1);
    return m_text.substr(start, end - start);
}

// The name counts only with a parenthesis behind it, so "minimum" isn't taken for min. Keep is
// called while the position is still in front of the parenthesis, so that the mark covers the name
// alone.
bool CExpressionParser::AcceptCall(std::string_view name)
{
    Attempt attempt(*this);
    PeekCharacter();
    if (!m_text.substr(m_position).starts_with(name))
        return false;
    m_position += name.size();
    return PeekCharacter() == '(' && attempt.Keep(UlmToken::Mark) && Accept("(");
}

// Changes value only when both an operator and its operand were read. If the operand is missing,
// that operator is given up and the next one tried.
bool CExpressionParser::ParseOperation(const CExpressionScope& scope, Operand parseOperand,
                                       std::span<const Operator> operators, int32_t& value)
{
    for (const auto& [mark, kind, apply] : operators) {
        Attempt attempt(*this);
        if (!Accept(mark, kind))
            continue;
        if (const auto operand = (this->*parseOperand)(scope)) {
            value = apply(value, *operand);
            return attempt.Keep();
        }
    }
    return false;
}

// Works from left to right: 10 - 4 - 3 goes from 10 to 6 to 3. With a maximumCount of 1, 1 < 2 < 3
// stops after the first comparison and leaves "< 3" unread. The kind is reported even if no
// operator follows, so 7 alone is a product and a sum as well.
std::optional<int32_t> CExpressionParser::ParseChain(const CExpressionScope& scope, Operand parseOperand,
                                                     UlmToken kind, std::span<const Operator> operators,
                                                     size_t maximumCount)
{
    const size_t start = m_position;
    auto value = (this->*parseOperand)(scope);
    for (size_t count = 0; value && count < maximumCount; ++count) {
        if (!ParseOperation(scope, parseOperand, operators, *value))
            break;
    }
    if (value)
        Report(kind, start);
    return value;
}

// Nothing is cut short, as parsing is evaluating: a client function on the right of || is called
// even if the left side is 1.
std::optional<int32_t> CExpressionParser::ParseCondition(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"||", UlmToken::Mark, Test<IsEither>}};
    return ParseChain(scope, &CExpressionParser::ParseConjunction, UlmToken::Condition, operators, kAnyCount);
}

std::optional<int32_t> CExpressionParser::ParseConjunction(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"&&", UlmToken::Mark, Test<AreBoth>}};
    return ParseChain(scope, &CExpressionParser::ParseComparison, UlmToken::Conjunction, operators,
                      kAnyCount);
}

// Binds looser than equality, unlike in C: 3 < 2 == 0 is 3 < (2 == 0), that is 3 < 0, and gives 0.
std::optional<int32_t> CExpressionParser::ParseComparison(const CExpressionScope& scope)
{
    // The longer marks come first because Accept compares only the beginning: "<" would also match
    // "<=" and then fail at its operand.
    static constexpr Operator operators[] = {{"<=", UlmToken::NotGreater, Test<IsNotGreater>},
                                             {"<", UlmToken::Less, Test<IsLess>},
                                             {">=", UlmToken::NotLess, Test<IsNotLess>},
                                             {">", UlmToken::Greater, Test<IsGreater>}};
    return ParseChain(scope, &CExpressionParser::ParseEquality, UlmToken::Comparison, operators, 1);
}

std::optional<int32_t> CExpressionParser::ParseEquality(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"==", UlmToken::Equal, Test<IsEqual>},
                                             {"!=", UlmToken::Unequal, Test<IsUnequal>}};
    return ParseChain(scope, &CExpressionParser::ParseSum, UlmToken::Equality, operators, 1);
}

std::optional<int32_t> CExpressionParser::ParseSum(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"+", UlmToken::Plus, Calculate<Add>},
                                             {"-", UlmToken::Minus, Calculate<Subtract>}};
    return ParseChain(scope, &CExpressionParser::ParseProduct, UlmToken::Sum, operators, kAnyCount);
}

std::optional<int32_t> CExpressionParser::ParseProduct(const CExpressionScope& scope)
{
    static constexpr Operator operators[] = {{"*", UlmToken::Times, Calculate<Multiply>},
                                             {"/", UlmToken::Divide, Calculate<Divide>},
                                             {"%", UlmToken::Remainder, Calculate<Remainder>}};
    return ParseChain(scope, &CExpressionParser::ParseSigned, UlmToken::Product, operators, kAnyCount);
}

// Signs nest by recursion and apply from the inside out: - -5 is 5, and in -2 * 3 the sign belongs
// to the 2. Signs, parentheses and arguments all lead back here, which makes this the place to
// limit the depth: ((1)) takes three levels.
std::optional<int32_t> CExpressionParser::ParseSigned(const CExpressionScope& scope)
{
    static constexpr struct {
        std::string_view mark;
        UlmToken markKind, kind;
        int32_t (*apply)(int32_t);
    } signs[] = {
        {"+", UlmToken::Plus, UlmToken::PlusSign, [](int32_t value) { return value; }},
        {"-", UlmToken::Minus, UlmToken::MinusSign, [](int32_t value) { return Subtract(0, value); }},
        {"!", UlmToken::Mark, UlmToken::NotSign, [](int32_t value) -> int32_t { return !value; }},
    };

    const Level level(*this);
    Attempt attempt(*this);
    // The "!" is last in the table, so that leaving out the third entry switches it off where
    // there is no logic.
    for (const auto& sign : std::span(signs).first(m_hasLogic ? 3 : 2)) {
        if (!Accept(sign.mark, sign.markKind))
            continue;
        const auto value = ParseSigned(scope);
        if (!value)
            return std::nullopt;
        attempt.Keep(sign.kind, UlmToken::Signed);
        return sign.apply(*value);
    }
    const auto value = ParsePrimary(scope);
    if (value)
        attempt.Keep(UlmToken::Signed);
    return value;
}

std::optional<int32_t> CExpressionParser::ParsePrimary(const CExpressionScope& scope)
{
    if (const auto literal = ParseLiteral())
        return literal;
    // Calls are tried before plain names, or min(1, 2) would be read as a variable min with "(1,
    // 2)" left over. Built-in functions come before client functions and win if both fit.
    if (const auto result = ParseCall(scope))
        return result;
    if (const auto result = ParseClientCall(scope))
        return result;

    Attempt attempt(*this);
    if (const auto name = ReadIdentifier()) {
        attempt.Keep(UlmToken::Operand);
        return scope.GetIntegerValue(*name);
    }
    if (!Accept("("))
        return std::nullopt;
    // Without logic, parentheses hold only a sum, and (a < b) isn't accepted.
    const auto value = m_hasLogic ? ParseCondition(scope) : ParseSum(scope);
    if (!value || !Accept(")"))
        return std::nullopt;
    attempt.Keep(UlmToken::Parentheses);
    return value;
}

std::optional<int32_t> CExpressionParser::ParseLiteral()
{
    if (!IsDigit(PeekCharacter()))
        return std::nullopt;
    Attempt attempt(*this);
    // Unsigned, so that long literals wrap around as well: 4294967295 becomes -1.
    uint32_t value = 0;
    for (; m_position < m_text.size() && IsDigit(m_text[m_position]); ++m_position)
        value = value * 10 + static_cast<uint32_t>(m_text[m_position] - '0');
    attempt.Keep(UlmToken::Literal, UlmToken::Primary);
    return Wrap(value);
}

std::optional<int32_t> CExpressionParser::ParseCall(const CExpressionScope& scope)
{
    using Values = std::span<const int32_t>;
    // dim is a difference that stops at zero: dim(7, 4) is 3, dim(4, 7) is 0. The counts are
    // checked before call runs, so dim can rely on both its values.
    static constexpr struct {
        std::string_view name;
        UlmToken kind;
        size_t minimumCount, maximumCount;
        int32_t (*call)(Values);
    } functions[] = {
        {"min", UlmToken::MinOrMaxCall, 2, kAnyCount, [](Values values) { return std::ranges::min(values); }},
        {"max", UlmToken::MinOrMaxCall, 2, kAnyCount, [](Values values) { return std::ranges::max(values); }},
        {"dim", UlmToken::DimCall, 2, 2,
         [](Values values) { return values[0] > values[1] ? Subtract(values[0], values[1]) : 0; }},
        {"in", UlmToken::InCall, 1, kAnyCount, IsAmongOthers},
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
        attempt.Keep(function.kind, UlmToken::BuiltinCall, UlmToken::Primary);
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
    Attempt attempt(*this);
    const bool hadLogic = std::exchange(m_hasLogic, true);
    const auto name = ReadIdentifier();
    // Arguments get a scope of their own, which keeps them out of the caller's. The outcome is
    // held in isCall so that m_hasLogic is restored before either return.
    CExpressionScope arguments(&scope);
    const bool isCall = name && Accept("(") && ParseArguments(arguments);
    m_hasLogic = hadLogic;
    if (!isCall)
        return std::nullopt;
    attempt.Keep(UlmToken::ClientCall);
    return functions->Call(std::string(*name), arguments);
}

// Expects "(" to be read already and reads ")" itself. The list may be empty, but a comma needs
// another named argument after it.
bool CExpressionParser::ParseArguments(CExpressionScope& arguments)
{
    if (Accept(")"))
        return true;
    Attempt list(*this);
    do {
        Attempt argument(*this);
        const auto name = ReadIdentifier();
        if (!name || !Accept(":"))
            return false;
        // Evaluated in the scope that is being filled, so an argument can use an earlier one: in
        // f(a: 2, b: a + 1), b is 3.
        auto value = ParseValue(arguments, ",)");
        if (!value)
            return false;
        arguments.SetVariable(*name, std::move(*value));
        argument.Keep(UlmToken::Argument);
    } while (Accept(","));
    list.Keep(UlmToken::ArgumentList);
    return Accept(")");
}

std::optional<UlmValue> CExpressionParser::ParseValue(const CExpressionScope& scope,
                                                      std::string_view terminators)
{
    {
        // A lone name passes on the variable's whole value, so text stays text, where ParseSum
        // would give an integer. In x + 1 the next character is no terminator; the attempt then
        // ends with this block, and the sum is read from x again.
        Attempt attempt(*this);
        const auto name = ReadIdentifier();
        const char next = PeekCharacter();
        if (name && next && terminators.find(next) != std::string_view::npos) {
            attempt.Keep(UlmToken::ValueOfVariable);
            // The variable isn't looked up for a listener that wants no values, so the syntax can
            // be read without any variables being set.
            if (m_listener && !m_listener->WantsValues())
                return UlmValue{};
            const auto* variable = scope.FindVariable(*name);
            if (!variable)
                throw CLayoutMistake("Warning! (variable != NULL)", m_text, *name);
            return *variable;
        }
    }
    Attempt attempt(*this);
    if (const auto text = ReadQuotedText()) {
        attempt.Keep(UlmToken::ValueOfQuote);
        return UlmValue::FromText(*text);
    }
    if (const auto integer = ParseSum(scope)) {
        attempt.Keep(UlmToken::ValueOfSum);
        return UlmValue{*integer, {}};
    }
    return std::nullopt;
}

}  // namespace Velmar
