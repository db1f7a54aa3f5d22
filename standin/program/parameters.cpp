/*
 * Checks a script against the parameters that a plug-in declares, and turns numbers into
 * enumeration values where those are wanted. FitScript takes the script entry by entry and asks
 * FitValue about each declared type of its key. FitValue goes by the enumeration's words if the
 * type has some, else by the table of kinds. The first entry that doesn't fit ends the check with
 * an ArgumentError.
 */
#include "standin/program/parameters.h"

#include "standin/program/command_line.h"

#include <algorithm>
#include <optional>

namespace StandIn {

namespace {

template <typename... Alternatives>
bool IsAny(const Value& value)
{
    return (value.As<Alternatives>() || ...);
}

struct Kind {
    std::string_view type;
    const char* name;
    bool (*matches)(const Value& value);
};

// A whole number passes for "doub" too, so 5 needn't be written as 5.0. A type that isn't in this
// table takes any value.
constexpr Kind kKinds[] = {
    {"long", "a whole number", IsAny<int32_t>},
    {"doub", "a number", IsAny<int32_t, double>},
    {"bool", "true or false", IsAny<bool>},
    {"Pnt ", "a point or a list of points", IsAny<Object, Value::List>},
    {"Pth ", "a file", IsAny<FileName>},
    {"alis", "a file", IsAny<FileName>},
    {"tdta", "data", IsAny<Data>},
};

// Where a filter's chance begins. They record it and take it again, but none declares it.
const Code kSeed = "FlRs";

// The empty list is static because a reference is returned, which has to stay valid after the
// call.
const Json::List& WordsOf(const Json& terminology, const std::string& type)
{
    static const Json::List none;
    for (const Json& enumeration : terminology["Enumerations"].Items()) {
        if (enumeration["EnumID"].Text() == type)
            return enumeration["Enumerators"].Items();
    }
    return none;
}

void AddWord(std::string& list, const std::string& word)
{
    // Compares with the end of the list alone, which is enough for repeats in a row: a, a, b
    // becomes "a, b".
    if (!list.ends_with(word))  // a key of several types comes once with each
        list += (list.empty() ? "" : ", ") + word;
}

std::string KeysOf(const Json& terminology)
{
    std::string keys;
    ForEachParameter(terminology, [&](const auto& key, const auto&, const auto&) { AddWord(keys, key); });
    return keys;
}

// What a value of this type is when the given one isn't, else empty.
std::string FitValue(const Json& terminology, const std::string& type, Value& value)
{
    const Json::List& words = WordsOf(terminology, type);
    if (words.empty()) {
        const auto* kind = std::ranges::find(kKinds, type, &Kind::type);
        return kind == std::end(kKinds) || kind->matches(value) ? "" : kind->name;
    }
    // A number is taken as the text of its digits: 3 becomes the enumeration value "3". The value
    // is changed in place, which is how FitScript gets the converted one.
    if (const auto* number = value.As<int32_t>())
        value = Enumeration{std::string_view(std::to_string(*number))};
    const auto* given = value.As<Enumeration>();
    std::string list;
    for (const Json& word : words) {
        const Code code(word["EnumKeyword"].Text());
        if (given && given->value == code)
            return "";
        AddWord(list, code.Text());
    }
    return "one of " + list;
}

}  // namespace

Script FitScript(const PlugIn& plugIn, const Script& script)
{
    const Json& terminology = TerminologyOf(plugIn.properties);
    const std::string keys = KeysOf(terminology);
    if (keys.empty())
        return script;
    Script fitted;
    for (const auto& [key, given] : script.Entries()) {
        Value value = given;
        // Has three states: unset while no parameter has this key, empty once a type fits, else
        // what the last type tried would take. After a fit, the comparison with "" keeps further
        // types from undoing it. A text for a key that is declared as "long" and then "bool" ends
        // as "true or false".
        std::optional<std::string> wanted;
        ForEachParameter(terminology, [&](const auto& name, const auto& type, const auto&) {
            if (key == Code(name) && wanted != "")
                wanted = FitValue(terminology, type, value);
        });
        if (key == kSeed)
            wanted = FitValue(terminology, "long", value);
        if (!wanted)
            throw ArgumentError(plugIn.name + " has no parameter " + key.Text() + ", only " + keys);
        if (!wanted->empty())
            throw ArgumentError(key.Text() + " is " + *wanted);
        fitted.Set(key, value);
    }
    return fitted;
}

}  // namespace StandIn
