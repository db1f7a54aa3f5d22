/*
 * Carries file paths into and out of descriptors, with a host handle as the step between. Each
 * function obtains one handle, uses it once and disposes of it whether or not that use succeeded.
 * The first nonzero code is returned.
 */
#include "host/callbacks/descriptor_files.h"

#include "foundation/text/string.h"
#include "host/callbacks/tables.h"

int32_t GetDescriptorFile(const HandleProcs* handles, const UtilitiesSuite& utilities,
                          const HeldDescriptor& descriptor, FourCharCode key, Velmar::CString& path)
{
    constexpr int32_t kLongestPath = 600;
    Handle file = nullptr;
    if (const int32_t error = descriptor.suite->getFile(descriptor.object, key, &file))
        return error;
    char16_t units[kLongestPath] = {};
    const int32_t error = utilities.pathFromFile(file, units, kLongestPath);
    HostDisposeHandle(handles, file);
    // On an error the caller's path keeps what it held before.
    if (!error)
        path.AssignWideCString(reinterpret_cast<const wchar_t*>(units));
    return error;
}

int32_t PutDescriptorFile(const HandleProcs* handles, const UtilitiesSuite& utilities,
                          const HeldDescriptor& descriptor, FourCharCode key, const std::wstring& path)
{
    Handle file = nullptr;
    if (const int32_t error = utilities.fileFromPath(reinterpret_cast<const char16_t*>(path.c_str()), &file))
        return error;
    // The code is kept in a local so that the handle can be disposed of before returning, also
    // after a refusal.
    const int32_t error = descriptor.suite->putFile(descriptor.object, key, file);
    HostDisposeHandle(handles, file);
    return error;
}
