#pragma once
// What every filter promises the host, whatever it paints. A filter's test checks it all in one line:
//
//     TEST(Twirl, KeepsItsPromisesToTheHost) { CheckFilter("Twirl", {{"Angl", 120}}); }

#include "standin/host/filter.h"

using PictureMaker = StandIn::Picture (*)(int32_t width, int32_t height, int32_t planes, int32_t depth);

// A picture in which no two neighbours are alike.
StandIn::Picture MakePicture(int32_t width, int32_t height, int32_t planes, int32_t depth = 8);

// One plane as a picture of its own.
StandIn::Picture PlaneOf(const StandIn::Picture& picture, int32_t plane);

// Runs the filter on small pictures in every form that it is offered for. It must succeed on the smallest,
// too, and leave nothing open; paint the same on one thread as on many, and again from what it has recorded.
// When the user stops it or a call into the host fails, it must say so, or the picture must be as without the
// failure. A filter that paints differently each time needs pictures on which it always does the same.
void CheckFilter(const char* name, const StandIn::Script& script, PictureMaker makePicture = MakePicture);
