#include "standin/host/script.h"

#include <algorithm>
#include <stdexcept>

namespace StandIn {

Code::Code(std::string_view text)
{
    if (text.size() > 4)
        throw std::invalid_argument(std::string(text) + " has more than four characters");
    for (size_t i = 0; i < 4; ++i)
        value = value << 8 | static_cast<uint8_t>(i < text.size() ? text[i] : ' ');
}

std::string Code::Text() const
{
    std::string text;
    for (int shift = 24; shift >= 0; shift -= 8)
        text += static_cast<char>(value >> shift);
    text.erase(text.find_last_not_of(' ') + 1);
    return text;
}

Script::Script() = default;

Script::Script(std::initializer_list<Entry> entries)
    : m_entries(entries)
{
}

const Value* Script::Find(Code key) const
{
    const auto entry = std::ranges::find(m_entries, key, &Entry::first);
    return entry == m_entries.end() ? nullptr : &entry->second;
}

void Script::Set(Code key, Value value)
{
    const auto entry = std::ranges::find(m_entries, key, &Entry::first);
    if (entry == m_entries.end())
        m_entries.emplace_back(key, std::move(value));
    else
        entry->second = std::move(value);
}

bool Script::operator==(const Script& other) const
{
    return m_entries == other.m_entries;
}

}  // namespace StandIn
