#include "imaging/walk/pixmap_walker.h"

namespace Velmar {

bool CPixmapWalker::AddDestination(CPixmap& pixmap, const CRectI& rect, PlaneRange planes)
{
    return Add(pixmap, rect, planes, true);
}

bool CPixmapWalker::AddSource(const CPixmap& pixmap, const CRectI& rect, PlaneRange planes)
{
    return Add(pixmap, rect, planes, false);
}

bool CPixmapWalker::Add(const CPixmap& pixmap, const CRectI& rect, PlaneRange planes, bool isWritten)
{
    CPixmapWalk walk(pixmap, rect, planes);
    if (!walk.HasTiles())
        return false;
    const CRectI& part = walk.GetRect();
    if (!m_walks.empty()) {
        const Walk& first = m_walks.front();
        if (RectWidth(part) != RectWidth(first.rect) || RectHeight(part) != RectHeight(first.rect) ||
            walk.GetBuffer().GetPlaneCount() < first.walk.GetBuffer().GetPlaneCount())
            return false;
    }
    m_walks.push_back({std::move(walk), part, isWritten});
    return true;
}

bool CPixmapWalker::Run(const Kernel& kernel)
{
    if (m_walks.empty())
        return true;
    const CRectI& rect = m_walks.front().rect;
    return RunWithin(0, {0, 0, RectWidth(rect), RectHeight(rect)}, kernel);
}

// Every image's tiles divide what the ones before it have left in one piece. Parts are relative to the
// rectangles.
bool CPixmapWalker::RunWithin(size_t index, const CRectI& part, const Kernel& kernel)
{
    if (index == m_walks.size())
        return RunPiece(part, kernel);
    auto& [walk, rect, isWritten] = m_walks[index];
    walk.SetRect(MoveRect(part, rect.left, rect.top));
    while (walk.NextTile()) {
        if (!RunWithin(index + 1, MoveRect(walk.GetPiece(), -rect.left, -rect.top), kernel)) {
            walk.Release();
            return false;
        }
    }
    return true;
}

bool CPixmapWalker::RunPiece(const CRectI& part, const Kernel& kernel)
{
    for (auto& [walk, rect, isWritten] : m_walks)
        walk.SetPiece(MoveRect(part, rect.left, rect.top));
    const bool goesOn = kernel(*this);
    for (auto& [walk, rect, isWritten] : m_walks) {
        if (isWritten)
            walk.FlagWritten();
    }
    return goesOn;
}

}  // namespace Velmar
