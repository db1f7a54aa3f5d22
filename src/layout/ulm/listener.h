#pragma once
// Lets a tool follow how a text of the layout language is read, to colour or to check it.

#include <cstdint>
#include <string_view>

namespace Velmar {

enum class UlmToken : uint32_t {
    ConditionText,
    StatementList,
    Statement,
    SpecialStatement,  // one of the next two
    StepStatement,
    AlignStatement,
    WordAsText,
    VariableAsText,
    QuoteAsText,
    Sum,
    Condition,
    Quote,
    Assignment,
    ValueOfVariable,
    ValueOfQuote,
    ValueOfSum,
    Plus,
    Minus,
    Conjunction,
    Comparison,
    Greater,
    NotLess,
    Less,
    NotGreater,
    Equality,
    Equal,
    Unequal,
    Product,
    Times,
    Divide,
    Remainder,
    Signed,
    Primary,  // a literal or a built-in call
    Operand,  // a name in an expression
    Parentheses,
    PlusSign,
    MinusSign,
    NotSign,
    BuiltinCall,
    ClientCall,
    Argument,
    ArgumentList,
    DimCall,
    MinOrMaxCall,
    InCall,
    Identifier,
    Literal,
    Mark,  // punctuation, or a word of the language
    Layout,
    ViewList,
    ListedView,
    View,
    ViewHeader,
    ViewBody,
};
static_assert(static_cast<uint32_t>(UlmToken::ViewBody) == 53);

class CExpressionListener {
public:
    virtual ~CExpressionListener() = default;

    // For each token and for what they make up, parts first. The range lies in the text that is read. What
    // has several readings is tried in turn, so a token may come again.
    virtual void Notify(UlmToken kind, std::string_view range) = 0;

    // Without values, a name that stands for a whole value needs no variable.
    virtual bool WantsValues() { return true; }
};

}  // namespace Velmar
