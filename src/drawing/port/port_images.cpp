#include "drawing/port/device_drawing.h"
#include "drawing/scale/pixel_rounding.h"
#include "drawing/scale/temporary_matrix.h"
#include "drawing/theme/scratch_images.h"
#include "imaging/kernels/blend.h"
#include "imaging/kernels/convert.h"
#include "imaging/picture/picture.h"
#include "imaging/scale/pixmap_scaler.h"

namespace Velmar {

namespace {

// How images with one to four planes get on their way to the screen.
struct PixmapConversion {
    ScratchImage scratch;
    void (*convert)(const CBasicPixmap&, CBasicPixmap&, const CRectI&, const CRectI&);
    bool hasAlpha;
};

constexpr PixmapConversion kConversions[] = {
    {ScratchImage::GreyPictures, PixInvertPlane8, false},
    {ScratchImage::Pictures, PixBlendPlane8, true},
    {ScratchImage::Pictures, PixPlanesToBGRA, false},
    {ScratchImage::Pictures, PixBlendPlanesToBGRA, true},
};

CRectI ToPixels(const CRectD& rect, double scale)
{
    return ToIntRect(ScaleRoundRect(rect, scale));
}

void PutOnScreen(HDC dc, const CImage& image, const CRectI& rect, bool hasAlpha)
{
    const BLENDFUNCTION blend{AC_SRC_OVER, 0, 255, static_cast<BYTE>(hasAlpha ? AC_SRC_ALPHA : 0)};
    const int width = RectWidth(rect);
    const int height = RectHeight(rect);
    AlphaBlend(dc, rect.left, rect.top, width, height, image.GetDC(), rect.left, rect.top, width, height,
               blend);
}

const CPixmap* ChoosePixmap(const CPicture& picture, float scale)
{
    const CPixmap* pixmap = picture.GetPixmap(scale > 1 ? CPicture::kDouble : CPicture::kNormal);
    return pixmap ? pixmap : picture.GetPixmap(CPicture::kDouble);
}

void CopyPixels(HDC destination, const CRectI& to, HDC source, const CRectI& from)
{
    const bool shrinks = RectWidth(from) > RectWidth(to) || RectHeight(from) > RectHeight(to);
    SetStretchBltMode(destination, shrinks ? HALFTONE : BLACKONWHITE);
    StretchBlt(destination, to.left, to.top, RectWidth(to), RectHeight(to), source, from.left, from.top,
               RectWidth(from), RectHeight(from), SRCCOPY);
}

}  // namespace

void CSystemPort::DrawIcon(HICON icon, const CRectD& rect)
{
    const CRectI place = ToIntRect(rect);
    if (icon)
        DrawIconEx(PrepareDC(), place.left, place.top, icon, RectWidth(place), RectHeight(place), 0, nullptr,
                   DI_NORMAL);
}

void CSystemPort::DrawPixmap(const CPixmap& pixmap, const CRectD& rect)
{
    const CRectI pixels = ToPixels(rect, GetScaleFactor());
    const int32_t planeCount = pixmap.GetPlaneCount();
    if (IsEmptyRect(pixels) || planeCount < 1 || planeCount > 4)
        return;
    CMemoryPixmap scaled(pixels, 8, planeCount);
    PixScalePixmap(scaled, pixmap, kSample_UInt8);

    const PixmapConversion& conversion = kConversions[planeCount - 1];
    CImage& image = GetScratchImage(conversion.scratch, pixels);
    conversion.convert(scaled, image.GetPixmap(), pixels, pixels);
    const HDC dc = PrepareDC();
    const stSetTemporaryGDIMatrix inPixels(dc);
    PutOnScreen(dc, image, pixels, conversion.hasAlpha);
}

void CSystemPort::DrawPicture(const CPicture& picture, const CRectD& rect)
{
    if (const CPixmap* pixmap = ChoosePixmap(picture, GetScaleFactor()))
        DrawPixmap(*pixmap, rect);
}

void CSystemPort::DrawPictureAt(const CPicture& picture, const CPointD& point, double fx, double fy)
{
    DrawPicture(picture, AnchoredRect(point, picture.GetWidth(), picture.GetHeight(), fx, fy));
}

void CSystemPort::DrawPictureMask(const CPicture& picture, const CRectD& rect, const CBrush& brush)
{
    const float scale = GetScaleFactor();
    const CPixmap* pixmap = ChoosePixmap(picture, scale);
    const CRectI pixels = ToPixels(rect, scale);
    if (!pixmap || IsEmptyRect(pixels))
        return;
    CMemoryPixmap alpha(pixels, 8, 1);
    PixScalePixmap(alpha, *pixmap, kSample_UInt8, {}, {pixmap->GetPlaneCount() - 1, 1});

    CImage& image = GetScratchImage(ScratchImage::Pictures, pixels);
    image.DrawRect(ToDoubleRect(pixels), &brush);
    PixApplyAlphaPlane(alpha, image.GetPixmap(), pixels, pixels);
    const HDC dc = PrepareDC();
    const stSetTemporaryGDIMatrix inPixels(dc);
    PutOnScreen(dc, image, pixels, true);
}

void CSystemPort::Scroll(const CRectD& rect, double dx, double dy, CBRVRegion& exposed)
{
    const CPointD origin = GetOrigin();
    const CDeviceDrawing device(*this);
    const RECT pixels = device.RoundRect(rect);
    const CPointD distance = RoundPointToPixels({dx, dy}, device.GetScale());
    const CGdiRegion region(CreateRectRgn(0, 0, 0, 0));
    ScrollDC(device.GetDC(), TruncateToInt32(distance.x), TruncateToInt32(distance.y), &pixels, &pixels,
             region.get(), nullptr);
    // The system's regions count from the top left corner of the port.
    exposed.FromHRGN(region.get(), device.GetScale());
    exposed.Offset(origin);
}

void CSystemPort::CopyFromPort(CSystemPort& source, const CRectD& from, const CRectD& to)
{
    const CPointD origin = GetOrigin();
    const CRectD toInPort{to.left - origin.x, to.top - origin.y, to.right - origin.x, to.bottom - origin.y};
    const CRectI toPixels = ToPixels(toInPort, GetScaleFactor());
    const CRectI fromPixels = ToPixels(from, source.GetScaleFactor());
    PrepareDC();
    const stSetTemporaryGDIMatrix sourceInPixels(source.GetDC());
    const stSetTemporaryGDIMatrix inPixels(*this);
    CopyPixels(GetDC(), toPixels, source.GetDC(), fromPixels);
}

}  // namespace Velmar
