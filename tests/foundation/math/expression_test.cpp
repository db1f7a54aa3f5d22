/*
 * Checks the evaluator of typed formulas: the values it gives, the errors it reports with their
 * place in the text, and its endurance with very long input. Each call passes the text, a flag
 * that is true where the angles are in degrees, and a reference value for "%" and "x". The result
 * carries a status, and either a value or an error code with position and length.
 */
#include "foundation/math/expression.h"

#include <gtest/gtest.h>
#include <limits>

using namespace Velmar;

namespace {
// Stands for "no reference value"; "50%" and "3x" then fail with evaluation code 2.
constexpr double kNone = std::numeric_limits<double>::quiet_NaN();
}

TEST(Expressions, HaveTheirValue)
{
    // A sign binds tighter than a power, so -2^2 is 4, and powers group from the right, so 2^3^2
    // is 2^9 = 512. The percent sign comes after the power: 50%^2 is 2500% of 200, or 5000. A
    // function takes only the operand next to it, so "sin 30+1" is about 1.5.
    struct {
        const char* text;
        double value;
        double reference = kNone;
    } cases[] = {
        {"2e3", 2000},
        {"1.5e-2", 0.015},
        {".5", 0.5},
        {"5.", 5},
        {"2*-3", -6},
        {"-(2+3)", -5},
        {"2^-1", 0.5},
        {"-2^2", 4},
        {"2^3^2", 512},
        {"(-8)^2", 64},
        {"10-4-3", 3},
        {" PI ", 3.141592653589793},
        {"pi-1", 2.141592653589793},
        {"2*tau/e", 2 * 6.283185307179586 / 2.718281828459045},
        {"50%", 100, 200},
        {"3x", 600, 200},
        {"50%+1", 101, 200},
        {"50%^2", 5000, 200},
        {"Sin 30", 0.49999999649},
        {"cot 45", 1.0000000122},
        {"sin 30+1", 1.49999999649},
        {"10+-sin 30", 9.50000000351},
        {"3+2^sin 30", 4.41421355893},
        {"-sin 30", -0.49999999649},
    };
    for (const auto& c : cases) {
        const ExpressionResult result = EvaluateExpression(c.text, true, c.reference);
        EXPECT_EQ(result.status, kExpression_Success) << c.text;
        // The tolerance is narrow enough to tell the expected 0.49999999649 for "sin 30" from an
        // exact 0.5, which is 3.5e-9 away.
        EXPECT_NEAR(result.value, c.value, 1e-10) << c.text;
        EXPECT_EQ(result.position, -1);
    }
    EXPECT_EQ(EvaluateExpression("cos 0", false, kNone).value, 1);
}

TEST(Expressions, TellWhatIsWrongAndWhere)
{
    // A row has either a syntax code or an evaluation code, the other being 0. Positions count
    // from 0: in "(-8)^(1/3)" the fault lies at the "^", position 4. An infinite operand can pass
    // through a sum, so "1+1e999-1e999" fails only at the minus, position 7, where infinity is
    // taken from infinity.
    struct {
        const char* text;
        uint32_t syntaxCode;
        uint32_t evaluationCode;
        int position;
        unsigned length;
    } cases[] = {
        {"", 1, 0, 0, 0},           {"  ", 1, 0, 0, 0},          {"(1+2", 2, 0, 0, 0},
        {"1+2)", 2, 0, 3, 0},       {"1 2", 3, 0, 0, 0},         {"2 e", 3, 0, 0, 0},
        {"1,5", 3, 0, 1, 1},        {"5#", 3, 0, 1, 1},          {"2 + wide*3", 3, 0, 4, 3},  // up to the "e"
        {"1+", 0, 3, 1, 1},         {"1/0", 0, 1, 1, 1},         {"1/0+2", 0, 1, 3, 1},
        {"(-8)^(1/3)", 0, 4, 4, 1}, {"(-8)^(-0.5)", 0, 4, 4, 1}, {"50%", 0, 2, 2, 1},
        {"3x", 0, 2, 1, 1},         {"cos 1e999", 0, 6, 0, 3},   {"1+1e999-1e999", 0, 6, 7, 1},
    };
    for (const auto& c : cases) {
        const ExpressionResult result = EvaluateExpression(c.text, true, kNone);
        EXPECT_EQ(result.status, c.syntaxCode ? kExpression_SyntaxError : kExpression_EvaluationError)
            << c.text;
        EXPECT_EQ(result.syntaxCode, c.syntaxCode) << c.text;
        EXPECT_EQ(result.evaluationCode, c.evaluationCode) << c.text;
        EXPECT_EQ(result.position, c.position) << c.text;
        EXPECT_EQ(result.length, c.length) << c.text;
        EXPECT_EQ(result.value, 0);
    }
}

TEST(Expressions, MayBeVeryLong)
{
    // One term and 199999 additions make 200000. Input of this length would show a parser that
    // uses up the stack with each operator or parenthesis.
    std::string ones = "1";
    for (int i = 1; i < 200000; ++i)
        ones += "+1";
    EXPECT_EQ(EvaluateExpression(ones, true, kNone).value, 200000);
    EXPECT_EQ(EvaluateExpression(std::string(200000, '('), true, kNone).syntaxCode,
              kSyntax_UnbalancedParentheses);
    // The whole run of unknown characters is reported as one error.
    EXPECT_EQ(EvaluateExpression(std::string(200000, '#'), true, kNone).length, 200000u);
}
