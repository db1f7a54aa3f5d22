#pragma once
// The module doesn't offer GIF, PNG and ElectricImage to the host: their entry points only fail. Here their
// plug-in classes are entered in the copy of the module's code that is linked to the program.

#include "standin/host/module.h"

namespace StandIn {

// The format as the stand-in host drives it. One that the module declares goes through its entry point.
const PlugIn& FindFormat(const Module& module, std::string_view name);

bool IsDrivenDirectly(const PlugIn& format);

}  // namespace StandIn
