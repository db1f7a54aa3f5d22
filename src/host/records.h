#pragma once
// What the host and the module share in memory: the parameter records, one for each kind of plug-in, and
// the tables of host routines that they point to. The host owns every record; the module reads and writes
// the fields in place. The layouts are the host's, byte for byte.

#include "foundation/base/four_char.h"

#include <cstddef>
#include <cstdint>

using ResultCode = int16_t;  // 0 is success
using Fixed = int32_t;       // 16 fraction bits
using Fraction = int32_t;    // 30 fraction bits

constexpr Fixed kFixedOne = 0x10000;

// A relocatable block of the host: a pointer to the master pointer to the data.
using Handle = char**;
// A buffer that the host lends; opaque until locked.
using BufferId = struct HostBuffer*;

constexpr FourCharCode kHostSignature = "QVLX"_4cc;

// Result codes that the host knows.
constexpr ResultCode kNoError = 0;
constexpr ResultCode kGeneralFailure = 1;
constexpr ResultCode kReadError = -19;
constexpr ResultCode kWriteError = -20;
constexpr ResultCode kDiskFull = -34;
constexpr ResultCode kIoError = -36;
constexpr ResultCode kEndOfFile = -39;
constexpr ResultCode kFileNotFound = -43;
constexpr ResultCode kWriteProtected = -46;
constexpr ResultCode kParameterError = -50;
constexpr ResultCode kOutOfMemory = -108;
constexpr ResultCode kNullHandle = -109;
constexpr ResultCode kFreedHandle = -111;
constexpr ResultCode kUserCancelled = -128;
constexpr ResultCode kFilterBadParameters = -30100;  // also: a selector that the filter doesn't know
constexpr ResultCode kFilterBadMode = -30101;
constexpr ResultCode kExportBadParameters = -30200;
constexpr ResultCode kFormatBadParameters = -30500;
constexpr ResultCode kFormatCannotRead = -30501;
constexpr ResultCode kFormatDeclined = -30502;  // by the user, who was warned
constexpr ResultCode kHostLacksCapability = -30900;

enum ImageMode : int16_t {
    kMode_Bitmap,
    kMode_GrayScale,
    kMode_IndexedColor,
    kMode_RGBColor,
    kMode_CMYKColor,
    kMode_HSLColor,
    kMode_HSBColor,
    kMode_Multichannel,
    kMode_Duotone,
    kMode_LabColor,
    kMode_Gray16,
    kMode_RGB48,
    kMode_Lab48,
    kMode_CMYK64,
    kMode_DeepMultichannel,
    kMode_Duotone16,
    kMode_RGB96,
    kMode_Gray32,
};

#pragma pack(push, 4)

struct Point16 {
    int16_t v;
    int16_t h;
};

// Empty when bottom - top < 1 or right - left < 1.
struct Rect16 {
    int16_t top;
    int16_t left;
    int16_t bottom;
    int16_t right;
};

struct Point32 {
    int32_t v;
    int32_t h;
};

struct Rect32 {
    int32_t top;
    int32_t left;
    int32_t bottom;
    int32_t right;
};

#pragma pack(pop)

using AbortProc = uint8_t (*)();  // not 0: the user asked to stop
using ProgressProc = void (*)(int32_t done, int32_t total);
using AdvanceStateProc = ResultCode (*)();  // delivers the buffers for the rectangles now set
using HostProc = void (*)(int16_t selector, intptr_t* data);
using EventProc = void (*)(void* event);
using ColorServicesProc = ResultCode (*)(void* request);

// Every table of routines begins with its version and its count; routine k stands at offset 8 + 8k. A routine
// may be null even where the count covers it.

struct BufferProcs {
    int16_t version;
    int16_t routineCount;
    alignas(8) ResultCode (*allocate)(int32_t size, BufferId* buffer);
    char* (*lock)(BufferId buffer, uint8_t moveHigh);
    void (*unlock)(BufferId buffer);
    void (*free)(BufferId buffer);
    int32_t (*space)();
    void* reserved[3];
};
static_assert(offsetof(BufferProcs, allocate) == 8 && sizeof(BufferProcs) == 8 + 8 * 8);

