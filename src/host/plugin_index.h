#pragma once
// The number by which the module knows each of its plug-ins. The host never sees it: it calls an entry point.

#include <cstdint>

enum PluginIndex : int32_t {
    kPlugin_BMP,
    kPlugin_GIF,
    kPlugin_AIFF,
    kPlugin_OpenEXR,
    kPlugin_PNG,
    kPlugin_Targa,
    kPlugin_ElectricImage,

    kPlugin_ColorHalftone,
    kPlugin_CropPhotos,
    kPlugin_Crystallize,
    kPlugin_Deinterlace,
    kPlugin_Displace,
    kPlugin_Extrude,
    kPlugin_Fibers,
    kPlugin_Hsbhsl,
    kPlugin_LensFlare,
    kPlugin_Mezzotint,
    kPlugin_RadialBlur,
    kPlugin_Ripple,
    kPlugin_Pinch,
    kPlugin_Pointillize,
    kPlugin_Polar,
    kPlugin_Shear,
    kPlugin_SmartBlur,
    kPlugin_Spherize,
    kPlugin_Tiles,
    kPlugin_Twirl,
    kPlugin_Wave,
    kPlugin_Wind,
    kPlugin_ZigZag,

    kPlugin_DraftelExport,

    kPluginCount,
};
