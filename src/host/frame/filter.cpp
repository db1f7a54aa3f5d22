#include "host/frame/filter.h"

#include "host/bridge/lumeno_error.h"

namespace Project {

using Velmar::CLumenoError;

std::unique_ptr<PFrameDialog> PFilter::CreateDialog()
{
    throw CLumenoError(kDialogUnavailable);
}

bool PFilter::RunDialog()
{
    return CreateDialog()->RunModal();
}

void PFilter::GetAboutTexts(CString&, CString&, CString&, CString&, CString&) const {}

bool PFilter::CallSelector(int16_t selector)
{
    ResultCode result = kNoError;
    CallMain(selector, GetRecord(), GetDataWord(), &result);
    if (result)
        throw CLumenoError(result);
    return true;
}

bool PFilter::DoParameters()
{
    return CallSelector(1);
}
bool PFilter::DoPrepare()
{
    return CallSelector(2);
}
bool PFilter::DoStart()
{
    return CallSelector(3);
}
bool PFilter::DoContinue()
{
    return CallSelector(4);
}
void PFilter::DoFinish()
{
    CallSelector(5);
}

} // namespace Project
