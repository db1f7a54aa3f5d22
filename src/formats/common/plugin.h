#pragma once

#include "foundation/text/string.h"
#include "host/frame/format.h"

namespace Project {

// What a format's frame asks for. The texts are localisation keys.
template <typename Globals>
struct FormatDescription {
    ResultCode (*main)(Globals& globals, int16_t selector);
    const char* preferenceFile;
    const char* registryPath;  // the host's version and name are appended
};

// The plug-in class of a format, filled in from its description, which must outlive it. Each document that
// the host works on has an object of its own, and so has globals of its own.
template <typename Globals>
class PDescribedFormat : public PFormat {
public:
    explicit PDescribedFormat(const FormatDescription<Globals>& description)
        : m_description(description)
    {
    }

    void GetPreferenceNames(CString& registryPath, CString& fileName) const override
    {
        registryPath = VersionedRegistryPath(m_description.registryPath);
        fileName = CString(m_description.preferenceFile);
    }
    void CallMain(int16_t selector, FormatRecord* record, intptr_t*, ResultCode* result) override
    {
        m_globals.record = record;
        *result = m_description.main(m_globals, selector);
    }
    void GiveUpRun() override
    {
        m_globals.run = {};
        m_globals.startedBy = 0;
    }

private:
    const FormatDescription<Globals>& m_description;
    Globals m_globals;
};

}  // namespace Project
