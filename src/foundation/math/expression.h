#pragma once
// The arithmetic that number fields understand: "2*pi", "360/7", "sin 30".

#include <cstdint>
#include <string>
#include <string_view>

namespace Velmar {

enum ExpressionStatus : uint32_t {
    kExpression_Success,
    kExpression_SyntaxError,
    kExpression_EvaluationError,
};

enum ExpressionSyntaxCode : uint32_t {
    kSyntax_NoFault,
    kSyntax_NoValue,
    kSyntax_UnbalancedParentheses,
    kSyntax_Unknown,  // something that is no number, operator or name, or two values side by side
};

enum ExpressionEvaluationCode : uint32_t {
    kEvaluation_NoFault,
    kEvaluation_DivisionByZero,
    kEvaluation_NoReference,
    kEvaluation_MissingOperand,
    kEvaluation_FractionalPowerOfNegative,
    kEvaluation_NotAnOperator,
    kEvaluation_NoNumber,  // such as the cosine of infinity
};

struct ExpressionResult {
    ExpressionStatus status = kExpression_Success;
    double value = 0;
    std::string text;  // what position and length refer to: the expression in small letters and single spaces
    ExpressionSyntaxCode syntaxCode = kSyntax_NoFault;
    ExpressionEvaluationCode evaluationCode = kEvaluation_NoFault;
    int64_t position = -1;  // of the fault, in bytes
    uint64_t length = 0;
};

// Numbers have a "." for their decimals. "%" and "x" after a value take it as a percentage or a multiple of
// the reference; NaN is none. A sign binds tighter than "^", a function looser, so -2^2 is 4 and sin 2^3 is
// the sine of 8.
ExpressionResult EvaluateExpression(std::string_view utf8, bool degrees, double reference);

}  // namespace Velmar
