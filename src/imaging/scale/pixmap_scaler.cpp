#include "imaging/scale/pixmap_scaler.h"

#include "imaging/scale/resample.h"
#include "imaging/walk/rect_walk.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr int32_t kCellSize = 128;

int32_t GetDepth(SampleKind kind)
{
    return kind == kSample_UInt8 ? 8 : kind == kSample_UInt16 ? 16 : 32;
}

// The power of two that brings a part's source down to about a cell's size.
int32_t GetSubdivision(int32_t size, int32_t sourceSize)
{
    const double ratio = static_cast<double>(sourceSize) / size;
    int32_t subdivision = 1;
    while (ratio > subdivision && subdivision < kCellSize)
        subdivision *= 2;
    return subdivision;
}

}  // namespace

void CPixmapScaler::SetPixmaps(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                               const CRectI& sourceRect, PlaneRange destinationPlanes,
                               PlaneRange sourcePlanes)
{
    Reset();
    m_destination = &destination;
    m_source = &source;
    m_destinationPlanes = destinationPlanes.CutTo(destination.GetPlaneCount());
    m_sourcePlanes = sourcePlanes.CutTo(source.GetPlaneCount());
    if (!CanScale(destinationRect, sourceRect))
        return;
    SetAxes(destinationRect, sourceRect);
    SetCellSize(destinationRect, kCellSize, kCellSize);
    m_xSubdivision = GetSubdivision(RectWidth(destinationRect), RectWidth(sourceRect));
    m_ySubdivision = GetSubdivision(RectHeight(destinationRect), RectHeight(sourceRect));
    m_stepCount = m_xSubdivision * m_ySubdivision;
}

void CPixmapScaler::SetWholePixmaps(CPixmap& destination, const CPixmap& source, PlaneRange destinationPlanes,
                                    PlaneRange sourcePlanes)
{
    SetPixmaps(destination, source, destination.GetBounds(), source.GetBounds(), destinationPlanes,
               sourcePlanes);
}

void CPixmapScaler::SetAxes(const CRectI& destinationRect, const CRectI& sourceRect)
{
    m_columns = ScaleAxis(destinationRect.left, destinationRect.right, sourceRect.left, sourceRect.right);
    m_rows = ScaleAxis(destinationRect.top, destinationRect.bottom, sourceRect.top, sourceRect.bottom);
}

void CPixmapScaler::Reset()
{
    CPixProcess::Reset();
    m_stepCount = 0;
}

bool CPixmapScaler::CanScale(const CRectI& destinationRect, const CRectI& sourceRect) const
{
    return !IsEmptyRect(destinationRect) && !IsEmptyRect(sourceRect) &&
           RectContains(m_destination->GetBounds(), destinationRect) &&
           RectContains(m_source->GetBounds(), sourceRect) &&
           m_destination->GetDepth() == GetDepth(m_sampleKind) &&
           m_source->GetDepth() == GetDepth(m_sampleKind) &&
           m_sourcePlanes.count >= m_destinationPlanes.count;
}

CRectI CPixmapScaler::MapToSource(const CRectI& destinationRect) const
{
    return {m_columns.GetFirstSource(destinationRect.left), m_rows.GetFirstSource(destinationRect.top),
            m_columns.GetLastSource(destinationRect.right - 1) + 1,
            m_rows.GetLastSource(destinationRect.bottom - 1) + 1};
}

void CPixmapScaler::DoStep(int32_t column, int32_t row, uint32_t step)
{
    const CRectI cell = GetCellRect(column, row);
    const int32_t width = kCellSize / m_xSubdivision;
    const int32_t height = kCellSize / m_ySubdivision;
    const int32_t left = cell.left + static_cast<int32_t>(step) % m_xSubdivision * width;
    const int32_t top = cell.top + static_cast<int32_t>(step) / m_xSubdivision * height;
    const CRectI part = IntersectRects({left, top, left + width, top + height}, cell);
    if (!IsEmptyRect(part))
        ResampleRect(part);
}

void CPixmapScaler::ScaleAtOnce()
{
    ScaleInBands(GetBounds());
}

void CPixmapScaler::ScalePart(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect)
{
    const CRectI part = IntersectRects(destination.GetBounds(), destinationRect);
    SetPixmaps(destination, source, part, source.GetBounds());
    if (IsEmpty())
        return;
    SetAxes(destinationRect, source.GetBounds());
    ScaleInBands(part);
    Reset();  // its steps are others
}

void CPixmapScaler::ScaleInBands(const CRectI& bounds)
{
    if (IsEmptyRect(bounds))
        return;
    const CRectI source = MapToSource(bounds);
    // So much at a time that it stays in the processor's cache, and whole rows where they aren't very long.
    constexpr int64_t kRows = 128;
    constexpr int64_t kSamples = 1 << 20;
    const int64_t rowsOfOne = RectHeight(source) / RectHeight(bounds) + 1;
    const int64_t columnsOfOne = RectWidth(source) / RectWidth(bounds) + 1;
    const auto height = static_cast<int32_t>(
        std::clamp<int64_t>(kRows * RectHeight(bounds) / RectHeight(source), 1, RectHeight(bounds)));
    const auto width =
        static_cast<int32_t>(std::max<int64_t>(kSamples / std::max(kRows, rowsOfOne) / columnsOfOne, 1));
    for (int32_t top = bounds.top; top < bounds.bottom; top += height) {
        for (int32_t left = bounds.left; left < bounds.right; left += width)
            ResampleRect(IntersectRects({left, top, left + width, top + height}, bounds));
    }
}

void CPixmapScaler::ResampleRect(const CRectI& rect)
{
    CRectWalk destination(*m_destination, rect, m_destinationPlanes);
    const CRectWalk source(*m_source, MapToSource(rect), m_sourcePlanes);
    switch (m_sampleKind) {
    case kSample_UInt8:
        ResampleBuffer<uint8_t>(destination.GetBuffer(), source.GetBuffer(), m_columns, m_rows, m_space);
        break;
    case kSample_UInt16:
        ResampleBuffer<uint16_t>(destination.GetBuffer(), source.GetBuffer(), m_columns, m_rows, m_space);
        break;
    case kSample_Float:
        ResampleBuffer<float>(destination.GetBuffer(), source.GetBuffer(), m_columns, m_rows, m_space);
        break;
    }
    destination.MarkWritten();
    destination.Flush();
}

void PixScaleRect(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                  const CRectI& sourceRect, SampleKind sampleKind, PlaneRange destinationPlanes,
                  PlaneRange sourcePlanes)
{
    CPixmapScaler scaler(sampleKind);
    scaler.SetPixmaps(destination, source, destinationRect, sourceRect, destinationPlanes, sourcePlanes);
    scaler.ScaleAtOnce();
}

void PixScalePixmap(CPixmap& destination, const CPixmap& source, SampleKind sampleKind,
                    PlaneRange destinationPlanes, PlaneRange sourcePlanes)
{
    PixScaleRect(destination, source, destination.GetBounds(), source.GetBounds(), sampleKind,
                 destinationPlanes, sourcePlanes);
}

}  // namespace Velmar
