#pragma once

#include "formats/common/plugin.h"
#include "formats/openexr/globals.h"

namespace Project {

inline constexpr PluginDescription<OpenEXRGlobals> kOpenEXRDescription = {
    .main = OpenEXRMain,
    .preferenceFile = "$$$/PFormatOpenEXR/Prefs/WriteFileName=OpenEXR Format Write Prefs.qxp",
    .registryPath = "$$$/private/PFormatOpenEXR/Prefs/RegPath/Lumeno=Software^LTarvik^LOpen EXR Format^L",
};

// Reading and writing have a dialog each, with preferences of its own. Those also hold the last choice.
class PFormatOpenEXR : public PDescribedFormat<kOpenEXRDescription> {
public:
    // Before the task's dialog runs.
    void ResetPreferences(OpenEXRTask task);

    void GetPreferenceNames(CString& registryPath, CString& fileName) const override;

protected:
    void ReadExtraPreferences(Velmar::CMemoryContainer& blob) override;
    void WriteExtraPreferences(Velmar::CMemoryContainer& blob) override;

private:
    bool IsReading() const { return m_task == OpenEXRTask::Read; }

    OpenEXRTask m_task = OpenEXRTask::Write;
};

}  // namespace Project
