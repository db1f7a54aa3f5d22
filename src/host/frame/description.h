#pragma once
// What every plug-in says of itself: its plugin.cpp describes it, and enters the class that is made from the
// description.
//
//     constexpr PluginDescription<TwirlGlobals> description = {
//         .main = TwirlMain,
//         .processName = "$$$/TwirlFilter/Process/Name=Twirl",
//         .preferenceFile = "$$$/TwirlFilter/Prefs/FileName=Twirl Filter Prefs.qxp",
//         .registryPath = "$$$/private/TwirlFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LTwirl Filter^L",
//     };
//
//     const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Twirl);
//
// A format has a PDescribedFormat. Who does something else derives a class of his own.

#include "foundation/text/string.h"
#include "host/frame/preferences.h"
#include "host/records.h"

#include <type_traits>

namespace Project {

// The texts are localisation keys.
template <typename PluginGlobals>
struct PluginDescription {
    using Globals = PluginGlobals;

    ResultCode (*main)(Globals& globals, int16_t selector);
    const char* processName = nullptr;  // null for the one of all plug-ins
    const char* preferenceFile;
    const char* registryPath;       // the host's version and name are appended
    bool usesWholePreview = false;  // of a filter: see PFilter
};

template <typename Frame, const auto& kDescription>
class PDescribedPlugin : public Frame {
public:
    using Globals = typename std::remove_cvref_t<decltype(kDescription)>::Globals;

    void GetProcessName(Velmar::CString& name) const override
    {
        Frame::GetProcessName(name);
        if (kDescription.processName)
            name = kDescription.processName;
    }
    void GetPreferenceNames(Velmar::CString& registryPath, Velmar::CString& fileName) const override
    {
        registryPath = VersionedRegistryPath(kDescription.registryPath);
        fileName = kDescription.preferenceFile;
    }

protected:
    static ResultCode CallMainWith(Globals& globals, int16_t selector, typename Frame::RecordType* record)
    {
        globals.record = record;
        return kDescription.main(globals, selector);
    }
};

}  // namespace Project
