#pragma once

#include "standin/host/document.h"
#include "standin/host/module.h"
#include "standin/host/run.h"

#include <vector>

namespace StandIn {

double Median(std::vector<double> values);

// Opens the dialog of each filter, changes a value a few times, and prints how long it took until the preview
// was painted anew: fitted, and at 100 %. Answers whether all filters could be run.
bool BenchPreviews(const Document& document, const std::vector<const PlugIn*>& plugIns, RunOptions options);

}  // namespace StandIn
