#pragma once

#include "filters/common/main.h"
#include "host/frame/filter.h"

namespace Project {

// What a filter's frame asks for. The texts are localisation keys.
struct FilterDescription {
    int32_t (*main)(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result);
    const char* processName;
    const char* preferenceFile;
    const char* registryPath;  // the host's version and name are appended
    bool usesWholePreview = false;
    // Null in filters that don't care for the preview mode.
    FilterGlobals* (*currentGlobals)() = nullptr;
};

// The plug-in class of a filter, filled in from its description, which must outlive it.
class PDescribedFilter : public PFilter {
public:
    explicit PDescribedFilter(const FilterDescription& description)
        : m_description(description)
    {
    }

    void GetProcessName(CString& name) const override;
    void GetPreferenceNames(CString& registryPath, CString& fileName) const override;
    void CallMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result) override;
    bool UsesWholePreview() const override { return m_description.usesWholePreview; }
    bool IsPreviewMode() const override;
    void SetPreviewMode(bool isPreview) override;

private:
    FilterGlobals* CurrentGlobals() const;

    const FilterDescription& m_description;
};

}  // namespace Project
