// The open document's file, which the format record names by its path.

#include "foundation/base/platform.h"

#include "standin/support/control.h"

// FastOpen makes one with new and FastClose deletes it, so a reference is dead once it has been
// closed, whatever FastClose returned.
struct HostFileReference {
    HANDLE handle;
};

namespace {

// Each thread has its own count, so a file must be closed by the thread that opened it for the
// count to return to zero.
thread_local int32_t openFiles = 0;

}  // namespace

int32_t SupportOpenFiles()
{
    return openFiles;
}

FileRef FastOpen(FormatRecord* record, int32_t write)
{
    // The gate is asked first, so it hears of the call even when the record names no file.
    if (MustFail("FastOpen") || !record->file) {
        SetLastError(ERROR_ACCESS_DENIED);
        return nullptr;
    }
    // What is being written, nobody else may open: the strictest that a host can be.
    const HANDLE handle = CreateFileW(static_cast<const wchar_t*>(record->file),
                                      write ? GENERIC_READ | GENERIC_WRITE : GENERIC_READ,
                                      write ? 0 : FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                                      write ? CREATE_ALWAYS : OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr);
    // CreateFileW reports failure with this value and not with null. Its last error is left for
    // the caller.
    if (handle == INVALID_HANDLE_VALUE)
        return nullptr;
    ++openFiles;
    return new HostFileReference{handle};
}

ResultCode FastClose(FileRef file)
{
    // The handle and the reference are released before the gate is asked, so a failure that the
    // gate demands leaks nothing and still lowers the count.
    const bool closed = CloseHandle(file->handle);
    delete file;
    --openFiles;
    return closed && !MustFail("FastClose") ? kNoError : kIoError;
}

ResultCode FastRead(FileRef file, int32_t* count, void* buffer)
{
    // A negative count is refused before anything is changed. Otherwise the count comes back as
    // the bytes really read, which is 0 when the gate fails the call.
    if (*count < 0)
        return kParameterError;
    DWORD read = 0;
    const DWORD wanted = *count;
    const bool succeeded = !MustFail("FastRead") && ReadFile(file->handle, buffer, wanted, &read, nullptr);
    *count = static_cast<int32_t>(read);
    if (!succeeded)
        return kIoError;
    // ReadFile also succeeds when it meets the end: with 100 bytes wanted and 30 left, the count
    // becomes 30 and the result kEndOfFile.
    return read < wanted ? kEndOfFile : kNoError;
}

ResultCode FastWrite(FileRef file, int32_t count, const void* buffer)
{
    if (count < 0)
        return kParameterError;
    DWORD written = 0;
    // A write that the gate fails looks like a full disk, not like a broken file.
    if (MustFail("FastWrite"))
        return kDiskFull;
    if (!WriteFile(file->handle, buffer, count, &written, nullptr))
        return GetLastError() == ERROR_DISK_FULL ? kDiskFull : kIoError;
    return written < static_cast<DWORD>(count) ? kDiskFull : kNoError;
}

ResultCode FastSetPosition(FileRef file, int16_t origin, int64_t offset)
{
    LARGE_INTEGER distance;
    distance.QuadPart = offset;
    // Positions count from the beginning or from the current place; FILE_END is refused with
    // kIoError.
    const bool succeeded = !MustFail("FastSetPosition") && (origin == FILE_BEGIN || origin == FILE_CURRENT) &&
                           SetFilePointerEx(file->handle, distance, nullptr, origin);
    return succeeded ? kNoError : kIoError;
}

int64_t FastGetPosition(FileRef file)
{
    // A move by nothing tells the current position. If it fails, the result stays 0.
    LARGE_INTEGER position = {};
    SetFilePointerEx(file->handle, {}, &position, FILE_CURRENT);
    return position.QuadPart;
}

ResultCode FastGetFileSize(FileRef file, int64_t* size)
{
    LARGE_INTEGER bytes = {};
    const bool succeeded = !MustFail("FastGetFileSize") && GetFileSizeEx(file->handle, &bytes);
    *size = bytes.QuadPart;
    return succeeded ? kNoError : kIoError;
}
