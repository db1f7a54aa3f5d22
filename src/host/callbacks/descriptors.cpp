/*
 * Opens the scripting descriptor, lets the plug-in's callback go through it and closes it again,
 * and offers that callback routines for points. ReadDescriptor uses up the descriptor in the
 * parameters, and WriteDescriptor puts a new one in its place. Codes come back in result, apart
 * from the bool that is returned.
 */
#include "host/callbacks/descriptors.h"

#include "host/callbacks/tables.h"

namespace {

constexpr FourCharCode kHorizontal = "Hrzn"_4cc;
constexpr FourCharCode kVertical = "Vrtc"_4cc;
constexpr FourCharCode kPointClass = "Pnt "_4cc;

// Takes null as well, and leaves null behind, so that no one finds a handle that is gone.
void DisposeDescriptor(const HandleProcs* handles, Handle& descriptor)
{
    if (descriptor)
        HostDisposeHandle(handles, descriptor);
    descriptor = nullptr;
}

// The keys may come in any order, and unknown ones are passed over. A coordinate that is missing
// keeps the value it came with, 0 from ReadDescriptorPoint: an object with only a horizontal 5
// reads as 5, 0.
ResultCode ReadCoordinates(const ReadDescriptorProcs* procs, Handle point, double& horizontal,
                           double& vertical)
{
    const DescriptorReader reader = procs->open(point, nullptr);
    if (!reader)
        return kOutOfMemory;
    ResultCode result = kNoError;
    FourCharCode key = 0;
    FourCharCode type = 0;
    int32_t flags = 0;
    while (!result && procs->nextKey(reader, &key, &type, &flags)) {
        if (key == kHorizontal)
            result = procs->getFloat(reader, &horizontal);
        else if (key == kVertical)
            result = procs->getFloat(reader, &vertical);
    }
    // The reader is closed after a failure too, and the earlier failure takes precedence over that
    // of closing.
    const ResultCode closing = procs->close(reader);
    return result ? result : closing;
}

ResultCode MakePoint(const WriteDescriptorProcs* procs, double horizontal, double vertical, Handle& point)
{
    const DescriptorWriter writer = procs->open();
    if (!writer)
        return kOutOfMemory;
    ResultCode result = procs->putFloat(writer, kHorizontal, &horizontal);
    if (!result)
        result = procs->putFloat(writer, kVertical, &vertical);
    // Closing ends the writer even after a failed put and may still yield a handle, so the caller
    // has to dispose of point whatever the result is.
    const ResultCode closing = procs->close(writer, &point);
    return result ? result : closing;
}

}  // namespace

bool ReadDescriptor(void* context, const HandleProcs* handles, DescriptorParameters* parameters,
                    ReadDescriptorCallback callback, ResultCode& result)
{
    result = kNoError;
    if (!parameters || !parameters->descriptor || !parameters->read)
        return false;
    DescriptorReader reader = parameters->read->open(parameters->descriptor, nullptr);
    if (!reader) {
        result = kOutOfMemory;
        return false;
    }
    const bool answer = callback(context, parameters, &reader, &result);
    // The reader is closed before the descriptor it reads from goes. As the field is null
    // afterwards, a second call with the same parameters returns false without an error.
    parameters->read->close(reader);
    DisposeDescriptor(handles, parameters->descriptor);
    return answer;
}

bool WriteDescriptor(void* context, const HandleProcs* handles, DescriptorParameters* parameters,
                     WriteDescriptorCallback callback, ResultCode& result)
{
    result = kNoError;
    if (!parameters || !parameters->write)
        return false;
    DescriptorWriter writer = parameters->write->open();
    if (!writer) {
        result = kOutOfMemory;
        return false;
    }
    const bool answer = callback(context, parameters, &writer, &result);
    // The old descriptor has to go first, since close stores the new one in the same field. In the
    // other order the new one would be disposed of and the old one lost.
    DisposeDescriptor(handles, parameters->descriptor);
    const ResultCode closing = parameters->write->close(writer, &parameters->descriptor);
    if (!result)
        result = closing;
    // False with kNoError means that the callback declined without giving an error.
    return answer && !result;
}

bool ReadDescriptorPoint(const HandleProcs* handles, const ReadDescriptorProcs* procs,
                         DescriptorReader reader, double& horizontal, double& vertical, ResultCode& result)
{
    horizontal = 0;
    vertical = 0;
    Handle point = nullptr;
    result = procs->getObject(reader, nullptr, &point);
    // Having no handle counts as kOutOfMemory, whatever code getObject gave.
    if (!point)
        result = kOutOfMemory;
    else if (!result)
        result = ReadCoordinates(procs, point, horizontal, vertical);
    DisposeDescriptor(handles, point);
    return !result;
}

bool ReadDescriptorPointEx(const HandleProcs* handles, const ReadDescriptorProcs* procs,
                           DescriptorReader reader, int32_t& count, double* horizontal, double* vertical,
                           ResultCode& result)
{
    const int32_t wanted = count;
    result = kNoError;
    // The caller's count is itself the loop variable, so it is right at an early return: if the
    // third of 5 points fails, it comes back as 2. Both arrays need room for as many points as
    // were asked for.
    for (count = 0; count < wanted; ++count) {
        if (!ReadDescriptorPoint(handles, procs, reader, horizontal[count], vertical[count], result))
            return false;
    }
    return true;
}

bool WriteDescriptorPointObject(const HandleProcs* handles, const WriteDescriptorProcs* procs,
                                DescriptorWriter writer, FourCharCode key, double horizontal, double vertical,
                                ResultCode& result)
{
    Handle point = nullptr;
    result = MakePoint(procs, horizontal, vertical, point);
    if (!result)
        result = procs->putObject(writer, key, kPointClass, point);
    DisposeDescriptor(handles, point);
    return !result;
}

// Each point is put as an object of its own under the same key, in the order of the arrays. A
// count of 0 writes nothing and succeeds.
bool WriteDescriptorPointList(const HandleProcs* handles, const WriteDescriptorProcs* procs,
                              DescriptorWriter writer, FourCharCode key, int32_t& count,
                              const double* horizontal, const double* vertical, ResultCode& result)
{
    const int32_t wanted = count;
    result = kNoError;
    for (count = 0; count < wanted; ++count) {
        if (!WriteDescriptorPointObject(handles, procs, writer, key, horizontal[count], vertical[count],
                                        result))
            return false;
    }
    return true;
}

void SetRecordInfoRequired(DescriptorParameters* parameters)
{
    if (parameters)
        parameters->recordInfo = 1;
}
