#include "standin/program/forms.h"
#include "standin/program/parameters.h"
#include "standin/program/setup.h"

#include <iomanip>
#include <iostream>

namespace StandIn {

namespace {

// The default text behind the key, without the mark of the menu letter: "$$$/Twirl/Angle=&Angle" is "Angle".
std::string PlainText(const std::string& text)
{
    std::string plain = text.starts_with("$$$/") ? text.substr(text.find('=') + 1) : text;
    std::erase(plain, '&');
    return plain;
}

void PrintValues(const Json& enumeration)
{
    for (const Json& value : enumeration["Enumerators"].Items())
        std::cout << "            " << value["EnumKeyword"].Text() << "  "
                  << PlainText(value["EnumName"].Text()) << '\n';
}

void PrintParameter(const std::string& key, const std::string& type, const std::string& name,
                    const Json& terminology)
{
    std::cout << "      " << std::left << std::setw(4) << key << "  " << std::setw(4) << type << "  "
              << PlainText(name) << '\n';
    for (const Json& enumeration : terminology["Enumerations"].Items()) {
        if (enumeration["EnumID"].Text() == type)
            PrintValues(enumeration);
    }
}

void PrintPlugIn(const PlugIn& plugIn)
{
    const Json& properties = plugIn.properties;
    std::cout << std::left << std::setw(16) << plugIn.name << "  " << KindOf(plugIn);
    if (properties.IsNull())
        std::cout << ", not declared to the host";
    else
        std::cout << ", " << properties["ComponentName"].Text();
    std::cout << '\n';
    const Json& terminology = TerminologyOf(properties);
    ForEachParameter(terminology, [&](const auto& key, const auto& type, const auto& name) {
        PrintParameter(key, type, name, terminology);
    });
}

}  // namespace

int RunListForm(const CommandLine& line)
{
    for (const PlugIn& plugIn : ChosenModule(line).PlugIns())
        PrintPlugIn(plugIn);
    return 0;
}

}  // namespace StandIn
