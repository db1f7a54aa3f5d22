#pragma once

#include "host/records.h"

namespace Project {

// Crop and Straighten Photos: finds the photographs in the document and hands their outlines to the host,
// which cuts them out and turns them upright. It paints nothing.
void CropPhotosMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result);

}  // namespace Project