struct HandleProcs {
    int16_t version;
    int16_t routineCount;
    alignas(8) Handle (*create)(int32_t size);
    void (*dispose)(Handle handle);
    int32_t (*getSize)(Handle handle);
    ResultCode (*setSize)(Handle handle, int32_t size);
    char* (*lock)(Handle handle, uint8_t moveHigh);
    void (*unlock)(Handle handle);
    void (*recoverSpace)(int32_t size);
    void (*disposeRegular)(Handle handle);
};
static_assert(offsetof(HandleProcs, create) == 8 && sizeof(HandleProcs) == 8 + 8 * 8);

struct ResourceProcs {
    int16_t version;
    int16_t routineCount;
    alignas(8) int16_t (*count)(FourCharCode type);
    Handle (*get)(FourCharCode type, int16_t index);
    void (*remove)(FourCharCode type, int16_t index);
    ResultCode (*add)(FourCharCode type, Handle data);
};
static_assert(offsetof(ResourceProcs, count) == 8);

// A simple value is pointer-sized; a complex one is a handle that the caller disposes of.
struct PropertyProcs {
    int16_t version;
    int16_t routineCount;
    alignas(8) ResultCode (*get)(FourCharCode signature, FourCharCode key, int32_t index, intptr_t* simple,
                                 Handle* complex);
    ResultCode (*set)(FourCharCode signature, FourCharCode key, int32_t index, intptr_t simple,
                      Handle complex);
};
static_assert(offsetof(PropertyProcs, get) == 8);

// One plane or several interleaved ones of 8-bit samples, as the sampling routines take them. For a source
// the bounds are (first low, second low, first high, second high) of its coordinates; for a destination
// (0, 0, rows, columns).
struct SampleBlock8 {
    char* data;
    Rect16 bounds;
    int32_t rowBytes;
    int32_t columnBytes;
    int16_t planes;  // only the routines for all planes read it
};

// The same for samples of any depth.
struct SampleBlockDeep {
    char* data;
    Rect32 bounds;
    int32_t rowBytes;
    int32_t columnBytes;
    int16_t planes;
    int16_t depth;
};

// The host's resampling routines. The coordinates are 16.16 numbers in the source's bounds, one entry for
// each destination pixel: a column, or a pair (row, column). Method 0 takes the nearest pixel.
struct SamplingProcs {
    int16_t version;
    int16_t routineCount;

    using Sample8 = ResultCode (*)(const SampleBlock8* source, const SampleBlock8* destination,
                                   const Rect16* area, const int32_t* coordinates, int16_t method);
    using SampleDeep = ResultCode (*)(const SampleBlockDeep* source, const SampleBlockDeep* destination,
                                      const Rect32* area, const int64_t* coordinates, int16_t method);

    alignas(8) Sample8 columnsOnePlane;
    Sample8 pointsOnePlane;
    Sample8 columnsAllPlanes;
    Sample8 pointsAllPlanes;
    SampleDeep columnsDeep;
    SampleDeep pointsDeep;
};
static_assert(offsetof(SamplingProcs, columnsOnePlane) == 8 && offsetof(SamplingProcs, pointsDeep) == 48);

// ---- scripting descriptors ---------------------------------------------------------------------------

using DescriptorReader = struct HostDescriptorReader*;
using DescriptorWriter = struct HostDescriptorWriter*;

struct ReadDescriptorProcs {
    int16_t version;
    int16_t routineCount;
    alignas(8) DescriptorReader (*open)(Handle descriptor, const FourCharCode* keys);
    ResultCode (*close)(DescriptorReader reader);
    uint8_t (*nextKey)(DescriptorReader reader, FourCharCode* key, FourCharCode* type, int32_t* flags);
    ResultCode (*getInteger)(DescriptorReader reader, int32_t* value);
    ResultCode (*getFloat)(DescriptorReader reader, double* value);
    ResultCode (*getUnitFloat)(DescriptorReader reader, FourCharCode* unit, double* value);
    ResultCode (*getBoolean)(DescriptorReader reader, uint8_t* value);
    ResultCode (*getText)(DescriptorReader reader, Handle* text);
    ResultCode (*getFile)(DescriptorReader reader, Handle* file);
    ResultCode (*getEnumeration)(DescriptorReader reader, FourCharCode* value);
    ResultCode (*getClass)(DescriptorReader reader, FourCharCode* value);
    ResultCode (*getReference)(DescriptorReader reader, Handle* reference);
    ResultCode (*getObject)(DescriptorReader reader, FourCharCode* type, Handle* descriptor);
    ResultCode (*getCount)(DescriptorReader reader, uint32_t* count);  // of the list that comes next
    ResultCode (*getData)(DescriptorReader reader, Handle* data);
    ResultCode (*getPinnedInteger)(DescriptorReader reader, int32_t minimum, int32_t maximum, int32_t* value);
    ResultCode (*getPinnedFloat)(DescriptorReader reader, const double* minimum, const double* maximum,
                                 double* value);
    ResultCode (*getPinnedUnitFloat)(DescriptorReader reader, const double* minimum, const double* maximum,
                                     FourCharCode* unit, double* value);
};
static_assert(offsetof(ReadDescriptorProcs, getPinnedInteger) == 8 + 8 * 15);
static_assert(sizeof(ReadDescriptorProcs) == 8 + 8 * 18);

