#pragma once

#include "host/suites.h"
#include "standin/host/picture.h"

namespace StandIn {

// What the host knows of an animation that it has opened.
struct Animation {
    std::vector<Picture> pictures;  // the first is the document's, too
    std::vector<AnimationFrame> frames;
    int32_t playCount = 0;  // 0: for ever
};

// What the plug-in has set last. The user is asked as for an abort.
Animation& TheAnimation();
const AnimationSuite* TheAnimationSuite();

}  // namespace StandIn
