#pragma once
// Scripting parameters as the host's own objects: the suites with which a plug-in reads, makes and joins
// them.

#include "host/suites.h"
#include "standin/host/script.h"

struct HostDescriptor {
    StandIn::Script script;
};

struct HostDescriptorList {
    StandIn::Value::List items;
};

struct HostDescriptorReference {
    StandIn::Reference reference;
};

namespace StandIn {

const DescriptorSuite* TheDescriptorSuite();
const DescriptorListSuite* TheDescriptorListSuite();
const DescriptorReferenceSuite* TheDescriptorReferenceSuite();

}  // namespace StandIn
