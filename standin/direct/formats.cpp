#include "standin/direct/formats.h"

#include "formats/electricimage/plugin.h"
#include "formats/gif/plugin.h"
#include "formats/png/plugin.h"
#include "foundation/error/service.h"
#include "foundation/start/framework_start.h"

#include <algorithm>

namespace StandIn {

namespace {

// Does what the dispatcher does around a format: the framework runs as long as the object lives.
template <class Format>
void Call(int16_t selector, void* record, intptr_t* data, int16_t* result)
{
    Velmar::StartFramework();
    *result = Format().Call(selector, static_cast<FormatRecord*>(record), data);
    Velmar::CService::ShutDown();
}

const std::vector<PlugIn>& DirectFormats()
{
    static const std::vector<PlugIn> formats = {
        {"GIF", Call<Project::PFormatGIF>, {}},
        {"ElectricImage", Call<Project::PFormatElectricImage>, {}},
        {"PNG", Call<Project::PFormatPNG>, {}},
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
