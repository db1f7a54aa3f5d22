#pragma once
// The language of the interface, what fonts it needs, and the characters of the user's numbers. Each is found
// out once and then holds while the module is loaded. Interface thread only.

#include "foundation/text/string.h"

namespace Velmar {

// A locale's name, such as "en_US". A translation may set it, else it follows the system's language.
CString GetUiLanguage();
// The same, as the application object has it.
CString CurrentUiLanguage();
// The interface's locale for a language of the system; "en_US" for one that the interface doesn't speak.
const char* FindInterfaceLocale(uint16_t language);

double GetMinimumFontSize(double size);  // the size, or what the language needs at least
CString GetDefaultFontFace();

char32_t GetDecimalSeparator();
char32_t GetThousandsSeparator();
char32_t GetPositiveSign();
char32_t GetNegativeSign();
char32_t GetPercentSign();

uint8_t GetSystemFontCharSet();
uint32_t GetAnsiCodePage();

}  // namespace Velmar
