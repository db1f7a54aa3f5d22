#pragma once
// The host's single callbacks during a run, for every kind of record. A host without progress or abort is not
// told and never stops a run; one that can't deliver the next pixels ends it.

#include "host/callbacks/tables.h"

template <typename Record>
void ShowProgress(const Record& record, int32_t done, int32_t total)
{
    if (IsPresent(record.progressProc))
        record.progressProc(done, total);
}

template <typename Record>
bool IsAborted(const Record& record)
{
    return IsPresent(record.abortProc) && record.abortProc();
}

// For the rectangles now set.
template <typename Record>
ResultCode AdvanceState(const Record& record)
{
    return IsPresent(record.advanceState) ? record.advanceState() : kHostLacksCapability;
}
