#pragma once
// What a filter asks of the dialogs' live preview before its dialog opens.

#include "host/records.h"

namespace Project {

// Adds the preview's memory to the record's buffer space. kOutOfMemory when the host has none to spare.
ResultCode ReservePreviewMemory(FilterRecord& record);

}  // namespace Project
