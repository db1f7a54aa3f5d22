#pragma once

#include "foundation/start/framework_start.h"
#include "host/dispatch/host_call.h"
#include "host/plugin_index.h"
#include "host/records.h"

#include <memory>
#include <span>

namespace Project {

// What a selector means for the life of the plug-in's object.
enum class Phase {
    About,     // an object of its own works on it
    Begin,     // makes the object unless it lives; a failure ends it
    Continue,  // needs the object
    Finish,    // ends it
};

// Filters, and likewise exports, run one at a time.
template <typename Plugin>
class SingleRun {
public:
    using Maker = std::unique_ptr<Plugin> (*)(int32_t index);

    // The phases stand in the order of the selectors.
    constexpr SingleRun(Maker make, std::span<const Phase> phases)
        : m_make(make)
        , m_phases(phases)
    {
    }

    // A selector that there isn't is no failure. No exception comes out.
    ResultCode Dispatch(int16_t selector, void* record, intptr_t* data, PluginIndex index) noexcept
    {
        if (selector < 0 || selector >= std::ssize(m_phases))
            return kNoError;
        const HostCall call;
        try {
            if (m_phases[selector] == Phase::About)
                return About(static_cast<AboutRecord*>(record), data, index);
            // Its dialog is open.
            if (m_plugin && m_plugin->IsAnswering())
                return kGeneralFailure;
            return Call(selector, static_cast<Record*>(record), data, index);
        } catch (...) {
            if (m_phases[selector] != Phase::About || !m_plugin)
                End();
            return kGeneralFailure;
        }
    }

private:
    using Record = typename Plugin::RecordType;

    // A run that goes on doesn't notice.
    ResultCode About(AboutRecord* record, intptr_t* data, PluginIndex index)
    {
        Velmar::StartFramework();
        auto plugin = m_make(index);
        const ResultCode result = plugin ? plugin->About(record, data) : kGeneralFailure;
        plugin.reset();
        if (!m_plugin)
            HostCall::EndRun();
        return result;
    }

    ResultCode Call(int16_t selector, Record* record, intptr_t* data, PluginIndex index)
    {
        const Phase phase = m_phases[selector];
        const bool isOther = m_plugin && m_index != index;
        if (phase == Phase::Begin && (isOther || !m_plugin))
            Begin(index, record->propertyProcs);
        else if (isOther)
            return kNoError;

        ResultCode result = phase == Phase::Begin ? kGeneralFailure : kNoError;
        if (m_plugin) {
            m_plugin->MakeCurrent();  // other kinds of plug-ins may have been called since
            result = m_plugin->Call(selector, record, data);
        }
        if (phase == Phase::Finish || (phase == Phase::Begin && result))
            End();
        return result;
    }

    // Takes the place of another plug-in that hasn't been finished.
    void Begin(PluginIndex index, const PropertyProcs* properties)
    {
        if (m_plugin)
            End();
        Velmar::StartFramework();
        m_plugin = m_make(index);
        m_index = index;
        if (!m_plugin)
            return;
        m_plugin->QueryHostDpiMode(properties);
        m_plugin->ReadHostUiProperties(properties);
    }

    void End()
    {
        m_plugin.reset();
        HostCall::EndRun();
    }

    Maker m_make;
    std::span<const Phase> m_phases;
    std::unique_ptr<Plugin> m_plugin;
    PluginIndex m_index = {};
};

}  // namespace Project
