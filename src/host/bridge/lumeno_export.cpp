#include "host/bridge/lumeno_export.h"

#include "host/bridge/window_names.h"
#include "host/image_modes.h"
#include "host/selectors.h"

#include <algorithm>

namespace Velmar {

void CLumenoExport::PrepareSelector(int16_t selector)
{
    if (selector == kExport_Prepare)
        PrepareMemory();
    else if (selector == kExport_Start)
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

int32_t CLumenoExport::GetBytesPerPixel() const
{
    return GetRecord() ? GetImageModeInfo(GetRecord()->imageMode).GetBitsPerPixel() / 8 : 0;
}

int32_t CLumenoExport::GetBytesPerChannel() const
{
    return GetRecord() ? GetImageModeInfo(GetRecord()->imageMode).bitsPerChannel / 8 : 0;
}

bool CLumenoExport::HasModeOf(std::initializer_list<ImageMode> modes) const
{
    return GetRecord() && std::ranges::find(modes, GetRecord()->imageMode) != modes.end();
}

bool CLumenoExport::IsSupportedMode() const
{
    return HasModeOf({kMode_Bitmap, kMode_GrayScale, kMode_IndexedColor, kMode_RGBColor, kMode_Multichannel,
                      kMode_Duotone});
}

bool CLumenoExport::IsGrayMode() const
{
    return HasModeOf({kMode_Bitmap, kMode_GrayScale, kMode_Multichannel, kMode_Duotone, kMode_Gray16,
                      kMode_DeepMultichannel, kMode_Duotone16});
}

bool CLumenoExport::IsColorMode() const
{
    return HasModeOf({kMode_IndexedColor, kMode_RGBColor, kMode_CMYKColor, kMode_HSLColor, kMode_HSBColor,
                      kMode_LabColor, kMode_RGB48, kMode_Lab48, kMode_CMYK64});
}

void CLumenoExport::DisplayPixelsInMode(const CBasicPixmap& image, bool isMasked, CSystemPort& port,
                                        const CPointD& corner) const
{
    if (GetRecord())
        DisplayPixels(image, GetRecord()->imageMode, isMasked, port, corner);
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
