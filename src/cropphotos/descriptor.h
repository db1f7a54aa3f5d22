#pragma once
// The plug-in's scripting descriptor: whether the scan is one photograph, and the outlines found.

#include "cropphotos/geometry.h"
#include "host/records.h"

namespace CropPhotos {

// False also where the host has no descriptor.
bool IsOnePhotoAskedFor(const FilterRecord& record);

// Replaces the host's descriptor by one with eight numbers for each outline: the x and y of its corners. A
// failure leaves it as it is.
ResultCode CallCropDescriptorSuite(const FilterRecord& record, const CropQuadList& quads);

}  // namespace CropPhotos
