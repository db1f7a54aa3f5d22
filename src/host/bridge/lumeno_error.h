#pragma once

#include "host/records.h"

namespace Velmar {

// A result code of the host's, on its way back to the host: it becomes the selector's result as it stands,
// and nothing is shown to the user.
class CLumenoError {
public:
    explicit CLumenoError(ResultCode code = kNoError)
        : code(code)
    {
    }

    ResultCode code;
};

} // namespace Velmar