struct WriteDescriptorProcs {
    int16_t version;
    int16_t routineCount;
    alignas(8) DescriptorWriter (*open)();
    ResultCode (*close)(DescriptorWriter writer, Handle* descriptor);
    ResultCode (*putInteger)(DescriptorWriter writer, FourCharCode key, int32_t value);
    ResultCode (*putFloat)(DescriptorWriter writer, FourCharCode key, const double* value);
    ResultCode (*putUnitFloat)(DescriptorWriter writer, FourCharCode key, FourCharCode unit,
                               const double* value);
    ResultCode (*putBoolean)(DescriptorWriter writer, FourCharCode key, uint8_t value);
    ResultCode (*putText)(DescriptorWriter writer, FourCharCode key, Handle text);
    ResultCode (*putFile)(DescriptorWriter writer, FourCharCode key, Handle file);
    ResultCode (*putEnumeration)(DescriptorWriter writer, FourCharCode key, FourCharCode type,
                                 FourCharCode value);
    ResultCode (*putClass)(DescriptorWriter writer, FourCharCode key, FourCharCode value);
    ResultCode (*putReference)(DescriptorWriter writer, FourCharCode key, Handle reference);
    ResultCode (*putObject)(DescriptorWriter writer, FourCharCode key, FourCharCode type, Handle descriptor);
    ResultCode (*putCount)(DescriptorWriter writer, FourCharCode key, uint32_t count);  // announces a list
    ResultCode (*putData)(DescriptorWriter writer, FourCharCode key, Handle data);
};
static_assert(offsetof(WriteDescriptorProcs, putObject) == 8 + 8 * 11);
static_assert(sizeof(WriteDescriptorProcs) == 8 + 8 * 14);

enum PlayInfo : int16_t {
    kPlay_WithoutAsking = 0,
    kPlay_ShowDialog = 1,
    kPlay_Silent = 2,
};

struct DescriptorParameters {
    int16_t version;
    int16_t playInfo;
    int16_t recordInfo;
    int16_t reserved;
    Handle descriptor;  // null when there is none; the module disposes of it after reading
    WriteDescriptorProcs* write;
    ReadDescriptorProcs* read;
};
static_assert(offsetof(DescriptorParameters, descriptor) == 8 && offsetof(DescriptorParameters, read) == 24);

// ---- suites ------------------------------------------------------------------------------------------

// The broker of all host suites, which suites.h lists.
struct BasicSuite {
    int32_t (*acquire)(const char* name, int32_t version, const void** suite);
    int32_t (*release)(const char* name, int32_t version);
    uint8_t (*isEqual)(const char* first, const char* second);
    int32_t (*allocate)(size_t size, void** block);
    int32_t (*free)(void* block);
    int32_t (*reallocate)(void* block, size_t size, void** newBlock);
    int32_t (*undefined)();
};

struct PlatformData {
    void* window;  // the host's main window
};

using PluginRef = struct HostPluginRef*;

// ---- pixel maps for the display callback -------------------------------------------------------------

struct PixelMask {
    PixelMask* next;
    char* data;
    int32_t rowBytes;
    int32_t columnBytes;
    int32_t kind;
};
static_assert(offsetof(PixelMask, kind) == 24);

struct PixelMap {
    int32_t version;
    Rect32 bounds;
    int32_t imageMode;
    int32_t rowBytes;
    int32_t columnBytes;
    int32_t planeBytes;
    int32_t reserved;
    char* data;
    void* matting;
    PixelMask* masks;
    int32_t maskPhaseRow;
    int32_t maskPhaseColumn;
    char laterVersions[16];
};
static_assert(offsetof(PixelMap, data) == 40 && offsetof(PixelMap, masks) == 56);
static_assert(offsetof(PixelMap, maskPhaseColumn) == 68 && sizeof(PixelMap) == 88);

