/*
 * Draws icons, bitmaps, pixmaps and pictures into a port, and moves pixels within a port or
 * between two. Pixmaps are first scaled to the device pixels they cover, converted in a shared
 * scratch image and blended from there; masks do the same with a brush for colour and one plane as
 * alpha. The device drawing has to live until the drawing call, because pixel coordinates only fit
 * the context while its scale is off.
 */
#include "drawing/paint/icon_holder.h"
#include "drawing/port/device_drawing.h"
#include "drawing/scale/pixel_rounding.h"
#include "drawing/theme/scratch_images.h"
#include "imaging/kernels/blend.h"
#include "imaging/kernels/convert.h"
#include "imaging/kernels/copy.h"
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

// Indexed by the number of planes less one, so the order matters. The entries for two and four
// planes are the ones with alpha.
constexpr PixmapConversion kConversions[] = {
    {ScratchImage::GreyPictures, PixInvertPlane8, false},
    {ScratchImage::Pictures, PixBlendPlane8, true},
    {ScratchImage::Pictures, PixPlanesToBGRA, false},
    {ScratchImage::Pictures, PixBlendPlanesToBGRA, true},
};

void PutOnScreen(HDC dc, const CImage& image, const CRectI& rect, bool hasAlpha)
{
    // Both sides use the same coordinates, so the image's origin must match the destination. With
    // alpha, AlphaBlend expects colours already multiplied by it; without, the constant 255 makes
    // the image opaque.
    const BLENDFUNCTION blend{AC_SRC_OVER, 0, 255, static_cast<BYTE>(hasAlpha ? AC_SRC_ALPHA : 0)};
    const int width = RectWidth(rect);
    const int height = RectHeight(rect);
    AlphaBlend(dc, rect.left, rect.top, width, height, image.GetDC(), rect.left, rect.top, width, height,
               blend);
}

const CPixmap* ChoosePixmap(const CPicture& picture, float scale)
{
    // A scale such as 1.25 already asks for the double size. Callers draw nothing when the result
    // is null.
    const CPixmap* pixmap = picture.GetPixmap(scale > 1 ? CPicture::kDouble : CPicture::kNormal);
    return pixmap ? pixmap : picture.GetPixmap(CPicture::kDouble);
}

void CopyPixels(HDC destination, const CRectI& to, HDC source, const CRectI& from)
{
    // Shrinking along one axis is enough for HALFTONE, which averages the pixels that fall
    // together, where BLACKONWHITE would combine them with AND. An enlargement has none to
    // combine.
    const bool shrinks = RectWidth(from) > RectWidth(to) || RectHeight(from) > RectHeight(to);
    SetStretchBltMode(destination, shrinks ? HALFTONE : BLACKONWHITE);
    StretchBlt(destination, to.left, to.top, RectWidth(to), RectHeight(to), source, from.left, from.top,
               RectWidth(from), RectHeight(from), SRCCOPY);
}

bool IsWholePixel(double pixels)
{
    // Leaves room for the inexact product of a distance and a scale: 2.0004 passes for 2, but 2.5
    // does not.
    return IsWithinTolerance(pixels, RoundToPixel(pixels), 1e-3);
}

}  // namespace

void CSystemPort::DrawIcon(HICON icon, const CRectD& rect)
{
    if (!icon)
        return;
    const CDeviceDrawing device(*this);
    const CRectI pixels = device.RoundRect(rect);
    DrawIconEx(PrepareDC(), pixels.left, pixels.top, icon, RectWidth(pixels), RectHeight(pixels), 0, nullptr,
               DI_NORMAL);
}

void CSystemPort::DrawIconAt(const CIconHolder& icon, const CPointD& point, double fx, double fy)
{
    const CPointI size = icon.GetSize();
    DrawIcon(icon.Get(), AnchoredRect(point, size.x, size.y, fx, fy));
}

void CSystemPort::DrawBitmap(HBITMAP bitmap, const CRectD& rect)
{
    const CPointI size = GetBitmapSize(bitmap);
    const CGdiDeviceContext source(CreateCompatibleDC(GetDC()));
    if (!source || size.x == 0)
        return;
    // A bitmap can be selected into only one context at a time, so it is taken out again below for
    // its owner to use.
    const HGDIOBJ former = SelectObject(source.get(), bitmap);
    const CDeviceDrawing device(*this);
    CopyPixels(PrepareDC(), device.RoundRect(rect), source.get(), {{0, 0, size.x, size.y}});
    SelectObject(source.get(), former);
}

void CSystemPort::DrawBitmapAt(const CBitmapHandle& bitmap, const CPointD& point, double fx, double fy)
{
    const CPointI size = GetBitmapSize(bitmap.Get());
    DrawBitmap(bitmap.Get(), AnchoredRect(point, size.x, size.y, fx, fy));
}

