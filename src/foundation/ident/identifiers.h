#pragma once
// Layouts, messages, controls and menus name things by texts such as "velmar/command/undo"; what runs carries
// their numbers. A name gets its number when it is first registered and keeps it, whichever space asked
// first:
//     const CObjID kDialog_Amount = RegisterItemId("Project/Dialog/Amount");

#include "foundation/ident/object_id.h"

namespace Velmar {

class CString;

// A null or empty name gives 0.
CObjID RegisterCommandId(const char* name);
CObjID RegisterMenuId(const char* name);
CObjID RegisterItemId(const char* name);  // items, views, alert buttons, kinds of messages

// Reserves count numbers in a row under one name and gives the one at the index.
CObjID RegisterCommandIdRange(const char* name, uint32_t count, uint32_t index = 0);
CObjID RegisterMenuIdRange(const char* name, uint32_t count, uint32_t index = 0);
CObjID RegisterItemIdRange(const char* name, uint32_t count, uint32_t index = 0);

// Without registering: 0 when the name is unknown.
CObjID LookUpId(const char* name);
CString GetIdName(CObjID id);
bool IsIdOfName(CObjID id, const char* name);

constexpr bool IsIdInRange(CObjID id, uint32_t low, uint32_t high)
{
    return low <= id && id <= high;
}
constexpr bool IsCommandId(CObjID id)
{
    return IsIdInRange(id, 32768, 65534);
}
constexpr bool IsMenuId(CObjID id)
{
    return IsIdInRange(id, 16000, 32766);
}
constexpr bool IsItemId(CObjID id)
{
    return IsIdInRange(id, 65536, 16777215);
}

inline bool IsCommandName(const char* name)
{
    return IsCommandId(LookUpId(name));
}
inline bool IsMenuName(const char* name)
{
    return IsMenuId(LookUpId(name));
}
inline bool IsItemName(const char* name)
{
    return IsItemId(LookUpId(name));
}
inline bool IsRegisteredName(const char* name)
{
    return LookUpId(name) != 0;
}

}  // namespace Velmar
