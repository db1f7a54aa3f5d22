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

// The user is asked as for an abort.
const AnimationSuite* TheAnimationSuite();

}  // namespace StandIn
