/*
 * Tests how a port in a window converts between its own coordinates, those of its content and the
 * screen's, and which part of the window it sees. A hidden popup window of known place and size
 * stands in for a real one. The last test wraps the device context of another port and checks that
 * the owner can go on drawing as before.
 */
#include "drawing/port/memory_port.h"
#include "drawing/port/screen_port.h"

#include <gtest/gtest.h>

namespace Velmar {

namespace {

const CBrush kBlack(kColour_Black);

class TestWindowPort : public CWindowPort {
public:
    // A popup without a border, so its content fills all 200 x 100 pixels from (100, 50) on the
    // screen. It isn't made visible.
    explicit TestWindowPort(double scale)
        : m_window(CreateWindowExW(0, L"STATIC", nullptr, WS_POPUP, 100, 50, 200, 100, nullptr, nullptr,
                                   nullptr, nullptr))
        , m_dc(::GetDC(m_window))
    {
        SetGraphicsMode(m_dc, GM_ADVANCED);
        const XFORM matrix{static_cast<float>(scale), 0, 0, static_cast<float>(scale), 0, 0};
        SetWorldTransform(m_dc, &matrix);
    }
    ~TestWindowPort() override
    {
        // The device context belongs to the window and has to be given back while that still
        // exists.
        ReleaseDC(m_window, m_dc);
        DestroyWindow(m_window);
    }

    HWND GetHWND() const override { return m_window; }
    HDC GetDC() const override { return m_dc; }

private:
    HWND m_window;
    HDC m_dc;
};

TEST(ScreenPort, ConvertBetweenLocalPortAndScreenCoordinates)
{
    TestWindowPort port(2);
    port.SetOrigin({5, 5});
    EXPECT_EQ(port.GetContentBounds(), (CRectD{0, 0, 100, 50}));
    EXPECT_EQ(port.GetBounds(), (CRectD{5, 5, 105, 55}));
    EXPECT_EQ(port.GetScreenPosition(), (CPointD{100, 50}));

    // Port coordinates count from the corner: 100 + 10 * 2 = 120. Local ones count from the
    // origin: 100 + (10 - 5) * 2 = 110.
    EXPECT_EQ(port.PortToScreenPoint({10, 10}), (CPointD{120, 70}));
    EXPECT_EQ(port.LocalToScreenPoint({10, 10}), (CPointD{110, 60}));
    EXPECT_EQ(port.ScreenToPortPoint({120, 70}), (CPointD{10, 10}));
    EXPECT_EQ(port.ScreenToLocalPoint({110, 60}), (CPointD{10, 10}));
}

TEST(ScreenPort, SeeOnlyTheShapeOfTheWindow)
{
    TestWindowPort port(1);
    EXPECT_EQ(port.GetVisibleRegion(), CBRVRegion(CRectD{0, 0, 200, 100}));
    // The system owns the region after this call, so it must not be deleted here. Its right side,
    // 300, is cut to the window's 200.
    SetWindowRgn(port.GetHWND(), CreateRectRgn(10, 20, 300, 60), false);
    EXPECT_EQ(port.GetVisibleRegion(), CBRVRegion(CRectD{10, 20, 200, 60}));
}

TEST(WrapperPort, DrawWhereTheOwnerDrawsAndLeaveNothingBehind)
{
    MemoryPort owner(2);
    owner.SetOrigin({-4, -4});
    {
        CWrapperPort port(owner.GetDC());
        // The wrapper takes origin and scale from the device context: 64 pixels at 2 are 32 units,
        // from -4 to 28.
        EXPECT_EQ(port.GetBounds(), (CRectD{-4, -4, 28, 28}));
        port.DrawRect({0, 0, 2, 2}, &kBlack);
        EXPECT_EQ(owner.GetInk(), (CRectI{{8, 8, 12, 12}}));
        // Changes the shared device context on purpose; the end of the block has to undo it, or
        // the owner's rectangle would land elsewhere.
        port.ResetDrawingState();
    }
    owner.Clear();
    owner.DrawRect({0, 0, 2, 2}, &kBlack);
    EXPECT_EQ(owner.GetInk(), (CRectI{{8, 8, 12, 12}}));
}

}  // namespace

}  // namespace Velmar
