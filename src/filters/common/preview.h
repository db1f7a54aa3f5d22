#pragma once
// What a filter asks of the dialogs' live preview before its dialog opens.

#include "host/records.h"

namespace Project {

// Adds the preview's memory to the record's buffer space. kOutOfMemory when the host has none to spare.
ResultCode ReservePreviewMemory(FilterRecord& record);

// For a filter whose preview is a reduced image of the whole area: the smallest whole factor by which the
// area fits the size, times the scale of the screen. Sets the reduced area and the rate at which the host
// samples it.
void ChooseProxyFactor(const Rect16& area, Rect16& reducedArea, Fixed& rate, double scale,
                       int32_t maximumWidth, int32_t maximumHeight);

}  // namespace Project
