#include "host/bridge/host_texts.h"

#include "foundation/text/string.h"

#include <algorithm>
#include <vector>

namespace Velmar {

namespace {

// The host counts the terminator, too.
void Assign(CString& text, const char16_t* units, size_t count)
{
    text.Empty();
    if (count >= 2)
        text.AssignWideChars(reinterpret_cast<const wchar_t*>(units), count - 1);
}

}  // namespace

bool HeldText::CopyTo(CString& text) const
{
    std::vector<char16_t> units(suite.getLength(string));
    if (units.size() >= 2 && suite.copy(string, static_cast<uint32_t>(units.size()), units.data()))
        return false;
    Assign(text, units.data(), units.size());
    return true;
}

bool LocalizeFromDictionary(const ZStringDictionarySuite& dictionary, const ZStringSuite& strings,
                            PluginRef plugin, CString& text)
{
    if (!dictionary.find || !strings.getLength || !strings.copy || !strings.release)
        return false;
    const std::string key(text.GetBytes());
    HeldText found(strings);
    return !dictionary.find(plugin, key.c_str(), &found.string) && found.CopyTo(text);
}

bool LocalizeWith(LocalizeProc localize, CString& text)
{
    constexpr int32_t capacity = 4096;
    const auto key = text.GetBytes();
    std::vector<uint8_t> pascal = {static_cast<uint8_t>(std::min<size_t>(key.size(), 255))};
    pascal.insert(pascal.end(), key.begin(), key.end());
    std::vector<char16_t> units(capacity);
    const int32_t count = localize(pascal.data(), units.data(), capacity);
    Assign(text, units.data(), std::clamp(count, 0, capacity));
    return true;
}

}  // namespace Velmar
