// What the host calls: one function for each plug-in. The selector says which phase of the work is due; the
// record belongs to the kind of plug-in (the about record at selector 0); the data word is the plug-in's own
// between the calls. A thread's first call makes the framework's variables for it.

#include "foundation/run/thread_variable.h"
#include "host/dispatch/dispatchers.h"

#define ENTRY(name, dispatch)                                                                                \
    extern "C" __declspec(dllexport) void Entry##name(int16_t selector, void* record, intptr_t* data,        \
                                                      ResultCode* result)                                    \
    {                                                                                                        \
        *result = Velmar::CThreadVariableBase::MakeAll() ? kNoError : kOutOfMemory;                          \
        if (*result == kNoError)                                                                             \
            dispatch(selector, record, data, result, kPlugin_##name);                                        \
    }
#define FORMAT(name) ENTRY(name, Project::DispatchFormatSelector)
#define FILTER(name) ENTRY(name, Project::DispatchFilterSelector)
#define EXPORT(name) ENTRY(name, Project::DispatchExportSelector)

FORMAT(BMP)
FORMAT(GIF)
FORMAT(AIFF)
FORMAT(OpenEXR)
FORMAT(PNG)
FORMAT(Targa)
FORMAT(ElectricImage)

FILTER(ColorHalftone)
FILTER(CropPhotos)
FILTER(Crystallize)
FILTER(Deinterlace)
FILTER(Displace)
FILTER(Extrude)
FILTER(Fibers)
FILTER(Hsbhsl)
FILTER(LensFlare)
FILTER(Mezzotint)
FILTER(RadialBlur)
FILTER(Ripple)
FILTER(Pinch)
FILTER(Pointillize)
FILTER(Polar)
FILTER(Shear)
FILTER(SmartBlur)
FILTER(Spherize)
FILTER(Tiles)
FILTER(Twirl)
FILTER(Wave)
FILTER(Wind)
FILTER(ZigZag)

EXPORT(DraftelExport)
