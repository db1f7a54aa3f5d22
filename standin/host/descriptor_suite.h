#pragma once
// Scripting parameters as the host's own objects: the suites with which a plug-in reads, makes and joins
// them.

#include "host/suites.h"

namespace StandIn {

const DescriptorSuite* TheDescriptorSuite();
const DescriptorListSuite* TheDescriptorListSuite();

}  // namespace StandIn
