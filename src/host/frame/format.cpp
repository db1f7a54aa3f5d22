#include "host/frame/format.h"

#include "host/bridge/window_names.h"
#include "host/selectors.h"

namespace Project {

namespace {

// The host hears of every failure before the last step of a task, and of the one that writes a file's last
// bytes.
bool TellsHost(int16_t selector)
{
    switch (selector) {
    case kFormat_ReadFinish:
    case kFormat_OptionsFinish:
    case kFormat_EstimateFinish:
        return false;
    case kFormat_FramePrepare:
    case kFormat_FrameContinue:
    case kFormat_WriteFramePrepare:
    case kFormat_WriteFrameContinue:
        return true;
    default:
        return selector <= kFormat_WriteFinish;
    }
}

// The host may send these to any format; no main knows them.
bool IsForMain(int16_t selector)
{
    return selector < 27 || selector > 33;
}

}  // namespace

const wchar_t* PFormat::GetWindowClassName(uint32_t windowKind) const
{
    static const Velmar::WindowClassNames names(L"Castora");
    return names[windowKind];
}

void PFormat::CallSelector(int16_t selector)
{
    if (IsForMain(selector))
        PPluginFrame::CallSelector(selector);
}

ResultCode PFormat::AnswerFor(int16_t selector, ResultCode result) const
{
    return TellsHost(selector) ? result : kNoError;
}

}  // namespace Project
