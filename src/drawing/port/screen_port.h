#pragma once
// Ports that have a place on the screen. Port coordinates count from the port's top left corner, local ones
// from its origin; the screen's are device pixels.

#include "drawing/port/system_port.h"

namespace Velmar {

class CScreenPort : public CSystemPort {
public:
    CPointD GetScreenPosition() const override = 0;

    CPointD PortToScreenPoint(const CPointD& point) const;
    CPointD ScreenToPortPoint(const CPointD& point) const;
    CPointD LocalToScreenPoint(const CPointD& point) const;
    CPointD ScreenToLocalPoint(const CPointD& point) const;

private:
    CPointD GetLocalScreenPosition() const;  // of the local point (0, 0)
};

// The client area of a native window. Every window of the framework is one.
class CWindowPort : public CScreenPort {
public:
    virtual HWND GetHWND() const = 0;

    CRectD GetContentBounds() const override;
    CRectD GetBounds() const override;
    CPointD GetScreenPosition() const override;

    // The client area, cut to the window's shape when it has one, in port coordinates.
    CBRVRegion GetVisibleRegion() const;
};

// Draws into a device context that somebody else owns, such as the one of an owner-drawn item, and leaves it
// as it was.
class CWrapperPort : public CSystemPort {
public:
    explicit CWrapperPort(HDC dc);
    ~CWrapperPort() override;

    HDC GetDC() const override { return m_dc; }
    CRectD GetContentBounds() const override { return m_contentBounds; }
    CRectD GetBounds() const override;

private:
    HDC m_dc;
    int m_savedState;
    CRectD m_contentBounds;
};

}  // namespace Velmar
