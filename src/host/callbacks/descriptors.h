#pragma once
// The scripting descriptor of a run: read once at its beginning, written anew at its end. The plug-in
// supplies a callback that goes through its keys with the routines of parameters->read or parameters->write.
// Its context is passed on untouched.

#include "host/records.h"

using ReadDescriptorCallback = bool (*)(void* context, DescriptorParameters* parameters,
                                        DescriptorReader* reader, ResultCode* result);
using WriteDescriptorCallback = bool (*)(void* context, DescriptorParameters* parameters,
                                         DescriptorWriter* writer, ResultCode* result);

// False without an error when the host offers no descriptor. The descriptor is disposed of after reading.
bool ReadDescriptor(void* context, const HandleProcs* handles, DescriptorParameters* parameters,
                    ReadDescriptorCallback callback, ResultCode& result);
// The result is the callback's failure, else that of closing the new descriptor.
bool WriteDescriptor(void* context, const HandleProcs* handles, DescriptorParameters* parameters,
                     WriteDescriptorCallback callback, ResultCode& result);

// Points are objects of two numbers, horizontal first. The reader stands at the point's key. For several, the
// count goes in as the number of points and comes back as how many were done before an error.
bool ReadDescriptorPoint(const HandleProcs* handles, const ReadDescriptorProcs* procs,
                         DescriptorReader reader, double& horizontal, double& vertical, ResultCode& result);
bool ReadDescriptorPointEx(const HandleProcs* handles, const ReadDescriptorProcs* procs,
                           DescriptorReader reader, int32_t& count, double* horizontal, double* vertical,
                           ResultCode& result);
bool WriteDescriptorPointObject(const HandleProcs* handles, const WriteDescriptorProcs* procs,
                                DescriptorWriter writer, FourCharCode key, double horizontal, double vertical,
                                ResultCode& result);
bool WriteDescriptorPointList(const HandleProcs* handles, const WriteDescriptorProcs* procs,
                              DescriptorWriter writer, FourCharCode key, int32_t& count,
                              const double* horizontal, const double* vertical, ResultCode& result);

void SetRecordInfoRequired(DescriptorParameters* parameters);
