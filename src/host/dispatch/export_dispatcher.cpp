#include "host/dispatch/dispatchers.h"
#include "host/frame/filter.h"

namespace Project {

void DispatchExportSelector(int16_t, void*, intptr_t*, ResultCode* result, PluginIndex)
{
    *result = kGeneralFailure;
}

} // namespace Project