using DisplayProc = ResultCode (*)(const PixelMap* pixels, const Rect32* source, int32_t row, int32_t column,
                                   void* deviceContext);

// The layers and channels of the document: document_info.h.
struct DocumentInfo;
struct ChannelPortProcs;

// ---- the records -------------------------------------------------------------------------------------

#pragma pack(push, 4)

// What the host puts into the parts of a buffer that lie beyond the image.
constexpr int16_t kPadding_RepeatEdge = -1;
constexpr int16_t kPadding_None = -2;

// Selector 0 of every plug-in.
struct AboutRecord {
    PlatformData* platformData;
    BasicSuite* basicSuite;
    PluginRef pluginRef;
};
static_assert(offsetof(AboutRecord, pluginRef) == 16);

// 32-bit forms of the filter record's sizes and rectangles. The host uses them in place of the 16-bit ones
// once the module has set inUse.
struct BigDocument {
    int32_t inUse;
    Point32 imageSize;
    Rect32 filterRect;
    Rect32 inRect;
    Rect32 outRect;
    Rect32 maskRect;
    Point32 floatCoord;
    Point32 wholeSize;
};
static_assert(offsetof(BigDocument, maskRect) == 60 && offsetof(BigDocument, wholeSize) == 84);

struct FilterRecord {
    int32_t serialNumber;
    AbortProc abortProc;
    ProgressProc progressProc;
    Handle parameters;  // the plug-in's own block; the host keeps it between runs
    Point16 imageSize;
    int16_t planes;
    Rect16 filterRect;
    char reserved1[14];
    int32_t maxSpace;     // what the host can lend
    int32_t bufferSpace;  // what the plug-in wants kept free for its own allocations
    Rect16 inRect;        // the module asks, the host delivers
    int16_t inLoPlane;
    int16_t inHiPlane;
    Rect16 outRect;
    int16_t outLoPlane;
    int16_t outHiPlane;
    char* inData;
    int32_t inRowBytes;
    char* outData;
    int32_t outRowBytes;
    uint8_t isFloating;
    uint8_t haveMask;
    uint8_t autoMask;  // the host applies the selection mask itself
    uint8_t reserved2;
    Rect16 maskRect;
    char* maskData;
    int32_t maskRowBytes;
    uint8_t background[4];
    uint8_t foreground[4];
    FourCharCode hostSignature;
    HostProc hostProc;
    int16_t imageMode;
    int16_t reserved3;
    Fixed hRes;  // pixels per inch
    Fixed vRes;
    Point16 floatCoord;
    Point16 wholeSize;
    char embeddedBlock[40];
    PlatformData* platformData;
    BufferProcs* bufferProcs;
    ResourceProcs* resourceProcs;
    EventProc eventProc;
    DisplayProc displayProc;
    HandleProcs* handleProcs;
    int32_t reserved4;
    int16_t filterCase;
    char reserved5[10];
    AdvanceStateProc advanceState;
    char reserved6[14];
    int16_t inputPadding;
    int16_t outputPadding;
    int16_t maskPadding;
    int8_t samplingSupport;
    char reserved7[3];
    Fixed inputRate;  // one pixel of the buffer for so many of the image
    Fixed maskRate;
    ColorServicesProc colorServices;
    int16_t inLayerPlanes;
    int16_t inTransparencyMask;
    int16_t inLayerMasks;
    int16_t inInvertedLayerMasks;
    int16_t reserved8;
    int16_t outLayerPlanes;
    int16_t outTransparencyMask;
    int16_t outLayerMasks;
    int16_t outInvertedLayerMasks;
    char reserved9[22];
    int32_t inColumnBytes;
    int32_t reserved10;
    int32_t outColumnBytes;
    int32_t reserved11;
    SamplingProcs* samplingProcs;
    PropertyProcs* propertyProcs;
    char reserved12[32];
    DescriptorParameters* descriptorParameters;
    char reserved13[8];
    ChannelPortProcs* channelPortProcs;
    DocumentInfo* documentInfo;
    BasicSuite* basicSuite;
    PluginRef pluginRef;
    int32_t depth;  // bits a channel: 8, 16 (0 to 32768) or 32 (floats)
    Handle colorProfile;
    int32_t reserved14;
    int32_t canUseColorProfile;
    int32_t reserved15;
    BigDocument* bigDocument;
    char reserved16[512];
};

