#pragma once
// Lets failed tests show strings as text.

#include "foundation/text/string.h"

#include <ostream>

namespace Velmar {

inline void PrintTo(const CString& string, std::ostream* stream)
{
    *stream << '"' << string.GetBytes() << '"';
}

}  // namespace Velmar
