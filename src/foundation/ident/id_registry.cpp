#include "foundation/ident/id_registry.h"

#include "foundation/text/hash.h"

#include <utility>

namespace Velmar {

namespace {

constexpr uint32_t kBucketCount = 1021;

uint32_t BucketOf(std::string_view name)
{
    return HashBytes(name, kBucketCount);
}

}  // namespace

CIdRegistry::CIdRegistry()
    : m_buckets(kBucketCount)
{
}

CIdRegistry& CIdRegistry::Get()
{
    static CIdRegistry registry;
    return registry;
}

CIdRegistry::CIdEntry* CIdRegistry::FindEntry(std::string_view name) const
{
    auto* entry = m_buckets[BucketOf(name)].get();
    while (entry && entry->name != name)
        entry = entry->next.get();
    return entry;
}

bool CIdRegistry::Find(std::string_view name, CObjID& id) const
{
    const auto* entry = FindEntry(name);
    if (!entry)
        return false;
    id = entry->id;
    return true;
}

bool CIdRegistry::Insert(std::string_view name, CObjID id, bool replace)
{
    if (auto* entry = FindEntry(name)) {
        if (replace)
            entry->id = id;
        return replace;
    }
    auto& bucket = m_buckets[BucketOf(name)];
    auto entry = std::make_unique<CIdEntry>();
    entry->next = std::move(bucket);
    entry->name = name;
    entry->id = id;
    bucket = std::move(entry);
    return true;
}

std::string_view CIdRegistry::NameOf(CObjID id) const
{
    std::string_view found;
    ForEach([&](std::string_view name, CObjID candidate) {
        if (candidate == id)
            found = name;
        return candidate != id;
    });
    return found;
}

void CIdRegistry::Clear()
{
    for (auto& bucket : m_buckets)
        bucket.reset();
}

}  // namespace Velmar
