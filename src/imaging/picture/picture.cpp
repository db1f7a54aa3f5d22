#include "imaging/picture/picture.h"

#include "foundation/stream/container.h"
#include "imaging/kernels/blend.h"
#include "imaging/png/png_decoder.h"
#include "imaging/resources/resource_data_provider.h"
#include "imaging/resources/resource_loader.h"

namespace Velmar {

namespace {

void FadePixmap(const CMemoryPixmap& pixmap, uint8_t factor)
{
    const int32_t planeCount = pixmap.GetPlaneCount();
    if (planeCount == 2 || planeCount == 4)
        PixApplyTableRow(pixmap.GetPixelBuffer(0, 0, 0, 0, {planeCount - 1, 1}), factor);
}

}  // namespace

template <class Load>
bool CPicture::SetImages(const char* type, Load load)
{
    Detach();
    const char* normalType = CResourceDataProvider::ToNormalType(type);
    const char* types[] = {normalType ? normalType : type, CResourceDataProvider::ToHighType(type)};
    for (Resolution resolution : {kNormal, kDouble}) {
        CMemoryBlock data;
        if (!types[resolution] || !load(data, types[resolution]))
            continue;
        CBlockContainer container(data);
        m_images[resolution] = CPNGDecoder().DecodeFromStart(container);
    }
    return m_images[kNormal] != nullptr;
}

bool CPicture::SetFromName(const char* type, const char* name)
{
    const bool isFound = SetImages(type, [&](CBlock& data, const char* imageType) {
        return LoadResourceByName(GetResourceModule(), data, imageType, name);
    });
    m_hotSpot = CResourceDataProvider::Instance().GetHotSpotByName(type, name).value_or(CPointI{});
    return isFound;
}

bool CPicture::SetFromId(const char* type, uint16_t id)
{
    const bool isFound = SetImages(type, [&](CBlock& data, const char* imageType) {
        return LoadResourceById(GetResourceModule(), data, imageType, id);
    });
    m_hotSpot = CResourceDataProvider::Instance().GetHotSpotById(type, id).value_or(CPointI{});
    return isFound;
}

CPointI CPicture::GetSize() const
{
    if (m_images[kNormal])
        return m_images[kNormal]->GetSize();
    if (!m_images[kDouble])
        return {};
    const CPointI size = m_images[kDouble]->GetSize();
    return {size.x / 2, size.y / 2};
}

const CBasicPixmap* CPicture::GetPixmap(Resolution resolution) const
{
    const bool isDouble = resolution == kDouble && m_images[kDouble];
    return m_images[isDouble ? kDouble : kNormal].get();
}

void CPicture::MakeFaded(double factor)
{
    const auto level = static_cast<uint8_t>(std::clamp(RoundHalfAwayFromZero(factor * 255), 0.0, 255.0));
    for (std::shared_ptr<CMemoryPixmap>& image : m_images) {
        if (!image)
            continue;
        if (image.use_count() > 1)
            image = std::make_shared<CMemoryPixmap>(*image);
        FadePixmap(*image, level);
    }
}

}  // namespace Velmar
