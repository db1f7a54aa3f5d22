#include "foundation/ident/identifiers.h"

#include "foundation/ident/id_registry.h"
#include "foundation/run/critical_section.h"
#include "foundation/text/string.h"

namespace Velmar {

namespace {

// The next number of each space. They are ready before the first global registers its name.
constinit uint32_t s_nextCommand = 32768;
constinit uint32_t s_nextMenu = 16000;
constinit uint32_t s_nextItem = 65536;

// Dialogs name theirs when they open, on any thread.
CCriticalSection s_lock;

bool IsNameless(const char* name)
{
    return !name || !*name;
}

CObjID Register(uint32_t& next, const char* name, uint32_t count, uint32_t index)
{
    if (IsNameless(name))
        return 0;
    const CCriticalSectionLock lock(s_lock);
    CObjID first;
    if (!CIdRegistry::Get().Find(name, first)) {
        first = next;
        CIdRegistry::Get().Insert(name, first);
        next += count;
    }
    return first + index;
}

}  // namespace

CObjID RegisterCommandId(const char* name)
{
    return Register(s_nextCommand, name, 1, 0);
}
CObjID RegisterMenuId(const char* name)
{
    return Register(s_nextMenu, name, 1, 0);
}
CObjID RegisterItemId(const char* name)
{
    return Register(s_nextItem, name, 1, 0);
}

CObjID RegisterCommandIdRange(const char* name, uint32_t count, uint32_t index)
{
    return Register(s_nextCommand, name, count, index);
}

CObjID RegisterMenuIdRange(const char* name, uint32_t count, uint32_t index)
{
    return Register(s_nextMenu, name, count, index);
}

CObjID RegisterItemIdRange(const char* name, uint32_t count, uint32_t index)
{
    return Register(s_nextItem, name, count, index);
}

CObjID LookUpId(const char* name)
{
    CObjID id;
    const CCriticalSectionLock lock(s_lock);
    if (!IsNameless(name))
        CIdRegistry::Get().Find(name, id);
    return id;
}

CString GetIdName(CObjID id)
{
    const CCriticalSectionLock lock(s_lock);
    return CString::FromUtf8(CIdRegistry::Get().NameOf(id));
}

bool IsIdOfName(CObjID id, const char* name)
{
    if (IsNameless(name))
        return id == 0;
    return IsRegisteredName(name) && LookUpId(name) == id;
}

}  // namespace Velmar
