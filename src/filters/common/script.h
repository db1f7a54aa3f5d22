#pragma once
// A filter's scripting parameters: how a table is written stands in script_table.h.

#include "filters/common/main.h"
#include "host/callbacks/script_table.h"

namespace Project {

class FilterScript : public ScriptTable {
public:
    using ScriptTable::ScriptTable;

    // The parameters begin as the host has kept them, which may be from a recording of anybody's.
    template <typename Globals>
    ResultCode Read(Globals& globals, void* parameters) const
    {
        const ResultCode result = ScriptTable::Read(globals, parameters);
        Pin(parameters);
        return result;
    }
};

// The last step of a filter: a recorded action gets the parameters.
template <const FilterScript& kScript, typename Globals>
ResultCode RecordParameters(Globals& globals)
{
    return kScript.Write(globals, &globals.Parameters());
}

}  // namespace Project
