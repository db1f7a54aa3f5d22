#pragma once

#include "foundation/error/exception.h"

#include <stdexcept>
#include <string_view>

namespace Velmar {

// A mistake in a layout text. The parser says which check failed; the user reads that, too, and where it is.
class CLayoutMistake : public std::logic_error, public CError {
public:
    // The word is the one at fault, in the text.
    CLayoutMistake(const char* check, std::string_view text, std::string_view word);

    void SetLayoutName(const CString& name);
};

}  // namespace Velmar
