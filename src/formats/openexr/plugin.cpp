#include "formats/openexr/plugin.h"

#include "foundation/text/string.h"

#include <ImfHeader.h>
#include <ImfThreading.h>

namespace Project {

namespace {

constexpr char kReadPreferenceFile[] = "$$$/PFormatOpenEXR/Prefs/OpenFileName=OpenEXR Format Open Prefs.qxp";

constexpr FourCharCode kSignature = "OpnE"_4cc;
constexpr FourCharCode kAlphaIsTransparency = "aAsT"_4cc;
constexpr FourCharCode kCompression = "cmpT"_4cc;

const FormatEntry<PFormatOpenEXR> entry(kPlugin_OpenEXR);

// By itself, the library makes its tables and its pool of threads for the first file. When memory runs out on
// the way, it refuses all later files or waits for ever. While the module loads, there is enough.
[[maybe_unused]] const bool isLibraryReady = [] {
    Imf::staticInitialize();
    Imf::setGlobalThreadCount(0);
    return true;
}();

}  // namespace

void PFormatOpenEXR::ResetPreferences(OpenEXRTask task)
{
    ForgetPreferences();
    m_task = task;
}

void PFormatOpenEXR::GetPreferenceNames(CString& registryPath, CString& fileName) const
{
    PDescribedFormat::GetPreferenceNames(registryPath, fileName);
    if (IsReading())
        fileName = CString(kReadPreferenceFile);
}

void PFormatOpenEXR::ReadExtraPreferences(Velmar::CMemoryContainer& blob)
{
    if (!ReadPreferenceChunk(blob, kSignature, IsReading() ? kAlphaIsTransparency : kCompression))
        return;
    if (IsReading())
        SetOpenEXROptionByte(blob.ReadBoolean8());
    else
        SetOpenEXROptionValue(blob.ReadSInt32());
}

void PFormatOpenEXR::WriteExtraPreferences(Velmar::CMemoryContainer& blob)
{
    Velmar::CMemoryContainer choice;
    if (IsReading())
        choice.WriteBoolean8(GetOpenEXROptionByte());
    else
        choice.WriteSInt32(GetOpenEXROptionValue());
    WritePreferenceChunk(blob, choice, kSignature, IsReading() ? kAlphaIsTransparency : kCompression);
}

}  // namespace Project
