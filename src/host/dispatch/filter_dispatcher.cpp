#include "host/dispatch/dispatchers.h"
#include "host/dispatch/single_run.h"
#include "host/frame/filter.h"

namespace Project {

void DispatchFilterSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index)
{
    // About, parameters, prepare, start, continue, finish. Not destroyed with the module: the host's suites
    // may be gone by then.
    static auto& run =
        *new SingleRun<PFilter>(CreateFilterPlugin, {Phase::About, Phase::Begin, Phase::Begin, Phase::Begin,
                                                     Phase::Continue, Phase::Finish});
    *result = run.Dispatch(selector, record, data, index);
}

}  // namespace Project
