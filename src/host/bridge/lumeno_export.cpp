#include "host/bridge/lumeno_export.h"

#include "host/bridge/window_names.h"
#include "host/selectors.h"

namespace Velmar {

void CLumenoExport::PrepareSelector(int16_t selector)
{
    if (selector == kExport_Start)
        SetUpMemoryCache();
}

CPointI CLumenoExport::GetImageSize() const
{
    if (!GetRecord())
        return {};
    if (UsesBigDocument())
        return {GetRecord()->imageWidth32, GetRecord()->imageHeight32};
    return {GetRecord()->imageWidth, GetRecord()->imageHeight};
}

double CLumenoExport::GetHorizontalResolution() const
{
    return GetRecord() ? FixedToDouble(GetRecord()->hRes) : 0;
}

double CLumenoExport::GetVerticalResolution() const
{
    return GetRecord() ? FixedToDouble(GetRecord()->vRes) : 0;
}

const wchar_t* CLumenoExport::GetWindowClassName(uint32_t windowKind) const
{
    static const WindowClassNames names(L"QXExport");
    return names[windowKind];
}

FourCharCode CLumenoExport::GetWindowKindCode(uint32_t viewKind) const
{
    return KindCodeOf({"ExWi"_4cc, "ExVw"_4cc, "ExCo"_4cc, "ExRp"_4cc, "ExCb"_4cc}, viewKind);
}

}  // namespace Velmar
