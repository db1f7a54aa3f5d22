#pragma once
// The scripting parameters that a plug-in's entry of the property list declares.

#include "standin/host/json.h"
#include "standin/host/module.h"
#include "standin/host/script.h"

namespace StandIn {

inline const Json& TerminologyOf(const Json& properties)
{
    return properties["Terminology"]["Suits"][0];
}

// visit(key, type, name); a key of several types comes once with each.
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

// The script as the plug-in declares it, where a number may be an enumeration's value. A key or a value that
// the plug-in would pass over is an ArgumentError. One that declares nothing may know some, so it gets
// everything.
Script FitScript(const PlugIn& plugIn, const Script& script);

}  // namespace StandIn
