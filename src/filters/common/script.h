#pragma once
// A filter's scripting parameters: how a table is written stands in script_table.h.

#include "filters/common/main.h"
#include "host/callbacks/script_table.h"

namespace Project {

using FilterScript = ScriptTable;

}  // namespace Project
