#pragma once

namespace Velmar {

class CExpressionScope;

// The names that every layout text may use for numbers. The builders of views add some of their own.
void DefineLayoutConstants(CExpressionScope& scope);

}  // namespace Velmar
