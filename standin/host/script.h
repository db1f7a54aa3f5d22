#pragma once
// Scripting parameters: values under keys of four characters, as a run takes them and as a plug-in records
// them. Texts are UTF-8.

#include "foundation/base/four_char.h"

#include <concepts>
#include <cstdint>
#include <filesystem>
#include <initializer_list>
#include <iosfwd>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace StandIn {

// A code of four characters. A shorter text is filled with blanks, a longer one is a std::invalid_argument.
struct Code {
    Code() = default;
    Code(FourCharCode value)
        : value(value)
    {
    }
    Code(std::string_view text);
    Code(const char* text)
        : Code(std::string_view(text))
    {
    }

    std::string Text() const;  // without the blanks at the end

    bool operator==(const Code&) const = default;

    FourCharCode value = 0;
};

class Value;

class Script {
public:
    using Entry = std::pair<Code, Value>;

    Script();
    Script(std::initializer_list<Entry> entries);

    const Value* Find(Code key) const;  // null when there is none
    void Set(Code key, Value value);    // adds or replaces
    const std::vector<Entry>& Entries() const { return m_entries; }

    bool operator==(const Script& other) const;
    friend std::ostream& operator<<(std::ostream& out, const Script& script);  // as JSON

private:
    std::vector<Entry> m_entries;  // in the order they were put
};

struct Enumeration {
    Code value;
    Code type = {};  // the plug-in names it when it records; a script needs none

    bool operator==(const Enumeration& other) const { return value == other.value; }
};

struct UnitFloat {
    Code unit;
    double value = 0;

    bool operator==(const UnitFloat&) const = default;
};

struct FileName {
    std::filesystem::path path;

    bool operator==(const FileName&) const = default;
};

struct Data {
    std::string bytes;

    bool operator==(const Data&) const = default;
};

// Something of the document, by its name.
struct Reference {
    Code type;
    std::string name;

    bool operator==(const Reference&) const = default;
};

struct Object {
    Code type;
    Script values;

    bool operator==(const Object&) const = default;
};

class Value {
public:
    using List = std::vector<Value>;
    using Variant = std::variant<int32_t, double, bool, std::string, Enumeration, UnitFloat, FileName, Data,
                                 Reference, Object, List>;

    template <typename Integer>
    requires(std::integral<Integer> && !std::same_as<Integer, bool>) Value(Integer value)
        : m_value(static_cast<int32_t>(value))
    {
    }
    Value(const char* text)
        : m_value(std::string(text))
    {
    }
    template <typename Alternative>
    requires(!std::integral<Alternative> || std::same_as<Alternative, bool>) Value(Alternative value)
        : m_value(std::move(value))
    {
    }

    // Null when the value is of another kind.
    template <typename Alternative>
    const Alternative* As() const
    {
        return std::get_if<Alternative>(&m_value);
    }
    const Variant& Get() const { return m_value; }

    bool operator==(const Value&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Value& value);  // as JSON

private:
    Variant m_value;
};

}  // namespace StandIn
