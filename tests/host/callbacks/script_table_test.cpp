/*
 * Checks the tables that tie a plug-in's settings to scripting parameters. One test writes a
 * struct through a table into a descriptor and reads it back, by way of each parameter's own write
 * and read functions. The other walks the linked list of tables and compares each with the
 * property list of its plug-in: Declared and Used bring both sides into the form of a Terminology,
 * so that they can be compared directly.
 */
#include "host/callbacks/script_table.h"

#include "standin/host/descriptors.h"
#include "standin/host/host.h"
#include "standin/host/module.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

using namespace Project;
using StandIn::Code;
using StandIn::Json;

namespace {

using Codes = std::set<std::string>;

constexpr const char* kInheritance = "c@#^";  // what a class is a kind of

// The type of every parameter, which of them are enumerations, and the codes of those.
struct Terminology {
    std::map<std::string, std::string> types;
    std::set<std::string> enumerated;
    std::map<std::string, Codes> choices;

    bool operator==(const Terminology&) const = default;
};

// Collects from the first suite of the property list. Codes are kept by EnumID, which has to equal
// the type of the parameters that use them, since Used files its codes by parameter type.
Terminology Declared(const StandIn::PlugIn& plugIn)
{
    Terminology declared;
    const Json& suite = plugIn.properties["Terminology"]["Suits"].Items().at(0);
    // Filters and the export have an event with parameters, formats a class with properties.
    const auto declare = [&](const std::string& key, const Json& type, const Json& flags) {
        declared.types[key] = type.Text();
        if (flags["Enumerated"].Flag())
            declared.enumerated.insert(key);
    };
    for (const Json& parameter : suite["Events"][0]["Parameters"].Items())
        declare(parameter["ParamKeyword"].Text(), parameter["ParamType"], parameter["ParamFlagBits"]);
    for (const Json& property : suite["Classes"][0]["Properties"].Items()) {
        // This entry names a parent class and is no parameter, so Used has nothing to match it.
        if (property["PropertyKey"].Text() != kInheritance)
            declare(property["PropertyKey"].Text(), property["PropertyType"], property["PropertyFlagBits"]);
    }
    for (const Json& enumeration : suite["Enumerations"].Items()) {
        for (const Json& choice : enumeration["Enumerators"].Items())
            declared.choices[enumeration["EnumID"].Text()].insert(choice["EnumKeyword"].Text());
    }
    return declared;
}

// Pads a shorter text with spaces to four characters, so that both sides spell a code alike.
std::string FourCharacters(FourCharCode code)
{
    std::string text = Code(code).Text();
    text.resize(4, ' ');
    return text;
}

// Builds the same picture from the table. Undeclared parameters are left out, as they are not
// expected in the property list, and parameters sharing an enumeration add to one set of codes.
Terminology Used(const ScriptTable& script)
{
    Terminology used;
    for (const ScriptParameter& parameter : script.Parameters()) {
        if (!parameter.isDeclared)
            continue;
        const std::string type = FourCharacters(parameter.type);
        used.types[FourCharacters(parameter.key)] = type;
        // Noted before the ClrS check below, so such a parameter still counts as enumerated though
        // its codes are not collected.
        if (!parameter.choices.empty())
            used.enumerated.insert(FourCharacters(parameter.key));
        if (parameter.type == "ClrS"_4cc)
            continue;  // the host's own enumeration
        for (const ScriptChoice& choice : parameter.choices)
            used.choices[type].insert(FourCharacters(choice.code));
    }
    return used;
}

}  // namespace

TEST(ScriptTables, EveryKindOfParameterComesBack)
{
    struct Settings {
        int16_t limited;
        uint32_t seed;
        uint8_t isOn;
        int32_t mode;
    };
    constexpr ScriptChoice modes[] = {{"Frst"_4cc, 1000}, {"Othr"_4cc, 7}};
    const ScriptParameter table[] = {
        ScriptInteger<&Settings::limited>("Lmtd"_4cc, -10, 10),
        Undeclared(ScriptInteger<&Settings::seed>("Seed"_4cc)),
        ScriptBoolean<&Settings::isOn>("IsOn"_4cc),
        ScriptEnumeration<&Settings::mode>("Mode"_4cc, "ModT"_4cc, modes),
    };
    // Three values lie outside what the table allows: 50 comes back as the limit 10, 3 as a plain
    // 1, and 12, which is no choice, as 7. The seed exceeds the signed 32-bit range and must
    // survive unchanged.
    const Settings written = {.limited = 50, .seed = 0xFFFFFFF0, .isOn = 3, .mode = 12};

    StandIn::TheHost().calls.Start({});
    const WriteDescriptorProcs* write = StandIn::TheWriteDescriptorProcs();
    const DescriptorWriter writer = write->open();
    for (const ScriptParameter& parameter : table)
        EXPECT_EQ(parameter.write(parameter, {nullptr, write, writer}, &written), kNoError);
    Handle descriptor = nullptr;
    ASSERT_EQ(write->close(writer, &descriptor), kNoError);

    Settings read = {};
    const ReadDescriptorProcs* procs = StandIn::TheReadDescriptorProcs();
    const DescriptorReader reader = procs->open(descriptor, nullptr);
    FourCharCode key = 0, type = 0;
    int32_t flags = 0;
    for (const ScriptParameter& parameter : table) {
        // Keys come back in the order they were written, so the table can be walked again.
        ASSERT_TRUE(procs->nextKey(reader, &key, &type, &flags));
        EXPECT_EQ(key, parameter.key);
        EXPECT_EQ(parameter.read(parameter, {nullptr, procs, reader}, &read), kNoError);
    }
    procs->close(reader);
    StandIn::TheHandleProcs()->dispose(descriptor);

    EXPECT_EQ(read.limited, 10);
    EXPECT_EQ(read.seed, 0xFFFFFFF0);
    EXPECT_EQ(read.isOn, 1);
    EXPECT_EQ(read.mode, 7);  // the last choice stands for all others
}

TEST(ScriptTables, AreAsThePropertyListDeclaresThem)
{
    // An empty list would let the loop pass without a check.
    ASSERT_TRUE(ScriptTable::First());
    for (const ScriptTable* script = ScriptTable::First(); script; script = script->Next()) {
        SCOPED_TRACE(script->EntryPoint());
        const StandIn::PlugIn& plugIn = StandIn::Module::Built().Find(script->EntryPoint());
        // A plug-in without a property list has nothing to compare with.
        if (plugIn.properties.IsNull())
            continue;
        const Terminology declared = Declared(plugIn);
        const Terminology used = Used(*script);
        EXPECT_EQ(used.types, declared.types);
        EXPECT_EQ(used.enumerated, declared.enumerated);
        EXPECT_EQ(used.choices, declared.choices);
    }
}
