#include "host/dispatch/dispatchers.h"
#include "host/dispatch/lasting.h"
#include "host/dispatch/single_run.h"
#include "host/frame/export.h"

namespace Project {

void DispatchExportSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index)
{
    // About, start, continue, finish, prepare.
    static constexpr Phase kPhases[] = {Phase::About, Phase::Begin, Phase::Continue, Phase::Finish,
                                        Phase::Begin};
    static constinit Lasting<SingleRun<PExport>> run(CreateExportPlugin, kPhases);
    *result = run.object.Dispatch(selector, record, data, index);
}

}  // namespace Project
