#pragma once
// The user's texts in the host's own dictionaries. The text is a localisation key and becomes the
// translation; false leaves it to the caller, who has a default.

#include "host/suites.h"

namespace Velmar {

class CString;

bool LocalizeFromDictionary(const ZStringDictionarySuite& dictionary, const ZStringSuite& strings,
                            PluginRef plugin, CString& text);
bool LocalizeWith(LocalizeProc localize, CString& text);

}  // namespace Velmar
