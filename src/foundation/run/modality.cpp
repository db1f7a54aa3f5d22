#include "foundation/run/modality.h"

#include "foundation/error/reporter.h"
#include "foundation/run/process.h"

#include <atomic>
#include <cstdint>

namespace Velmar {

namespace {

std::atomic<uint32_t> s_modalLevels;

// The menu commands depend on whether a dialog is up.
void UpdateMenuBar()
{
    if (auto* process = CProcess::Current())
        ReportExceptions([&] { process->UpdateMenuBar(); });
}

}  // namespace

void BeginModal()
{
    if (++s_modalLevels == 1)
        UpdateMenuBar();
}

void EndModal()
{
    if (s_modalLevels != 0 && --s_modalLevels == 0)
        UpdateMenuBar();
}

bool IsModal()
{
    return s_modalLevels != 0;
}

CModalScope::CModalScope()
{
    BeginModal();
}
CModalScope::~CModalScope()
{
    EndModal();
}

}  // namespace Velmar
