#pragma once
// A table of names and their numbers. The process-wide one (Get) holds the identifiers; the key-name tables
// are tables of their own.

#include "foundation/ident/object_id.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Velmar {

class CIdRegistry {
public:
    CIdRegistry();
    CIdRegistry(const CIdRegistry&) = delete;
    CIdRegistry& operator=(const CIdRegistry&) = delete;

    static CIdRegistry& Get();

    bool Find(std::string_view name, CObjID& id) const;
    // Answers whether the table now has this number for the name. A known name keeps its own unless it is to
    // be replaced.
    bool Insert(std::string_view name, CObjID id, bool replace = false);
    // The first name found for the number; without data when there is none.
    std::string_view NameOf(CObjID id) const;
    void Clear();

    // Calls visit(name, id) for every entry until it answers false.
    template <class Visit>
    void ForEach(Visit visit) const
    {
        for (const auto& bucket : m_buckets) {
            for (const CIdEntry* entry = bucket.get(); entry; entry = entry->next.get()) {
                if (!visit(std::string_view(entry->name), entry->id))
                    return;
            }
        }
    }

private:
    struct CIdEntry {
        std::unique_ptr<CIdEntry> next;
        std::string name;
        CObjID id;
    };

    CIdEntry* FindEntry(std::string_view name) const;

    std::vector<std::unique_ptr<CIdEntry>> m_buckets;
};

}  // namespace Velmar
