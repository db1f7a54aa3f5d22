#pragma once
// A JSON value with its parser and its writer, for the property list, scripting values and the log. Texts are
// UTF-8. Whole numbers and fractions stay apart: 2 is whole, 2.0 is not.

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace StandIn {

class Json {
public:
    using List = std::vector<Json>;
    using Members = std::vector<std::pair<std::string, Json>>;  // in the order of the text

    Json() = default;  // null
    template <std::same_as<bool> Flag>
    Json(Flag flag)
        : m_value(flag)
    {
    }
    template <std::integral Integer>
    requires(!std::same_as<Integer, bool>) Json(Integer number)
        : m_value(static_cast<int64_t>(number))
    {
    }
    Json(double number)
        : m_value(number)
    {
    }
    Json(std::string text)
        : m_value(std::move(text))
    {
    }
    Json(std::string_view text)
        : m_value(std::string(text))
    {
    }
    Json(const char* text)
        : m_value(std::string(text))
    {
    }
    Json(List items)
        : m_value(std::move(items))
    {
    }
    Json(Members members)
        : m_value(std::move(members))
    {
    }

    bool IsNull() const { return std::holds_alternative<std::monostate>(m_value); }
    bool IsFlag() const { return std::holds_alternative<bool>(m_value); }
    bool IsInteger() const { return std::holds_alternative<int64_t>(m_value); }
    bool IsNumber() const { return IsInteger() || std::holds_alternative<double>(m_value); }
    bool IsText() const { return std::holds_alternative<std::string>(m_value); }
    bool IsList() const { return std::holds_alternative<List>(m_value); }
    bool IsObject() const { return std::holds_alternative<Members>(m_value); }

    // What the value is; false, 0 or empty when it is of another kind.
    bool Flag() const;
    int64_t Integer() const;
    double Number() const;
    const std::string& Text() const;
    const List& Items() const;
    const Members& Entries() const;

    // A member of an object or an item of a list; null when there is none.
    const Json& operator[](std::string_view key) const;
    const Json& operator[](size_t index) const;
    bool Has(std::string_view key) const { return Find(key) != nullptr; }

    void Set(std::string_view key, Json value);  // adds or replaces; a null value becomes an object
    void Append(Json value);                     // a null value becomes a list

    bool operator==(const Json&) const = default;

private:
    const Json* Find(std::string_view key) const;

    std::variant<std::monostate, bool, int64_t, double, std::string, List, Members> m_value;
};

// Says what is wrong and where: "line 3, column 7: a value is missing".
class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

Json ParseJson(std::string_view text);

std::string WriteJson(const Json& value);          // on one line
std::string WriteIndentedJson(const Json& value);  // for people, with a line end at the end

}  // namespace StandIn
