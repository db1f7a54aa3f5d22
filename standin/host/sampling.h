#pragma once
// The host's resampling routines: method 0 takes the nearest pixel, 1 mixes four, 2 sixteen, with 8 fraction
// bits. Pixels beyond the source's bounds repeat its edge.

#include "host/records.h"

namespace StandIn {

SamplingProcs* TheSamplingProcs();

}  // namespace StandIn
