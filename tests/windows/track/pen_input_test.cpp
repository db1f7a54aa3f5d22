#include "windows/track/pen_input.h"

#include "foundation/run/process.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

using namespace Velmar;

namespace {

POINTER_INPUT_TYPE pointerType;
std::vector<POINTER_PEN_INFO> samples;  // the newest first

const PenRoutines kPen = {
    .getType = [](UINT32, POINTER_INPUT_TYPE* type) -> WINBOOL {
        *type = pointerType;
        return TRUE;
    },
    .getInfo = [](UINT32, POINTER_PEN_INFO* info) -> WINBOOL {
        if (samples.empty())
            return FALSE;
        *info = samples.front();
        info->pointerInfo.historyCount = samples.size();
        return TRUE;
    },
    .getHistory = [](UINT32, UINT32* count, POINTER_PEN_INFO* infos) -> WINBOOL {
        std::copy_n(samples.begin(), *count, infos);
        return TRUE;
    },
};

POINTER_PEN_INFO Sample(LONG x, UINT32 pressure, PEN_MASK mask = PEN_MASK_PRESSURE, PEN_FLAGS flags = 0)
{
    POINTER_PEN_INFO info = {};
    info.pointerInfo.ptPixelLocationRaw = {x, 7};
    info.pointerInfo.dwTime = 1500;
    info.pressure = pressure;
    info.penMask = mask;
    info.penFlags = flags;
    return info;
}

std::vector<CEventRecord> TakeEvents()
{
    std::vector<CEventRecord> events;
    for (CEventRecord event; TakeEvent(event);)
        events.push_back(event);
    return events;
}

class PenInput : public testing::Test {
protected:
    PenInput() { pointerType = PT_PEN; }
    ~PenInput() override
    {
        pen.Reset();
        ClearEvents();
    }

    void Send(UINT message)
    {
        POINT pointer;
        GetCursorPos(&pointer);  // which stays where it is
        pen.Observe({nullptr, message, 1, MAKELPARAM(pointer.x, pointer.y), 0, {}});
    }

    CProcess process;
    CPenInput pen{kPen};
};

}  // namespace

TEST_F(PenInput, PostsEverySampleWhileThePenIsDown)
{
    samples = {Sample(30, 512)};
    Send(WM_POINTERUPDATE);
    EXPECT_TRUE(TakeEvents().empty()) << "it only hovers";

    Send(WM_POINTERDOWN);
    EXPECT_TRUE(IsPenPending());
    ASSERT_EQ(TakeEvents().size(), 1u);

    samples = {Sample(33, 1024), Sample(32, 256, PEN_MASK_PRESSURE, PEN_FLAG_ERASER),
               Sample(31, 0, PEN_MASK_NONE)};
    Send(WM_POINTERUPDATE);
    const auto events = TakeEvents();
    ASSERT_EQ(events.size(), 3u);
    EXPECT_EQ(events[0].position, (CPointD{33, 7}));
    EXPECT_EQ(events[0].time, 1.5);
    EXPECT_EQ(events[0].pressure, 1);
    EXPECT_EQ(events[0].flag, 0u);
    EXPECT_EQ(events[1].pressure, 0.25f);
    EXPECT_EQ(events[1].flag, 1u);
    EXPECT_EQ(events[2].pressure, 1) << "this pen doesn't measure it";

    Send(WM_POINTERUP);
    Send(WM_POINTERUPDATE);
    EXPECT_TRUE(TakeEvents().empty());
    PostEvent(events[0]);
    Send(WM_LBUTTONUP);
    EXPECT_FALSE(IsPenPending());
    EXPECT_TRUE(TakeEvents().empty()) << "nothing is left for the next click";
}

TEST_F(PenInput, OtherPointersAreNoPens)
{
    pointerType = PT_TOUCH;
    samples = {Sample(30, 512)};
    Send(WM_POINTERDOWN);
    Send(WM_POINTERUPDATE);
    EXPECT_FALSE(IsPenPending());
    EXPECT_TRUE(TakeEvents().empty());
}

TEST_F(PenInput, TellsTheApplicationThePressure)
{
    const struct {
        UINT32 pressure;
        float told;
    } cases[] = {{0, -1}, {500, 0.5f}, {1024, 1}};
    for (const auto& c : cases) {
        samples = {Sample(30, c.pressure)};
        Send(WM_POINTERUPDATE);
        EXPECT_FLOAT_EQ(process.GetPenPressure(), c.told) << c.pressure;
    }
    Send(WM_POINTERLEAVE);
    EXPECT_EQ(process.GetPenPressure(), -1);
}
