#pragma once
// The host's texts, and the user's texts in its dictionaries.

#include "host/suites.h"

namespace Velmar {

class CString;

// A text of the host, released with the object.
struct HeldText {
    explicit HeldText(const ZStringSuite& suite)
        : suite(suite)
    {
    }
    ~HeldText()
    {
        if (string)
            suite.release(string);
    }
    HeldText(const HeldText&) = delete;
    HeldText& operator=(const HeldText&) = delete;

    bool CopyTo(CString& text) const;  // false when the host can't

    const ZStringSuite& suite;
    ZString string = nullptr;
};

// The text is a localisation key and becomes the translation; false leaves it to the caller, who has a
// default.

bool LocalizeFromDictionary(const ZStringDictionarySuite& dictionary, const ZStringSuite& strings,
                            PluginRef plugin, CString& text);
bool LocalizeWith(LocalizeProc localize, CString& text);

}  // namespace Velmar
