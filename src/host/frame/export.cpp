/*
 * Turns failures of an export's main into one general code, dropped at the finish.
 */
#include "host/frame/export.h"

#include "host/selectors.h"

namespace Project {

ResultCode PExport::AnswerFor(int16_t selector, ResultCode result) const
{
    return result && selector != kExport_Finish ? kGeneralFailure : kNoError;
}

}  // namespace Project
