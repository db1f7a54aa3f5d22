#pragma once
// The document's image resources: blocks of data by type and index, counted from 1.

#include "host/records.h"

#include <map>
#include <string>
#include <vector>

namespace StandIn {

using Resources = std::map<FourCharCode, std::vector<std::string>>;

ResourceProcs* TheResourceProcs();

}  // namespace StandIn
