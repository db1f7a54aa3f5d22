/*
 * Keeps the one gate of the process; without a gate no call fails.
 */
#include "standin/support/control.h"

namespace {

SupportGate theGate = nullptr;

}

void SupportSetGate(SupportGate gate)
{
    theGate = gate;
}

bool MustFail(const char* call)
{
    return theGate && theGate(call);
}
