#include "filters/common/script.h"

#include "standin/host/module.h"
#include "standin/host/script.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

using namespace Project;
using StandIn::Code;
using StandIn::Json;

namespace {

using Codes = std::set<std::string>;

// The type of every parameter, and the codes of every enumeration.
struct Terminology {
    std::map<std::string, std::string> types;
    std::map<std::string, Codes> choices;

    bool operator==(const Terminology&) const = default;
};

Terminology Declared(const StandIn::PlugIn& plugIn)
{
    Terminology declared;
    const Json& suite = plugIn.properties["Terminology"]["Suits"].Items().at(0);
    for (const Json& parameter : suite["Events"].Items().at(0)["Parameters"].Items())
        declared.types[parameter["ParamKeyword"].Text()] = parameter["ParamType"].Text();
    for (const Json& enumeration : suite["Enumerations"].Items()) {
        for (const Json& choice : enumeration["Enumerators"].Items())
            declared.choices[enumeration["EnumID"].Text()].insert(choice["EnumKeyword"].Text());
    }
    return declared;
}

std::string FourCharacters(FourCharCode code)
{
    std::string text = Code(code).Text();
    text.resize(4, ' ');
    return text;
}

Terminology Used(const FilterScript& script)
{
    Terminology used;
    for (const ScriptParameter& parameter : script.Parameters()) {
        if (!parameter.isDeclared)
            continue;
        const std::string type = FourCharacters(parameter.type);
        used.types[FourCharacters(parameter.key)] = type;
        for (const ScriptChoice& choice : parameter.choices)
            used.choices[type].insert(FourCharacters(choice.code));
    }
    return used;
}

}  // namespace

TEST(FilterScripts, AreAsThePropertyListDeclaresThem)
{
    ASSERT_TRUE(FilterScript::First());
    for (const FilterScript* script = FilterScript::First(); script; script = script->Next()) {
        SCOPED_TRACE(script->EntryPoint());
        const std::string name = std::string(script->EntryPoint()).substr(std::string("Entry").size());
        const Terminology declared = Declared(StandIn::Module::Built().Find(name));
        const Terminology used = Used(*script);
        EXPECT_EQ(used.types, declared.types);
        EXPECT_EQ(used.choices, declared.choices);
    }
}
