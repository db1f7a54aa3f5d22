#pragma once
// What the host asks a plug-in to do, by the kind of plug-in. Selector 0 is about in all of them.

#include <cstdint>

enum FilterSelector : int16_t {
    kFilter_About,
    kFilter_Parameters,
    kFilter_Prepare,
    kFilter_Start,
    kFilter_Continue,
    kFilter_Finish,
};

enum ExportSelector : int16_t {
    kExport_About,
    kExport_Start,
    kExport_Continue,
    kExport_Finish,
    kExport_Prepare,
};

enum FormatSelector : int16_t {
    kFormat_About,
    kFormat_ReadPrepare,
    kFormat_ReadStart,
    kFormat_ReadContinue,
    kFormat_ReadFinish,
    kFormat_OptionsPrepare,
    kFormat_OptionsStart,
    kFormat_OptionsContinue,
    kFormat_OptionsFinish,
    kFormat_EstimatePrepare,
    kFormat_EstimateStart,
    kFormat_EstimateContinue,
    kFormat_EstimateFinish,
    kFormat_WritePrepare,
    kFormat_WriteStart,
    kFormat_WriteContinue,
    kFormat_WriteFinish,
    kFormat_AskWhetherAccepted,
    kFormat_AskProperty,
    kFormat_AskNothing,
    kFormat_KeepAlive = 24,
    kFormat_Release = 25,
    kFormat_FramePrepare = 35,  // of an animation, after its first
    kFormat_FrameContinue,
    kFormat_FrameFinish,
    kFormat_WriteFramePrepare,  // likewise
    kFormat_WriteFrameContinue,
    kFormat_WriteFrameFinish,
};

// Reading, options, estimate and writing have the same four.
enum class FormatPhase { None, Prepare, Start, Continue, Finish };

constexpr FormatPhase PhaseOf(int16_t selector)
{
    if (selector < kFormat_ReadPrepare || selector > kFormat_WriteFinish)
        return FormatPhase::None;
    return static_cast<FormatPhase>((selector - kFormat_ReadPrepare) % 4 + 1);
}
