#pragma once

#include "standin/host/document.h"
#include "standin/host/json.h"

#include <string>

namespace StandIn {

// Why the host doesn't offer a plug-in for a document, by the plug-in's entry of the property list; empty
// when it does.
std::string WhyUnavailable(const Json& properties, const Document& document);

}  // namespace StandIn
