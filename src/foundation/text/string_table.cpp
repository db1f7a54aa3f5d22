/*
 * Keeps texts by key in a hash table whose buckets are singly linked chains. The default
 * constructor fills it from the module's string resources: each block is read as UTF-16, cut into
 * lines, and each line is split into key and text and inserted. Lookups and inserts find their
 * chain through the same hash, which depends on the number of buckets. An entry keeps its address
 * until the table is cleared, assigned to or destroyed.
 */
#include "foundation/text/string_table.h"

#include "foundation/error/service.h"
#include "foundation/start/library_entry.h"
#include "foundation/start/resources.h"
#include "foundation/stream/container.h"
#include "foundation/text/hash.h"

#include <algorithm>

namespace Velmar {

namespace {
constexpr uint32_t kBucketCount = 1021;
constexpr char kResourceType[] = "ZStr";
}  // namespace

CStringTable* CStringTable::Instance(bool create)
{
    return CServiceT<CStringTable>::Instance(create);
}

CStringTable::CStringTable()
    : CStringTable(kBucketCount)
{
    const CResourceRef module{GetModuleInstance()};
    const uint32_t count = CountResourcesOfType(module, kResourceType);
    for (uint32_t index = 0; index < count; ++index) {
        CMemoryBlock text;
        // Blocks are read by index with replacement on, so for a key found in several the last
        // text wins.
        if (LoadResourceByIndex(module, text, kResourceType, index))
            ParseBlock(text, true);
    }
}

// The count must not be 0, since Find and Insert index a bucket without checking.
CStringTable::CStringTable(uint32_t bucketCount)
    : m_buckets(bucketCount)
{
}

CStringTable& CStringTable::Assign(const CStringTable& other)
{
    // The copy is built aside and moved in at the end, so assigning a table to itself works and an
    // exception on the way leaves this one unchanged. Taking over the bucket count keeps each
    // entry in the right bucket.
    std::vector<std::unique_ptr<CStringTableEntry>> buckets(other.m_buckets.size());
    for (size_t i = 0; i < buckets.size(); ++i) {
        auto* link = &buckets[i];
        for (const auto* entry = other.m_buckets[i].get(); entry; entry = entry->next.get()) {
            *link = std::make_unique<CStringTableEntry>(nullptr, entry->key, entry->text);
            link = &(*link)->next;
        }
    }
    m_buckets = std::move(buckets);
    return *this;
}

size_t CStringTable::BucketOf(std::string_view key) const
{
    return HashBytes(key, static_cast<uint32_t>(m_buckets.size()));
}

const CStringTableEntry* CStringTable::Find(std::string_view key) const
{
    const CStringTableEntry* entry = m_buckets[BucketOf(key)].get();
    while (entry && entry->key != key)
        entry = entry->next.get();
    return entry;
}

bool CStringTable::Lookup(std::string_view key, CString& text) const
{
    const CStringTableEntry* entry = Find(key);
    if (entry)
        text = entry->text;
    return entry;
}

bool CStringTable::Insert(std::string_view key, const CString& text, bool replace)
{
    if (auto* entry = const_cast<CStringTableEntry*>(Find(key))) {
        if (replace)
            entry->text = text;
        return replace;
    }
    auto& bucket = m_buckets[BucketOf(key)];
    // The new entry goes to the head of the chain and takes the old chain as its next.
    bucket = std::make_unique<CStringTableEntry>(std::move(bucket), std::string(key), text);
    return true;
}

void CStringTable::Clear()
{
    std::ranges::fill(m_buckets, nullptr);
}

void CStringTable::ParseBlock(CBlock& block, bool replace)
{
    CBlockContainer container(block);
    Parse(container, replace);
}

void CStringTable::Parse(CContainer& container, bool replace)
{
    constexpr char16_t kByteOrderMark = 0xFEFF;
    constexpr char16_t kReversedMark = 0xFFFE;
    // An odd byte at the end is dropped.
    std::u16string text(container.GetSize() / sizeof(char16_t), 0);
    if (text.size() < 2)
        return;
    container.SetSwapped(true);
    container.SetReadPosition(0);
    container.ReadArray(text.data(), text.size());
    // Read as big-endian, the bytes FF FE give the reversed mark. The units already read are then
    // turned round in place, which makes the first one the ordinary mark that is removed below.
    if (text.front() == kReversedMark) {
        container.SetSwapped(false);
        std::ranges::transform(text, text.begin(), ReverseBytes<char16_t>);
    }

    std::u16string_view rest = text;
    if (rest.front() == kByteOrderMark)
        rest.remove_prefix(1);
    while (!rest.empty()) {
        const std::u16string_view line = rest.substr(0, rest.find_first_of(u"\r\n"));
        AddLine(line, replace);
        // Skips one line break character. CR LF thus leaves an empty line between the two, which
        // AddLine ignores; the last line may have no break at all.
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
    }
}

void CStringTable::AddLine(std::u16string_view line, bool replace)
{
    // Without "=" the whole line is the key and the text is empty.
    const size_t equals = std::min(line.find(u'='), line.size());
    std::string key;
    // Quotes and dollar signs are dropped just before the first other character: "$$$/A/b=Text" in
    // quotes gives the key "/A/b" and the text "Text".
    for (const char16_t unit : line.substr(0, equals))
        if (!key.empty() || (unit != u'"' && unit != u'$'))
            key += static_cast<char>(unit);
    if (key.empty())
        return;

    std::wstring text;
    for (size_t i = equals + 1; i < line.size(); ++i) {
        // The backslash is left out and the unit after it is taken as it is; a backslash at the
        // very end is dropped.
        if (line[i] == u'\\' && ++i == line.size())
            break;
        text += static_cast<wchar_t>(line[i]);
    }
    if (text.ends_with(L'"'))
        text.pop_back();
    Insert(key, CString(text).ExpandEscapes(), replace);
}

}  // namespace Velmar
