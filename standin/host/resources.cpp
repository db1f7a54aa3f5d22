/*
 * Lets plug-ins count, get, add and remove the document's image resources. An index is a position
 * in the list of its type, so removing 1 of 3 makes the former 2 the new 1. An added one goes to
 * the end, as a copy of the handle's bytes.
 */
#include "standin/host/resources.h"

#include "standin/host/host.h"

namespace StandIn {

namespace {

std::vector<std::string>& OfType(FourCharCode type)
{
    // A type asked for the first time gets an empty list here.
    return TheHost().document->resources[type];
}

bool Has(FourCharCode type, int16_t index)
{
    return index >= 1 && static_cast<size_t>(index) <= OfType(type).size();
}

int16_t Count(FourCharCode type)
{
    return static_cast<int16_t>(OfType(type).size());
}

// A copy, which the plug-in disposes of.
Handle Get(FourCharCode type, int16_t index)
{
    if (TheHost().calls.Enter("getResource") || !Has(type, index))
        return nullptr;
    const std::string& data = OfType(type)[index - 1];
    return TheHost().memory.NewHandle(data.data(), data.size());
}

void Remove(FourCharCode type, int16_t index)
{
    if (Has(type, index))
        OfType(type).erase(OfType(type).begin() + index - 1);
}

ResultCode Add(FourCharCode type, Handle data)
{
    if (TheHost().calls.Enter("addResource") || !TheHost().memory.IsHandle(data))
        return kParameterError;
    OfType(type).emplace_back(*data, TheHost().memory.BlockOf(data).Size());
    return kNoError;
}

}  // namespace

ResourceProcs* TheResourceProcs()
{
    static ResourceProcs procs = {
        .version = 3, .routineCount = 4, .count = Count, .get = Get, .remove = Remove, .add = Add};
    return &procs;
}

}  // namespace StandIn
