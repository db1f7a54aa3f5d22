#pragma once

#include "foundation/error/exception.h"
#include "host/records.h"

namespace Velmar {

// A result code of the host's, on its way back to the host: it becomes the selector's result as it stands,
// and nothing is shown to the user. Caught anywhere else it is an exception like others, with a text for the
// code.
class CLumenoError : public CException {
public:
    explicit CLumenoError(ResultCode code = kNoError)
        : code(code)
    {
    }

    void GetExplanation(CString& explanation) const override;

    ResultCode code;
};

// Inside a catch block at the border to the host: the code for what was caught. What has none is reported to
// the user.
ResultCode AnswerForException() noexcept;

// Does the work of a call of the host's. No exception comes out.
template <typename Work>
ResultCode AnswerHost(Work work) noexcept
{
    try {
        work();
        return kNoError;
    } catch (...) {
        return AnswerForException();
    }
}

}  // namespace Velmar
