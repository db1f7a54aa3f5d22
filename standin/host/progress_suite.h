/*
 * Gives access to the host's one suite of progress routines.
 */
#pragma once

#include "host/suites.h"

namespace StandIn {

const ProgressSuite* TheProgressSuite();

}  // namespace StandIn
