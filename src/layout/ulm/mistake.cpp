#include "layout/ulm/mistake.h"

#include <algorithm>

namespace Velmar {

CLayoutMistake::CLayoutMistake(const char* check, std::string_view text, std::string_view word)
    : std::logic_error(check)
{
    const auto line = 1 + std::count(text.data(), word.data(), '\n');
    SetLayoutName("$$$/Velmar/Layout/Text=text");
    SetExplanation(CString("$$$/Velmar/Layout/Place=Line ^0, near \"^1\": ^2")
                       .Localize()
                       .ReplaceArgument(0, CString::FromInteger(static_cast<int32_t>(line)))
                       .ReplaceArgument(2, check)
                       .ReplaceArgument(1, CString::FromUtf8(word.substr(0, 60))));
}

void CLayoutMistake::SetLayoutName(const CString& name)
{
    SetMessage(CString("$$$/Velmar/Layout/Mistake=There is a mistake in the layout ^0.")
                   .Localize()
                   .ReplaceArgument(0, name));
}

}  // namespace Velmar
