#pragma once
// What a layout text may say between its views. An assignment, name = value;, sets one variable of the scope;
// two statements set several at once:
//
//     step(10, 5, &first, &second, &third);                 gives 10, 15 and 20
//     align_centers(2, height1, height2, &top1, &top2);     tops that put both on one centre line

#include "layout/ulm/expression_parser.h"

namespace Velmar {

// Executes the statement that comes next; false when there is none.
bool ParseStatement(CExpressionParser& parser, CExpressionScope& scope);

}  // namespace Velmar
