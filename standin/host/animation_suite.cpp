/*
 * Provides the callback through which a plug-in hands the host an animation's frames and play
 * count.
 */
#include "standin/host/animation_suite.h"

#include "standin/host/host.h"

namespace StandIn {

namespace {

FourCharCode SetFrames(const AnimationFrame* frames, int32_t count, int32_t playCount, int32_t mode)
{
    Animation& animation = TheHost().animation;
    if (count < 2 || playCount < 0 || mode != 1)
        TheHost().calls.Blame("setFrames: no animation");
    else
        animation.frames.assign(frames, frames + count);
    // Stored even when the arguments were blamed, whereas the frames then stay as they were.
    animation.playCount = playCount;
    return AskForAbort() ? "stop"_4cc : 0;
}

}  // namespace

const AnimationSuite* TheAnimationSuite()
{
    static const AnimationSuite suite = {.blank = {}, .setFrames = SetFrames};
    return &suite;
}

}  // namespace StandIn
