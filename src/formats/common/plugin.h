#pragma once

#include "host/frame/format.h"

namespace Project {

// What a format's frame asks for. The texts are localisation keys.
struct FormatDescription {
    int32_t (*main)(int16_t selector, FormatRecord* record, intptr_t* data, ResultCode* result);
    const char* preferenceFile;
    const char* registryPath;  // the host's version and name are appended
};

// The plug-in class of a format, filled in from its description, which must outlive it.
class PDescribedFormat : public PFormat {
public:
    explicit PDescribedFormat(const FormatDescription& description)
        : m_description(description)
    {
    }

    void GetPreferenceNames(CString& registryPath, CString& fileName) const override;
    void CallMain(int16_t selector, FormatRecord* record, intptr_t* data, ResultCode* result) override;

private:
    const FormatDescription& m_description;
};

}  // namespace Project