struct ExportRecord {
    int32_t serialNumber;
    int32_t reserved1;
    AbortProc abortProc;
    ProgressProc progressProc;
    int32_t maxData;  // what the host can lend
    int16_t imageMode;
    int16_t imageHeight;
    int16_t imageWidth;
    int16_t depth;
    int16_t planes;
    int16_t reserved2;
    Fixed hRes;
    Fixed vRes;
    Rect16 rect;  // the area that the module asks for
    int16_t loPlane;
    int16_t hiPlane;
    char reserved3[1052];
    FourCharCode hostSignature;
    int32_t reserved4;
    HostProc hostProc;
    char reserved5[12];
    char embeddedBlock[40];
    int32_t reserved6;
    PlatformData* platformData;
    BufferProcs* bufferProcs;
    ResourceProcs* resourceProcs;
    EventProc eventProc;
    DisplayProc displayProc;
    HandleProcs* handleProcs;
    ColorServicesProc colorServices;
    char reserved7[8];
    AdvanceStateProc advanceState;
    char reserved8[16];
    SamplingProcs* samplingProcs;
    char reserved9[8];
    PropertyProcs* propertyProcs;
    DescriptorParameters* descriptorParameters;
    char reserved10[8];
    ChannelPortProcs* channelPortProcs;
    DocumentInfo* documentInfo;
    BasicSuite* basicSuite;
    PluginRef pluginRef;
    char reserved11[28];
    int32_t hostSupports32BitCoordinates;
    int32_t pluginUses32BitCoordinates;
    int32_t imageHeight32;
    int32_t imageWidth32;
    char reserved12[512];
};

struct FormatRecord {
    int32_t serialNumber;
    AbortProc abortProc;
    ProgressProc progressProc;
    int32_t maxData;      // what the host can lend; at a prepare selector the module answers what it needs
    int32_t minDataSize;  // the expected size of the file, from the estimate selectors
    int32_t maxDataSize;
    int16_t imageMode;
    int16_t imageHeight;
    int16_t imageWidth;
    int16_t depth;
    int16_t planes;
    int16_t openForPreview;
    Fixed hRes;
    Fixed vRes;
    uint8_t redTable[256];
    uint8_t greenTable[256];
    uint8_t blueTable[256];
    char* data;  // the band that changes hands at the next advance state; null when there is none
    Rect16 rect;
    int16_t loPlane;
    int16_t hiPlane;
    int16_t columnBytes;
    int16_t reserved1;
    int32_t rowBytes;
    int32_t planeBytes;
    int16_t planeMap[16];
    uint32_t supportedModes;  // bit n: the host accepts image mode n
    Handle options;           // the format's own settings; the host keeps them with the document
    Handle (*newHandle)(int32_t size);
    Handle imageResources;
    int32_t imageResourcesSize;
    int32_t reserved2;
    FourCharCode hostSignature;
    HostProc hostProc;
    const void* file;  // names the open document's file to the support library; the module passes it on
    Fixed displayPrimaries[8];  // where white, red, green and blue lie, x and y each
    char embeddedBlock[40];
    PlatformData* platformData;
    BufferProcs* bufferProcs;
    ResourceProcs* resourceProcs;
    EventProc eventProc;
    DisplayProc displayProc;
    HandleProcs* handleProcs;
    int32_t reserved4;
    ColorServicesProc colorServices;
    AdvanceStateProc advanceState;
    PropertyProcs* propertyProcs;
    SamplingProcs* samplingProcs;
    char reserved5[8];
    DescriptorParameters* descriptorParameters;
    char reserved6[12];
    BasicSuite* basicSuite;
    PluginRef pluginRef;
    int32_t transparencyPlane;  // the plane's number; not above 0: none
    int32_t transparencyMode;   // 1: alpha travels as transparency
    FourCharCode propertyKey;   // what selector 18 asks for
    int32_t propertyAnswer;
    int32_t transparentIndex;  // of an indexed image; not 0 .. 255: none
    int32_t colorTableSize;    // entries that an indexed image uses
    int32_t maximumSample;     // white in a 16-bit image; the host's own is 32768, a reader may say 65535
    Handle colorProfile;       // the document's; a format that reads leaves one to the host
    int32_t colorProfileSize;
    int32_t canUseColorProfile;
    char reserved7[8];
    ChannelPortProcs* channelPortProcs;
    DocumentInfo* documentInfo;
    char reserved8[8];
    int32_t hostSupports32BitCoordinates;
    int32_t pluginUses32BitCoordinates;
    int32_t imageHeight32;
    int32_t imageWidth32;
    Rect32 rect32;
    char reserved9[512];
};

