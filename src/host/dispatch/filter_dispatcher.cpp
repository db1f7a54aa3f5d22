#include "host/dispatch/dispatchers.h"
#include "host/dispatch/lasting.h"
#include "host/dispatch/single_run.h"
#include "host/frame/filter.h"

namespace Project {

void DispatchFilterSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index)
{
    // About, parameters, prepare, start, continue, finish.
    static constexpr Phase kPhases[] = {Phase::About, Phase::Begin,    Phase::Begin,
                                        Phase::Begin, Phase::Continue, Phase::Finish};
    static constinit Lasting<SingleRun<PFilter>> run(CreateFilterPlugin, kPhases);
    *result = run.object.Dispatch(selector, record, data, index);
}

}  // namespace Project
