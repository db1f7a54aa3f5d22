#pragma once
// Reads the words and expressions of a layout text. Each operation moves on past what it has read; when it
// finds something else it stays where it was, so that the caller may try another reading.
//
// Operators, from those that bind last: ||, &&, one of < <= > >=, one of == !=, + and -, * / %, and the signs
// and ! before a value. Values of properties are sums: comparisons need parentheses there. The functions are
// min, max, dim (what is left of the difference above 0) and in (whether the first value is among the
// others), and those that an embedding program adds.

#include "layout/ulm/listener.h"
#include "layout/ulm/scope.h"

#include <algorithm>
#include <optional>
#include <span>

namespace Velmar {

class CExpressionParser {
public:
    // Without logic there is no !, and parentheses hold sums alone.
    CExpressionParser(std::string_view text, CExpressionListener* listener, bool hasLogic = true)
        : m_text(text.substr(0, text.find('\0')))
        , m_listener(listener)
        , m_hasLogic(hasLogic)
    {
    }

    // Throws a CLayoutMistake that names the place up to which the text could be read.
    [[noreturn]] void Fail(const char* check) const;
    // Text that is left over when everything readable is read: any error of grammar.
    [[noreturn]] void FailOfSyntax() const { Fail("Warning! (*definition == 0)"); }

    bool IsAtEnd();
    char PeekCharacter();  // the next one that isn't white space; 0 at the end
    bool Accept(std::string_view mark, UlmToken kind = UlmToken::Mark);
    std::optional<std::string_view> ReadIdentifier();
    std::optional<std::string_view> ReadQuotedText();  // in single quotes, without escapes

    // A name with its opening parenthesis, as calls begin.
    bool AcceptCall(std::string_view name);

    std::optional<int32_t> ParseSum(const CExpressionScope& scope);
    std::optional<int32_t> ParseCondition(const CExpressionScope& scope);

    // A text, a sum, or all that a variable holds: that is a name right before one of the terminators.
    std::optional<UlmValue> ParseValue(const CExpressionScope& scope, std::string_view terminators);

    // Sets what a call names behind its opening parenthesis, name: value, ... )
    bool ParseArguments(CExpressionScope& arguments);

    // Returns to where the parser stood unless the reading is kept. The listener learns what it was.
    class Attempt {
    public:
        explicit Attempt(CExpressionParser& parser)
            : m_parser(parser)
            , m_start(parser.m_position)
        {
        }
        ~Attempt()
        {
            if (m_isKept)
                return;
            m_parser.m_furthest = std::max(m_parser.m_furthest, m_parser.m_position);
            m_parser.m_position = m_start;
        }
        Attempt(const Attempt&) = delete;
        Attempt& operator=(const Attempt&) = delete;

        template <class... Kinds>
        void Report(Kinds... kinds) const
        {
            (m_parser.Report(kinds, m_start), ...);
        }
        template <class... Kinds>
        bool Keep(Kinds... kinds)
        {
            Report(kinds...);
            return m_isKept = true;
        }

    private:
        CExpressionParser& m_parser;
        size_t m_start;
        bool m_isKept = false;
    };

    // Counts how deep texts nest: none may use up the stack.
    class Level {
    public:
        explicit Level(CExpressionParser& parser);
        ~Level() { --m_parser.m_depth; }
        Level(const Level&) = delete;
        Level& operator=(const Level&) = delete;

    private:
        CExpressionParser& m_parser;
    };

private:
    using Operand = std::optional<int32_t> (CExpressionParser::*)(const CExpressionScope&);
    struct Operator {
        std::string_view mark;
        UlmToken kind;
        int32_t (*apply)(int32_t, int32_t);
    };

    std::optional<int32_t> ParseConjunction(const CExpressionScope& scope);
    std::optional<int32_t> ParseComparison(const CExpressionScope& scope);
    std::optional<int32_t> ParseEquality(const CExpressionScope& scope);
    std::optional<int32_t> ParseProduct(const CExpressionScope& scope);
    std::optional<int32_t> ParseSigned(const CExpressionScope& scope);
    std::optional<int32_t> ParsePrimary(const CExpressionScope& scope);
    std::optional<int32_t> ParseCall(const CExpressionScope& scope);
    std::optional<int32_t> ParseClientCall(const CExpressionScope& scope);
    std::optional<int32_t> ParseLiteral();

    // One operand, and as many more as there are operators between them, at most so many.
    std::optional<int32_t> ParseChain(const CExpressionScope& scope, Operand parseOperand, UlmToken kind,
                                      std::span<const Operator> operators, size_t maximumCount);
    bool ParseOperation(const CExpressionScope& scope, Operand parseOperand,
                        std::span<const Operator> operators, int32_t& value);

    // Tells the listener, if there is one, what has been read since the start.
    void Report(UlmToken kind, size_t start) const
    {
        if (m_listener)
            Notify(kind, start);
    }
    void Notify(UlmToken kind, size_t start) const;

    std::string_view m_text;
    CExpressionListener* m_listener;
    bool m_hasLogic;
    size_t m_position = 0;
    size_t m_furthest = 0;  // that a reading came which wasn't kept
    int m_depth = 0;
};

}  // namespace Velmar
