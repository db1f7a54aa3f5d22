#include "host/bridge/lumeno_export.h"

#include "host/bridge/window_names.h"
#include "host/selectors.h"

namespace Velmar {

void CLumenoExport::PrepareSelector(int16_t selector)
{
    if (selector == kExport_Start)
        SetUpMemoryCache();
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
