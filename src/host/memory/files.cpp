#include "host/memory/files.h"

#include "foundation/base/platform.h"

#include <cstdlib>

ResultCode FileRead(NativeFile file, int32_t& count, void* buffer)
{
    const int32_t wanted = count;
    DWORD read = 0;
    ReadFile(file, buffer, wanted, &read, nullptr);
    count = static_cast<int32_t>(read);
    return count < wanted ? kReadError : kNoError;
}

ResultCode FileWrite(NativeFile file, int32_t& count, const void* buffer)
{
    DWORD written = 0;
    const bool succeeded = WriteFile(file, buffer, count, &written, nullptr);
    const DWORD error = GetLastError();
    count = static_cast<int32_t>(written);
    if (succeeded)
        return kNoError;
    return error == ERROR_WRITE_PROTECT ? kWriteProtected : kWriteError;
}

ResultCode FileGetPosition(NativeFile file, int32_t& position)
{
    LARGE_INTEGER current = {};
    const bool succeeded = SetFilePointerEx(file, {}, &current, FILE_CURRENT);
    position = static_cast<int32_t>(current.QuadPart);
    return succeeded ? kNoError : kIoError;
}

ResultCode FileSetPosition(NativeFile file, FilePositionMode mode, int32_t offset)
{
    LARGE_INTEGER distance;
    distance.QuadPart = mode == kPosition_FromEnd ? -std::abs(int64_t{offset}) : offset;
    return SetFilePointerEx(file, distance, nullptr, mode) ? kNoError : kIoError;
}
