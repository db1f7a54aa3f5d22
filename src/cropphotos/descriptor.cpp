#include "cropphotos/descriptor.h"

#include "host/callbacks/tables.h"
#include "host/suites.h"

namespace CropPhotos {

namespace {

constexpr FourCharCode kKey_OnePhoto = "One "_4cc;
constexpr FourCharCode kKey_Outlines = "Vl  "_4cc;

int32_t PutOutlines(HeldDescriptorList& list, const CropQuadList& quads)
{
    if (const int32_t error = list.suite->make(&list.object))
        return error;
    for (const CropQuad& quad : quads) {
        for (const auto& [x, y] : quad.corners) {
            for (const double coordinate : {x, y}) {
                if (const int32_t error = list.suite->putFloat(list.object, coordinate))
                    return error;
            }
        }
    }
    return 0;
}

}  // namespace

bool IsOnePhotoAskedFor(const FilterRecord& record)
{
    const AcquiredSuite<DescriptorSuite> suite(record.basicSuite);
    const DescriptorParameters* parameters = record.descriptorParameters;
    if (!suite || !parameters || !parameters->descriptor)
        return false;
    HeldDescriptor descriptor(suite.Get());
    uint8_t value = false;
    return !suite->makeFromHandle(parameters->descriptor, &descriptor.object) &&
           !suite->getBoolean(descriptor.object, kKey_OnePhoto, &value) && value;
}

ResultCode CallCropDescriptorSuite(const FilterRecord& record, const CropQuadList& quads)
{
    const AcquiredSuite<DescriptorSuite> descriptors(record.basicSuite);
    const AcquiredSuite<DescriptorListSuite> lists(record.basicSuite);
    DescriptorParameters* parameters = record.descriptorParameters;
    if (!descriptors || !lists || !parameters)
        return kHostLacksCapability;

    HeldDescriptorList list(lists.Get());
    HeldDescriptor descriptor(descriptors.Get());
    Handle handle = nullptr;
    if (PutOutlines(list, quads) || descriptors->make(&descriptor.object) ||
        descriptors->putList(descriptor.object, kKey_Outlines, list.object) ||
        descriptors->makeHandle(descriptor.object, &handle))
        return kParameterError;
    if (parameters->descriptor)
        HostDisposeHandle(record.handleProcs, parameters->descriptor);
    parameters->descriptor = handle;
    return 0;
}

}  // namespace CropPhotos