void CSystemPort::DrawPixmap(const CPixmap& pixmap, const CRectD& rect)
{
    const CDeviceDrawing device(*this);
    const CRectI whole = device.RoundRect(rect);
    // An enlarged image may be far larger than what shows of it.
    CRectI pixels{};
    // Asked for while the scale is off, so that the clip box is in pixels like the whole image.
    GetClipBox(device.GetDC(), &pixels);
    pixels = IntersectRects(pixels, whole);
    const int32_t planeCount = pixmap.GetPlaneCount();
    // Plane counts outside 1 to 4 have no entry in kConversions.
    if (IsEmptyRect(pixels) || planeCount < 1 || planeCount > 4)
        return;
    CMemoryPixmap scaled(pixels, 8, planeCount);
    // Only the visible pixels are computed, but the whole rectangle sets the ratio: of an image
    // 4000 pixels wide with 200 showing, 200 columns are made.
    CPixmapScaler(kSample_UInt8).ScalePart(scaled, pixmap, whole);

    const PixmapConversion& conversion = kConversions[planeCount - 1];
    CImage& image = GetScratchImage(conversion.scratch, pixels);
    conversion.convert(scaled, image.GetPixmap(), pixels, pixels);
    PutOnScreen(PrepareDC(), image, pixels, conversion.hasAlpha);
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

void CSystemPort::DrawPictureMask(const CPicture& picture, const CRectD& rect, const CBrush& brush,
                                  bool isInverted)
{
    if (const CPixmap* pixmap = ChoosePixmap(picture, GetScaleFactor()))
        DrawPixmapScaled(*pixmap, pixmap->GetBounds(), rect, brush, isInverted);
}

void CSystemPort::DrawPixmapScaled(const CPixmap& mask, const CRectI& source, const CRectD& rect,
                                   const CBrush& brush, bool isInverted)
{
    const CDeviceDrawing device(*this);
    const CRectI pixels = device.RoundRect(rect);
    if (IsEmptyRect(source) || IsEmptyRect(pixels))
        return;
    CMemoryPixmap alpha(pixels, 8, 1);
    // The last plane serves as the mask: number 3 of four, or number 0 when it is the only one.
    PixScaleRect(alpha, mask, pixels, source, kSample_UInt8, {}, {mask.GetPlaneCount() - 1, 1});
    if (isInverted)
        PixInvertPixmap(alpha);

    CImage& image = GetScratchImage(ScratchImage::Pictures, pixels);
    // The brush fills the full rectangle before the alpha cuts it to shape. GetPixmap flushes, so
    // the paint has reached the pixels by then.
    image.DrawRect(ToDoubleRect(pixels), &brush);
    PixApplyAlphaPlane(alpha, image.GetPixmap(), pixels, pixels);
    PutOnScreen(PrepareDC(), image, pixels, true);
}

void CSystemPort::Scroll(const CRectD& rect, double dx, double dy, CBRVRegion& exposed)
{
    // GetOrigin divides by the context's scale, so it is read before the device drawing takes that
    // away.
    const CPointD origin = GetOrigin();
    const CDeviceDrawing device(*this);
    const CPointD distance{dx * device.GetScale(), dy * device.GetScale()};
    // Pixels cannot move by a fraction. At scale 1.5 a distance of 2 is 3 pixels and scrolls, but
    // 1 is 1.5 pixels: nothing moves, and the whole rectangle is reported as exposed.
    if (!IsWholePixel(distance.x) || !IsWholePixel(distance.y)) {
        exposed.SetRect(rect);
        return;
    }
    const RECT pixels = device.RoundRect(rect);
    const CGdiRegion region(CreateRectRgn(0, 0, 0, 0));
    ScrollDC(device.GetDC(), TruncateToInt32(RoundToPixel(distance.x)),
             TruncateToInt32(RoundToPixel(distance.y)), &pixels, &pixels, region.get(), nullptr);
    // The system's regions count from the top left corner of the port.
    exposed.FromHRGN(region.get(), device.GetScale());
    exposed.Offset(origin);
}

void CSystemPort::CopyFromPort(CSystemPort& source, const CRectD& from, const CRectD& to)
{
    // Each device drawing ends with its own statement, so the scale is back before PrepareDC. The
    // two matrices below take it off both contexts for the copy.
    const CRectI toPixels = CDeviceDrawing(*this).RoundRect(to);
    const CRectI fromPixels = CDeviceDrawing(source).RoundRect(from);
    PrepareDC();
    const stSetTemporaryGDIMatrix sourceInPixels(source.GetDC());
    const stSetTemporaryGDIMatrix inPixels(GetDC());
    CopyPixels(GetDC(), toPixels, source.GetDC(), fromPixels);
}

void CSystemPort::CopyFromPortBuffered(CSystemPort& source, const CRectD& from, const CRectD& to)
{
    const CRectI pixels = CDeviceDrawing(*this).RoundRect(to);
    // The scaling happens in the scratch image, which has the target's size in pixels, so the
    // target itself is written by a copy of equal size.
    CImage& image = GetScratchImage(ScratchImage::Copies, pixels);
    image.CopyFromPort(source, from, ToDoubleRect(pixels));
    CopyFromPort(image, ToDoubleRect(pixels), to);
}

}  // namespace Velmar
