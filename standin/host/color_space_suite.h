/*
 * Gives access to the host's one table of colour conversions.
 */
#pragma once

#include "host/suites.h"

namespace StandIn {

const ColorSpaceSuite* TheColorSpaceSuite();

}  // namespace StandIn
