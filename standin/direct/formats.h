#pragma once
// GIF, PNG and ElectricImage have a main that reads and writes, but the module doesn't offer them to the
// host: their entry points only fail. Here their mains are called directly, with the module's code linked to
// the program.

#include "standin/host/module.h"

namespace StandIn {

// The format as the stand-in host drives it. One that the module declares goes through its entry point.
const PlugIn& FindFormat(const Module& module, std::string_view name);

bool IsDrivenDirectly(const PlugIn& format);

}  // namespace StandIn