#pragma pack(pop)

#define AT(record, field, offset) static_assert(offsetof(record, field) == offset)
AT(FilterRecord, abortProc, 4);
AT(FilterRecord, parameters, 20);
AT(FilterRecord, filterRect, 34);
AT(FilterRecord, maxSpace, 56);
AT(FilterRecord, inRect, 64);
AT(FilterRecord, outRect, 76);
AT(FilterRecord, inData, 88);
AT(FilterRecord, outData, 100);
AT(FilterRecord, isFloating, 112);
AT(FilterRecord, maskRect, 116);
AT(FilterRecord, maskData, 124);
AT(FilterRecord, background, 136);
AT(FilterRecord, hostSignature, 144);
AT(FilterRecord, hostProc, 148);
AT(FilterRecord, imageMode, 156);
AT(FilterRecord, hRes, 160);
AT(FilterRecord, wholeSize, 172);
AT(FilterRecord, embeddedBlock, 176);
AT(FilterRecord, platformData, 216);
AT(FilterRecord, bufferProcs, 224);
AT(FilterRecord, eventProc, 240);
AT(FilterRecord, handleProcs, 256);
AT(FilterRecord, filterCase, 268);
AT(FilterRecord, advanceState, 280);
AT(FilterRecord, inputPadding, 302);
AT(FilterRecord, samplingSupport, 308);
AT(FilterRecord, inputRate, 312);
AT(FilterRecord, colorServices, 320);
AT(FilterRecord, inLayerPlanes, 328);
AT(FilterRecord, outLayerPlanes, 338);
AT(FilterRecord, outInvertedLayerMasks, 344);
AT(FilterRecord, inColumnBytes, 368);
AT(FilterRecord, outColumnBytes, 376);
AT(FilterRecord, samplingProcs, 384);
AT(FilterRecord, propertyProcs, 392);
AT(FilterRecord, descriptorParameters, 432);
AT(FilterRecord, channelPortProcs, 448);
AT(FilterRecord, documentInfo, 456);
AT(FilterRecord, basicSuite, 464);
AT(FilterRecord, depth, 480);
AT(FilterRecord, colorProfile, 484);
AT(FilterRecord, canUseColorProfile, 496);
AT(FilterRecord, bigDocument, 504);

AT(ExportRecord, abortProc, 8);
AT(ExportRecord, maxData, 24);
AT(ExportRecord, imageMode, 28);
AT(ExportRecord, imageWidth, 32);
AT(ExportRecord, hRes, 40);
AT(ExportRecord, hostSignature, 1112);
AT(ExportRecord, hostProc, 1120);
AT(ExportRecord, embeddedBlock, 1140);
AT(ExportRecord, platformData, 1184);
AT(ExportRecord, colorServices, 1232);
AT(ExportRecord, advanceState, 1248);
AT(ExportRecord, samplingProcs, 1272);
AT(ExportRecord, propertyProcs, 1288);
AT(ExportRecord, descriptorParameters, 1296);
AT(ExportRecord, channelPortProcs, 1312);
AT(ExportRecord, pluginRef, 1336);
AT(ExportRecord, hostSupports32BitCoordinates, 1372);
AT(ExportRecord, imageWidth32, 1384);

AT(FormatRecord, abortProc, 4);
AT(FormatRecord, maxData, 20);
AT(FormatRecord, hostSignature, 920);
AT(FormatRecord, hostProc, 924);
AT(FormatRecord, embeddedBlock, 972);
AT(FormatRecord, platformData, 1012);
AT(FormatRecord, eventProc, 1036);
AT(FormatRecord, handleProcs, 1052);
AT(FormatRecord, colorServices, 1064);
AT(FormatRecord, propertyProcs, 1080);
AT(FormatRecord, samplingProcs, 1088);
AT(FormatRecord, descriptorParameters, 1104);
AT(FormatRecord, basicSuite, 1124);
AT(FormatRecord, channelPortProcs, 1192);
AT(FormatRecord, hostSupports32BitCoordinates, 1216);
#undef AT
