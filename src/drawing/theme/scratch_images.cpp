/*
 * Lends out shared working images, one for each use, made when first asked for and set up anew for
 * the rectangle of each call.
 */
#include "drawing/theme/scratch_images.h"

#include "drawing/scale/temporary_matrix.h"
#include "foundation/error/service.h"

namespace Velmar {

namespace {

// Kept until the run ends.
struct ScratchImages {
    std::unique_ptr<CImage> images[5];
};

}  // namespace

CImage& GetScratchImage(ScratchImage use, const CRectI& rect)
{
    auto& image = CServiceT<ScratchImages>::Instance()->images[static_cast<int>(use)];
    const int32_t width = std::max(128, RectWidth(rect) + 4);
    const int32_t height = std::max(128, RectHeight(rect) + 4);
    if (!image) {
        const bool isGrey = use == ScratchImage::GreyPictures;
        image = std::make_unique<CImage>(isGrey ? ImageColours::Grey : ImageColours::Display, width, height);
    }
    const CPointI size = image->GetPixmap().GetSize();
    // Each side only ever grows: a 300 by 50 rectangle makes the image 304 by 128, and a later one
    // of 50 by 300 makes it 304 by 304.
    if (width > size.x || height > size.y)
        image->SetSize(std::max<int32_t>(width, size.x), std::max<int32_t>(height, size.y));

    const stSetTemporaryGDIMatrix inPixels(image->GetDC());
    // With its origin at the rectangle's corner, the image is drawn on in the rectangle's own
    // coordinates.
    image->SetOrigin(PointFromIntPoint({rect.left, rect.top}));
    image->SetClipRegion(CBRVRegion(ToDoubleRect(rect)));
    return *image;
}

}  // namespace Velmar
