#include "standin/direct/formats.h"

#include "formats/electricimage/globals.h"
#include "formats/gif/globals.h"
#include "formats/png/globals.h"
#include "foundation/error/service.h"
#include "foundation/start/framework_start.h"
#include "host/bridge/lumeno_error.h"
#include "host/records.h"

#include <algorithm>

namespace StandIn {

namespace {

using FormatMain = int32_t (*)(int16_t selector, FormatRecord* record, intptr_t* data, ResultCode* result);

// Does what the dispatcher and the bridge do around a main: the framework runs, no exception comes out.
template <FormatMain kMain>
void CallMain(int16_t selector, void* record, intptr_t* data, int16_t* result)
{
    *result = kNoError;
    Velmar::StartFramework();
    try {
        kMain(selector, static_cast<FormatRecord*>(record), data, result);
    } catch (const Velmar::CLumenoError& error) {
        *result = error.code;
    } catch (...) {
        *result = kGeneralFailure;
    }
    Velmar::CService::ShutDown();
}

const std::vector<PlugIn>& DirectFormats()
{
    static const std::vector<PlugIn> formats = {
        {"GIF", CallMain<Project::GIFMain>, {}},
        {"ElectricImage", CallMain<Project::ElectricImageMain>, {}},
        {"PNG", CallMain<Project::PNGMain>, {}},
    };
    return formats;
}

}  // namespace

const PlugIn& FindFormat(const Module& module, std::string_view name)
{
    const PlugIn& plugIn = module.Find(name);
    const auto format = std::ranges::find(DirectFormats(), plugIn.name, &PlugIn::name);
    return format == DirectFormats().end() ? plugIn : *format;
}

bool IsDrivenDirectly(const PlugIn& format)
{
    return std::ranges::find(DirectFormats(), format.name, &PlugIn::name) != DirectFormats().end();
}

}  // namespace StandIn
