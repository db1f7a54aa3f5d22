/*
 * Puts pressed keys, the effects that a source allows and a proposed action through
 * CDrop::ChooseAction, and checks the effect that comes out.
 */
#include "windows/drag/drop.h"

#include <gtest/gtest.h>

#include <ole2.h>

using namespace Velmar;

TEST(Drop, TheKeysAndTheSourceDecideWhatHappens)
{
    constexpr DWORD kAll = DROPEFFECT_COPY | DROPEFFECT_MOVE | DROPEFFECT_LINK;
    // Keys go before the proposal, and the proposal before the default of moving. Control and
    // Shift together ask for a link; where only copying and moving are allowed, it becomes a copy.
    const struct {
        DWORD keys;
        DWORD allowed;
        DropAction proposed;
        DWORD effect;
    } cases[] = {
        {0, kAll, kDrop_None, DROPEFFECT_MOVE},
        {0, DROPEFFECT_LINK, kDrop_None, DROPEFFECT_LINK},
        {0, kAll, kDrop_Copy, DROPEFFECT_COPY},
        {MK_CONTROL, kAll, kDrop_None, DROPEFFECT_COPY},
        {MK_SHIFT, kAll, kDrop_Copy, DROPEFFECT_MOVE},
        {MK_CONTROL | MK_SHIFT, kAll, kDrop_None, DROPEFFECT_LINK},
        {MK_CONTROL | MK_SHIFT, DROPEFFECT_COPY | DROPEFFECT_MOVE, kDrop_None, DROPEFFECT_COPY},
        {0, DROPEFFECT_NONE, kDrop_None, DROPEFFECT_NONE},
    };
    for (const auto& c : cases) {
        CDrop drop(nullptr, c.keys, {5, 6}, c.allowed);
        drop.ChooseAction(c.proposed);
        EXPECT_EQ(drop.GetEffect(), c.effect) << c.keys << " " << c.allowed << " " << c.proposed;
    }
}
