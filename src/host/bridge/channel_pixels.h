#pragma once
// The document's pixels for plug-ins that look beyond what the host delivers: channel by channel, in the
// framework's images.

#include "host/document_info.h"
#include "host/suites.h"

namespace Velmar {

class CBasicPixmap;

// Fills a plane of the image, whose bounds say which part of the document it shows. Where the channel has no
// pixels, the plane gets the level, from 0 to 1. Channels are as deep as the document, but selections may
// have 8 bits; those fit into deeper images, too. A host that doesn't deliver ends the plug-in's work by a
// CAbort.
void ReadChannelPixels(const ChannelPortsSuite<3>& suite, ChannelPort port, CBasicPixmap& image,
                       int32_t plane, float levelOutside);

}  // namespace Velmar
