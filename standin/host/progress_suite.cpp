/*
 * Runs a plug-in's task directly, then adds its part to the counter whatever code came back; a
 * part outside the whole is blamed, but its task still runs.
 */
#include "standin/host/progress_suite.h"

#include "standin/host/host.h"

namespace StandIn {

namespace {

int32_t RunTask(int32_t part, int32_t* counter, int32_t whole, ProgressSuite::Task task, void* context)
{
    if (TheHost().calls.Enter("ProgressSuite.runTask"))
        return kParameterError;
    if (part < 0 || part > whole)
        TheHost().calls.Blame("runTask: more than the whole");
    const int32_t code = task(context);
    *counter += part;
    return code;
}

}  // namespace

const ProgressSuite* TheProgressSuite()
{
    static const ProgressSuite suite = {.runTask = RunTask};
    return &suite;
}

}  // namespace StandIn
