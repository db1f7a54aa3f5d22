#include "imaging/walk/rect_walk.h"

#include "imaging/kernels/copy.h"

#include <utility>

namespace Velmar {

CRectWalk::CRectWalk(CPixmap& pixmap, const CRectI& rect, PlaneRange planes, BorderMode borderMode,
                     const void* borderValues)
    : CRectWalk(pixmap, &pixmap, rect, planes, borderMode, borderValues)
{
}

CRectWalk::CRectWalk(const CPixmap& pixmap, const CRectI& rect, PlaneRange planes, BorderMode borderMode,
                     const void* borderValues)
    : CRectWalk(pixmap, nullptr, rect, planes, borderMode, borderValues)
{
}

CRectWalk::CRectWalk(const CPixmap& pixmap, CPixmap* destination, const CRectI& rect, PlaneRange planes,
                     BorderMode borderMode, const void* borderValues)
    : m_pixmap(pixmap)
    , m_destination(destination)
    , m_planes(planes.CutTo(pixmap.GetPlaneCount()))
    , m_borderMode(borderMode)
    , m_borderValues(borderValues)
    , m_walk(pixmap, {}, planes)
    , m_copy(pixmap.GetDepth(), 0, 0, m_planes.count)
{
    SetRect(rect);
}

void CRectWalk::SetRect(const CRectI& rect)
{
    if (rect == m_rect)
        return;
    Flush();
    if (IsEmptyRect(rect))
        return Close();
    m_rect = rect;
    try {
        Present();
    } catch (...) {
        Close();
        throw;
    }
}

void CRectWalk::Present()
{
    m_walk.SetRect(m_rect);
    m_isCopy = m_walk.IsTiled() || m_walk.GetRect() != m_rect;
    if (m_isCopy)
        return PresentCopy();
    m_walk.NextTile();
    m_buffer = m_walk.GetBuffer();
}

void CRectWalk::PresentCopy()
{
    m_copy.SetBounds(m_rect);
    m_buffer = m_copy.GetWholePixelBuffer();
    const CRectI& inside = m_walk.GetRect();
    PixCopyRect(m_copy, m_pixmap, inside, inside, {}, m_planes);
    if (m_borderMode != kBorder_Undefined && inside != m_rect)
        FillMargins();
}

void CRectWalk::FillMargins()
{
    if (!m_walk.HasTiles())
        return PixFillPixmap(m_copy, m_borderValues);
    WithSampleType(m_pixmap.GetDepth(), [this](auto sample) {
        using Sample = decltype(sample);
        if (m_borderMode == kBorder_Values)
            PixFillMargins(m_buffer, m_rect, m_walk.GetRect(), static_cast<const Sample*>(m_borderValues));
        else
            PixExtendEdges<Sample>(m_buffer, m_rect, m_walk.GetRect());
    });
}

void CRectWalk::MarkWritten()
{
    if (m_isCopy)
        m_isWritten = true;
    else
        m_walk.FlagWritten();
}

void CRectWalk::Flush()
{
    if (std::exchange(m_isWritten, false) && m_destination)
        PixCopyRect(*m_destination, m_copy, m_walk.GetRect(), m_walk.GetRect(), m_planes);
}

void CRectWalk::Close()
{
    Flush();
    m_rect = {};
    m_buffer = {};
    m_walk.SetRect({});
    m_copy.SetSize(0, 0);
}

}  // namespace Velmar
