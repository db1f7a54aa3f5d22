#include "formats/openexr/plugin.h"

#include "foundation/text/string.h"

namespace Project {

namespace {

constexpr char kReadPreferenceFile[] = "$$$/PFormatOpenEXR/Prefs/OpenFileName=OpenEXR Format Open Prefs.qxp";

constexpr FourCharCode kSignature = "OpnE"_4cc;
constexpr FourCharCode kAlphaIsTransparency = "aAsT"_4cc;
constexpr FourCharCode kCompression = "cmpT"_4cc;

const FormatEntry<PFormatOpenEXR> entry(kPlugin_OpenEXR);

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
