#pragma once
// Proves for any filter that it survives a host that fails.

#include "standin/host/filter.h"

// Runs the filter once for each host call that can fail, and for each question whether to stop. It has to
// report the failure, or to come to the same picture without what failed, and to leave nothing open.
void ExpectEveryFailureIsReported(std::string_view plugIn, const StandIn::Document& document,
                                  const StandIn::RunOptions& options = {});
