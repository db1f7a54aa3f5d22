#pragma once
// The scripting parameters that a plug-in's entry of the property list declares.

#include "standin/host/json.h"

#include <algorithm>

namespace StandIn {

inline const Json& TerminologyOf(const Json& properties)
{
    return properties["Terminology"]["Suits"][0];
}

// visit(key, type, name)
template <typename Visit>
void ForEachParameter(const Json& terminology, const Visit& visit)
{
    constexpr const char* kInheritance = "c@#^";  // no parameter: what the class is a kind of
    for (const Json& parameter : terminology["Events"][0]["Parameters"].Items())
        visit(parameter["ParamKeyword"].Text(), parameter["ParamType"].Text(), parameter["ParamName"].Text());
    for (const Json& property : terminology["Classes"][0]["Properties"].Items()) {
        const std::string& key = property["PropertyKey"].Text();
        if (key != kInheritance)
            visit(key, property["PropertyType"].Text(), property["PropertyName"].Text());
    }
}

inline bool IsEnumeration(const Json& terminology, const std::string& type)
{
    return std::ranges::any_of(terminology["Enumerations"].Items(),
                               [&](const Json& enumeration) { return enumeration["EnumID"].Text() == type; });
}

}  // namespace StandIn
