#pragma once
// Where a window was, and where a new one goes. Kept with the plug-ins' preferences.

#include "foundation/math/geometry.h"

namespace Velmar {

class CStream;

enum WindowShowState : int32_t {
    kWinState_Default,  // nothing recorded
    kWinState_Normal,
    kWinState_Minimized,
    kWinState_Maximized,
    kWinState_FullScreen,
};

class CWindowState {
public:
    CWindowState() = default;
    explicit CWindowState(int32_t state)
        : m_state(state)
    {
    }
    CWindowState(int32_t state, const CRectD& last, const CRectD& user)
        : m_state(state)
        , m_lastRect(last)
        , m_userRect(user)
    {
    }
    CWindowState(int32_t state, const CRectD& rect)
        : CWindowState(state, rect, rect)
    {
    }
    CWindowState(int32_t monitor, const CPointD& size, const CPointD& position, POINTS slop = {2, 2})
        : m_monitor(monitor)
        , m_size(size)
        , m_position(position)
        , m_slop(slop)
    {
    }

    int32_t GetState() const { return m_state; }
    int32_t GetMonitor() const { return m_monitor; }
    // The restored frame when the state was recorded.
    const CRectD& GetLastRect() const { return m_lastRect; }
    const CRectD& GetRect() const { return m_userRect; }  // the frame that the user gave the window
    // Of the contents. Negative values are percentages of the work area, 0 leaves the size to the layout.
    const CPointD& GetSize() const { return m_size; }
    // From the work area's corner. Negative values are percentages of the space that is left.
    const CPointD& GetPosition() const { return m_position; }
    const POINTS& GetSlop() const { return m_slop; }  // by which the work area is inset

    void SetState(int32_t state) { m_state = state; }
    void SetLastRect(const CRectD& rect) { m_lastRect = rect; }
    void SetUserRect(const CRectD& rect) { m_userRect = rect; }
    void SetBothRects(const CRectD& rect) { m_lastRect = m_userRect = rect; }
    void Set(int32_t state, const CRectD& last, const CRectD& user);
    void Set(int32_t state, const CRectD& rect) { Set(state, rect, rect); }
    void SetSize(const CPointD& size) { m_size = size; }
    void SetDefaultSize(const CPointD& size);  // takes the place of what is 0
    void SetPosition(const CPointD& position) { m_position = position; }

    // Where the contents of a window open that has nothing recorded: size and position, within the available
    // area. The insets lead from the contents' edges to the window's. Frames on the screen have their corner
    // in pixels and their size in units; the scale says how many pixels make a unit.
    CRectD ComputeFrame(const CRectD& available, const CRectD& insets, double scale) const;

    void Write(CStream& stream) const;
    // A record of another version, or of a place that can't be, changes nothing.
    void Read(CStream& stream);

private:
    int32_t m_state = kWinState_Default;
    int32_t m_monitor = 0;
    CRectD m_lastRect;
    CRectD m_userRect;
    CPointD m_size = {-100, -100};
    CPointD m_position;
    POINTS m_slop = {2, 2};
};

}  // namespace Velmar
