#pragma once
// One dispatcher for each kind of plug-in. It owns the plug-in's object, decides which selectors make it and
// which end it, and always writes the result. No exception comes out.

#include "host/plugin_index.h"
#include "host/records.h"

namespace Project {

void DispatchFilterSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index);
void DispatchFormatSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index);
void DispatchExportSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index);

}  // namespace Project
