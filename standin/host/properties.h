#pragma once
// What the host answers when a plug-in asks for a property by its code: of itself and of the document.

#include "host/records.h"
#include "standin/host/script.h"

#include <map>
#include <string>

namespace StandIn {

// A number, or the content of the handle that the plug-in gets.
struct Property {
    Property() = default;
    template <std::integral Integer>
    Property(Integer number)
        : number(number)
    {
    }
    Property(std::u16string_view text)  // as UTF-16
        : content(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t))
        , isHandle(true)
    {
    }
    Property(std::string bytes)
        : content(std::move(bytes))
        , isHandle(true)
    {
    }

    bool operator==(const Property&) const = default;

    intptr_t number = 0;
    std::string content;
    bool isHandle = false;
};

class Properties {
public:
    void Set(Code key, Property value, int32_t index = 0);
    const Property* Find(Code key, int32_t index = 0) const;  // null when there is none

private:
    std::map<std::pair<FourCharCode, int32_t>, Property> m_values;
};

// The host's own, such as the interpolation method; a document's value of the same key comes first.
const Properties& HostProperties();

PropertyProcs* ThePropertyProcs();

}  // namespace StandIn
