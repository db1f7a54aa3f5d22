#pragma once
// What the host tells a plug-in about the open document: its channels, with the ports through which their
// pixels are read and written.

#include "host/records.h"

using ChannelPort = struct HostChannelPort*;

// A channel of a list. The bounds are those of its pixels, and may lie outside of the document.
struct ChannelDescription {
    const ChannelDescription* next;
    ChannelPort port;
    Rect32 bounds;
};
static_assert(offsetof(ChannelDescription, bounds) == 16 && sizeof(ChannelDescription) == 32);

// A list that the host hasn't got has the count 0.
struct DocumentInfo {
    int32_t version;
    int32_t imageMode;
    int32_t targetCompositeCount;
    int32_t mergedCompositeCount;
    const ChannelDescription* targetComposite;     // the colour channels of the layer that is worked on
    const ChannelDescription* targetTransparency;  // null where that layer is opaque
    const ChannelDescription* mergedComposite;     // the colour channels of all layers together
};
static_assert(offsetof(DocumentInfo, targetComposite) == 16 && sizeof(DocumentInfo) == 40);
