#pragma once
// The texts of the module's localisation keys: those of its string-table resources, and every other text once
// it has been asked for. One table lives as long as a run.

#include "foundation/text/string.h"

#include <memory>
#include <string_view>
#include <vector>

namespace Velmar {

class CContainer;

struct CStringTableEntry {
    std::unique_ptr<CStringTableEntry> next;
    std::string key;
    CString text;
};

class CStringTable {
public:
    static CStringTable* Instance(bool create = true);

    CStringTable();  // with the texts of the module's resources
    explicit CStringTable(uint32_t bucketCount);
    CStringTable(const CStringTable& other) { Assign(other); }
    CStringTable& operator=(const CStringTable& other) { return Assign(other); }
    CStringTable& Assign(const CStringTable& other);

    // False when the key has a text already that isn't to be replaced.
    bool Insert(std::string_view key, const CString& text, bool replace);
    bool Lookup(std::string_view key, CString& text) const;
    const CStringTableEntry* Find(std::string_view key) const;
    void Clear();

    // Adds the lines of a string-table text: UTF-16, big-endian unless it begins with FF FE. A line is a key,
    // "=" and the text; it may stand in double quotes and carry the key's "$$$". A backslash makes the next
    // character an ordinary one.
    void Parse(CContainer& container, bool replace);
    void ParseBlock(CBlock& block, bool replace);

private:
    size_t BucketOf(std::string_view key) const;
    void AddLine(std::u16string_view line, bool replace);

    std::vector<std::unique_ptr<CStringTableEntry>> m_buckets;
};

}  // namespace Velmar
