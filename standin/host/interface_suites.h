#pragma once
// The suites around the plug-in's dialog: the host's window and palettes, its help, and the description of
// the dialog for the host's automation.

#include "host/suites.h"
#include "standin/host/script.h"

#include <optional>

namespace StandIn {

// What the plug-in has done to the host's user interface and not undone yet.
struct InterfaceState {
    bool palettesAreHidden = false;
    int32_t enteredPlugIns = 0;
    PluginStateSuite::Kind kind = PluginStateSuite::kFilter;
    int32_t index = 0;
    void* describe = nullptr;
};

// Asks the plug-in whose dialog is open to describe it; none when it can't.
std::optional<Script> DescribeDialog();

// The code that stands for a key known by a text, such as "bounds".
Code CodeOfText(std::string_view text);

const PaletteSuite* ThePaletteSuite();
const PluginStateSuite* ThePluginStateSuite();
const DescriptorControlSuite* TheDescriptorControlSuite();
template <int32_t version>
const UIHooksSuite<version>* TheUIHooksSuite();
template <int32_t version>
const HelpSuite<version>* TheHelpSuite();

}  // namespace StandIn
