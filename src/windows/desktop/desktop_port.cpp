/*
 * Gives a drawing port onto the screen for a rectangle that may start anywhere, translating
 * between the corner of that rectangle and the origin its base class keeps.
 */
#include "windows/desktop/desktop_port.h"

#include "foundation/error/exception.h"
#include "windows/desktop/desktop.h"

namespace Velmar {

namespace {

CDesktop& GetFreshDesktop()
{
    // Monitors may have changed since the last look, so they are read again before bounds or work
    // areas are taken.
    auto& desktop = *CDesktop::Instance();
    desktop.RefreshMonitors();
    return desktop;
}

}  // namespace

CDesktopPort::CDesktopPort()
    : CDesktopPort(GetFreshDesktop().GetMonitorsBounds())
{
}

CDesktopPort::CDesktopPort(const CRectD& bounds)
    : m_dc(CreateDCW(L"DISPLAY", nullptr, nullptr, nullptr))
    , m_bounds(bounds)
{
    OSThrowLastNull(m_dc.get());
    SetClipRegion(GetFreshDesktop().GetWorkAreasRegion());
}

CRectD CDesktopPort::GetContentBounds() const
{
    // Bounds from -1920 to 1920 give a content from 0 to 3840.
    return {0, 0, m_bounds.right - m_bounds.left, m_bounds.bottom - m_bounds.top};
}

CRectD CDesktopPort::GetBounds() const
{
    const CRectD content = GetContentBounds();
    const CPointD origin = GetOrigin();
    return {origin.x, origin.y, origin.x + content.right, origin.y + content.bottom};
}

// The device context covers the whole screen, so its own origin differs from the port's by the corner.
CPointD CDesktopPort::GetOrigin() const
{
    return CScreenPort::GetOrigin() + CPointD{m_bounds.left, m_bounds.top};
}

void CDesktopPort::SetOrigin(const CPointD& origin)
{
    // The inverse of GetOrigin: with a left edge of -1920, setting 0 stores 1920 in the base, and
    // reading adds -1920 again.
    CScreenPort::SetOrigin({origin.x - m_bounds.left, origin.y - m_bounds.top});
}

}  // namespace Velmar
