#include "host/bridge/lumeno_error.h"

#include "foundation/error/reporter.h"

namespace Velmar {

namespace {

constexpr struct {
    ResultCode code;
    const char* text;
} kExplanations[] = {
    {kReadError, "$$$/Velmar/LumenoError/readErr=The data could not be read."},
    {kWriteError, "$$$/Velmar/LumenoError/writErr=The data could not be written."},
    {-23, "$$$/Velmar/LumenoError/openErr=The requested read or write permission is not allowed."},
    {kDiskFull, "$$$/Velmar/LumenoError/dskFulErr=The disk is full."},
    {kIoError, "$$$/Velmar/LumenoError/ioErr=A file system error has occurred."},
    {kEndOfFile, "$$$/Velmar/LumenoError/eofErr=The end of the data was prematurely reached."},
    {kFileNotFound, "$$$/Velmar/LumenoError/fnfErr=The file or directory could not be found."},
    {-45, "$$$/Velmar/LumenoError/fLckdErr=The file is locked."},
    {kWriteProtected, "$$$/Velmar/LumenoError/vLckdErr=The disk volume is locked."},
    {kParameterError, "$$$/Velmar/LumenoError/paramErr=There is an error in the parameter list."},
    {kOutOfMemory, "$$$/Velmar/LumenoError/memFullErr=There is not enough memory."},
    {kNullHandle, "$$$/Velmar/LumenoError/nilHandleErr=An attempt was made to use a NULL handle."},
    {kFreedHandle, "$$$/Velmar/LumenoError/memWZErr=An attempt was made to operate on a free memory block."},
    {kUserCancelled, "$$$/Velmar/LumenoError/userCanceledErr=The operation was canceled."},
};

}  // namespace

void CLumenoError::GetExplanation(CString& explanation) const
{
    explanation = "$$$/Velmar/LumenoError/Unknown=An unknown host error has occurred.";
    for (const auto& known : kExplanations) {
        if (known.code == code)
            explanation = known.text;
    }
}

ResultCode AnswerForException() noexcept
{
    try {
        throw;
    } catch (const CLumenoError& error) {
        return error.code;
    } catch (...) {
        ReportCurrentException();
        return kGeneralFailure;
    }
}

}  // namespace Velmar
