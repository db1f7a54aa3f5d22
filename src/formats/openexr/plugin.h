#pragma once

#include "formats/common/plugin.h"
#include "formats/openexr/globals.h"

namespace Project {

// Reading and writing have a dialog each, with preferences of its own. Those also hold the last choice.
class PFormatOpenEXR : public PDescribedFormat<OpenEXRGlobals> {
public:
    PFormatOpenEXR();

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
