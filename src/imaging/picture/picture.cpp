/*
 * Loads, sizes and recolours a picture held as up to two shared images, one for each resolution.
 * Loading by name or id empties the picture, decodes what the resources have for each resolution
 * and then looks up the hot spot. Loading from a file replaces a single image and leaves the other
 * and the hot spot alone. Both colour changes go through ChangeImages, which gives this picture
 * pixels of its own before they are written.
 */
#include "imaging/picture/picture.h"

#include "foundation/error/exception.h"
#include "foundation/files/entries.h"
#include "foundation/files/file_container.h"
#include "imaging/kernels/blend.h"
#include "imaging/png/png_decoder.h"
#include "imaging/resources/resource_data_provider.h"
#include "imaging/resources/resource_loader.h"

namespace Velmar {

namespace {

// Alpha is the last plane behind one or three colour planes, so 2 or 4 planes have it and 1 or 3
// don't.
bool HasAlpha(const CMemoryPixmap& pixmap)
{
    return pixmap.GetPlaneCount() % 2 == 0;
}

}  // namespace

CPicture::CPicture(std::unique_ptr<CMemoryPixmap> normal, std::unique_ptr<CMemoryPixmap> high)
    : m_images{std::move(normal), std::move(high)}
{
}

template <class Load>
bool CPicture::SetImages(const char* type, Load load)
{
    // Drops only this picture's pointers, so copies keep their images. If decoding throws later,
    // the former images are already gone.
    Detach();
    const char* normalType = CResourceDataProvider::ToNormalType(type);
    // Indexed by Resolution. A type without a normal counterpart stands for itself; one without a
    // high counterpart leaves a null, which the loop skips.
    const char* types[] = {normalType ? normalType : type, CResourceDataProvider::ToHighType(type)};
    for (Resolution resolution : {kNormal, kDouble}) {
        CMemoryBlock data;
        if (!types[resolution] || !load(data, types[resolution]))
            continue;
        CBlockContainer container(data);
        m_images[resolution] = CPNGDecoder().DecodeFromStart(container);
    }
    // A double image found alone stays in the picture, but the answer is still false.
    return m_images[kNormal] != nullptr;
}

bool CPicture::SetFromName(const char* type, const char* name)
{
    if (!name) {
        Detach();
        return false;
    }
    const bool isFound = SetImages(type, [&](CBlock& data, const char* imageType) {
        return LoadResourceByName(GetResourceModule(), data, imageType, name);
    });
    // Has to follow SetImages, whose Detach clears the hot spot. It is looked up under the type as
    // given, and is the origin when there is none.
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

bool CPicture::LoadFromFile(const CFile& file, Resolution resolution)
{
    try {
        CFileContainer container(file, kOpen_Read);
        // Decoded into a local first, so that a failure leaves the present image in place.
        std::shared_ptr<CMemoryPixmap> image = CPNGDecoder().DecodeFromStart(container);
        if (!image)
            return false;
        m_images[resolution] = std::move(image);
        return true;
    } catch (const CException&) {
        return false;
    }
}

bool CPicture::LoadFromPath(const CString& path, Resolution resolution)
{
    CFile file;
    return CVolEntry::SetFromPath(path, file, false) && LoadFromFile(file, resolution);
}

CPointI CPicture::GetSize() const
{
    if (m_images[kNormal])
        return m_images[kNormal]->GetSize();
    if (!m_images[kDouble])
        return {};
    // Without a normal image the size is half the double one, rounded down: 33 by 20 pixels count
    // as 16 by 10 units.
    const CPointI size = m_images[kDouble]->GetSize();
    return {size.x / 2, size.y / 2};
}

const CBasicPixmap* CPicture::GetPixmap(Resolution resolution) const
{
    const bool isDouble = resolution == kDouble && m_images[kDouble];
    return m_images[isDouble ? kDouble : kNormal].get();
}

template <class Change>
void CPicture::ChangeImages(Change change)
{
    for (std::shared_ptr<CMemoryPixmap>& image : m_images) {
        if (!image)
            continue;
        // Another owner still shows these pixels, so the change goes to a private copy. The count
        // can be relied on only while no other thread copies or drops the picture.
        if (image.use_count() > 1)
            image = std::make_shared<CMemoryPixmap>(*image);
        change(*image);
    }
}

void CPicture::MakeFaded(double factor)
{
    // A factor of 0.4 gives level 102. The clamp comes before the cast, because converting a
    // double outside the range of uint8_t is undefined.
    const auto level = static_cast<uint8_t>(std::clamp(RoundHalfAwayFromZero(factor * 255), 0.0, 255.0));
    ChangeImages([&](CMemoryPixmap& image) {
        if (HasAlpha(image))
            PixApplyTableRow(image.GetPixelBuffer(0, 0, 0, 0, {image.GetPlaneCount() - 1, 1}), level);
    });
}

void CPicture::ScaleColour(double factor)
{
    uint8_t table[256];
    // With a factor of 1.5, sample 100 becomes 150 and sample 200, at 300.5, is held at 255.
    for (int i = 0; i < 256; ++i)
        table[i] = static_cast<uint8_t>(std::clamp(i * factor + 0.5, 0.0, 255.0));
    ChangeImages([&](CMemoryPixmap& image) {
        // Leaves alpha out: 4 planes give the range {0, 3}. The zero width and height below stand
        // for the whole image.
        const int32_t colourCount = image.GetPlaneCount() - (HasAlpha(image) ? 1 : 0);
        PixApplyTable(image.GetPixelBuffer(0, 0, 0, 0, {0, colourCount}), table);
    });
}

}  // namespace Velmar
