#include "host/dispatch/dispatchers.h"
#include "host/dispatch/single_run.h"
#include "host/frame/export.h"

namespace Project {

void DispatchExportSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index)
{
    // About, start, continue, finish, prepare. Not destroyed with the module: the host's suites may be gone
    // by then.
    static auto& run = *new SingleRun<PExport>(
        CreateExportPlugin, {Phase::About, Phase::Begin, Phase::Continue, Phase::Finish, Phase::Begin});
    *result = run.Dispatch(selector, record, data, index);
}

}  // namespace Project
