#pragma once
// The host's suites: tables of routines that the module acquires by name and version and gives back after
// use. A table holds more routines than are named here; those that the module doesn't call are left blank.
// Where nothing else is said, a routine answers 0 for success.

#include "host/document_info.h"

#include <utility>

using ZString = struct HostZString*;  // a text of the host, released through its suite
using Descriptor = struct HostDescriptor*;
using DescriptorList = struct HostDescriptorList*;
using DescriptorReference = struct HostDescriptorReference*;

// The host may lend less than asked, but not less than the minimum; the size is updated.
struct BufferSuite {
    static constexpr const char* kName = "Lumeno Buffer Suite for Plug-ins";
    static constexpr int32_t kVersion = 1;

    char* (*allocate)(uint32_t* size, uint32_t minimumSize);
    void (*free)(char** buffer);
    uint32_t (*space)();
};

// ---- texts -------------------------------------------------------------------------------------------

struct ZStringSuite {
    static constexpr const char* kName = "TVK ZString Suite";
    static constexpr int32_t kVersion = 1;

    int32_t (*makeFromUnicode)(const char16_t* text, uint32_t units, ZString* string);
    void* blank1[12];
    int32_t (*release)(ZString string);
    void* blank2[3];
    uint32_t (*getLength)(ZString string);  // in UTF-16 units, with the terminator
    int32_t (*copy)(ZString string, uint32_t units, char16_t* text);
};
static_assert(offsetof(ZStringSuite, release) == 8 * 13 && offsetof(ZStringSuite, copy) == 8 * 18);

struct ZStringSuite2 : ZStringSuite {
    static constexpr int32_t kVersion = 2;
};

struct ZStringDictionarySuite {
    static constexpr const char* kName = "TVK ZString Dictionary Suite";
    static constexpr int32_t kVersion = 1;

    void* blank[2];
    int32_t (*find)(PluginRef plugin, const char* key, ZString* string);
};
static_assert(offsetof(ZStringDictionarySuite, find) == 8 * 2);

// Looks up a key, whose first byte is its length, and answers the number of UTF-16 units with the terminator.
using LocalizeProc = int32_t (*)(const uint8_t* key, char16_t* text, int32_t capacity);

struct UtilitiesSuite {
    static constexpr const char* kName = "Lumeno Utilities Suite for Plug-ins";
    static constexpr int32_t kVersion = 1;

    int32_t (*pathFromFile)(Handle file, char16_t* path, int32_t capacity);
    int32_t (*fileFromPath)(const char16_t* path, Handle* file);
    void* blank[2];
    LocalizeProc localize;
};
static_assert(offsetof(UtilitiesSuite, localize) == 8 * 4);

struct QuorvaneSuite {
    static constexpr const char* kName = "OS Direct Quorvane Suite";
    static constexpr int32_t kVersion = 3;

    void* blank[16];
    LocalizeProc localize;
};
static_assert(offsetof(QuorvaneSuite, localize) == 8 * 16);

// ---- the host's user interface -----------------------------------------------------------------------

struct PaletteSuite {
    static constexpr const char* kName = "Lumeno Palette Suite";
    static constexpr int32_t kVersion = 1;

    int32_t (*hidePalettes)(int32_t hide);  // 0 shows them again
};

// The version is the suite's own; the routines stand where they always did.
template <int32_t version>
struct UIHooksSuite {
    static constexpr const char* kName = "Lumeno UIHooks Suite for Plug-ins";
    static constexpr int32_t kVersion = version;

    void* blank1[7];
    int32_t (*getPluginName)(PluginRef plugin, ZString* name);
    void* blank2[2];
    void* (*getMainWindow)();
};
static_assert(offsetof(UIHooksSuite<4>, getPluginName) == 8 * 7);
static_assert(offsetof(UIHooksSuite<4>, getMainWindow) == 8 * 10);

template <int32_t version>
struct HelpSuite {
    static constexpr const char* kName = "Lumeno Help Suite for Plug-ins";
    static constexpr int32_t kVersion = version;

    void* blank[9];
    uint8_t (*isSecondEdition)();
};
static_assert(offsetof(HelpSuite<2>, isSecondEdition) == 8 * 9);

template <int32_t version>
struct MouseTrackingSuite {
    static constexpr const char* kName = "Lumeno Mouse Tracking Suite for Plug-ins";
    static constexpr int32_t kVersion = version;
};

struct FeatureSuite {
    static constexpr const char* kName = "Lumeno Feature Suite for Plug-ins";
    static constexpr int32_t kVersion = 1;
};

struct UsageSuite {
    static constexpr const char* kName = "Tarvik Vistrel Suite";
    static constexpr int32_t kVersion = 1;
};

// The host asks the callback to describe the plug-in's dialog. What it calls it with depends on the kind.
struct PluginStateSuite {
    static constexpr const char* kName = "Lumeno Plugin State Suite for Plug-ins";
    static constexpr int32_t kVersion = 1;

    enum Kind : int32_t { kFilter = 2, kFormat = 4 };
    using FilterCallback = uint8_t (*)(int32_t event, Descriptor* description, FourCharCode eventCode);
    using FormatCallback = uint8_t (*)(void* context, int32_t index, Descriptor* description,
                                       FourCharCode eventCode);

    int32_t (*enter)(PluginRef plugin, int32_t version, int32_t kind, int32_t index, void* callback);
    int32_t (*leave)(PluginRef plugin);
};

// How long the host shows a frame of an animation, and what becomes of it then.
struct AnimationFrame {
    enum Disposal : uint8_t { kStays, kGivesWay, kUnspecified };

    int32_t delay;  // in hundredths of a second
    uint8_t disposal;
    char reserved[3];
};
static_assert(sizeof(AnimationFrame) == 8);

struct AnimationSuite {
    static constexpr const char* kName = "Lumeno Animation Suite for Plug-ins";
    static constexpr int32_t kVersion = 3;

    void* blank[8];
    // Answers 'stop' when the user doesn't want the file any more. It is played for ever when the count is 0.
    FourCharCode (*setFrames)(const AnimationFrame* frames, int32_t count, int32_t playCount, int32_t mode);
};
static_assert(offsetof(AnimationSuite, setFrames) == 8 * 8);

// ---- pixels ------------------------------------------------------------------------------------------

// Memory of the module for the samples of one plane. Samples of more than 8 bits are native words.
struct PixelMemory {
    void* data;
    int32_t rowBits;     // from one row to the next
    int32_t columnBits;  // from one sample to the next
    int32_t bitOffset;   // of the first sample
    int32_t depth;       // bits a sample
};
static_assert(offsetof(PixelMemory, rowBits) == 8 && sizeof(PixelMemory) == 24);

// The host's document through ports, beside the table of the records. Level 0 of a port is its full size.
// Reading updates the rectangle to what was read. 'STOP' and 'stop' say that the user wants no more.
template <int32_t version>
struct ChannelPortsSuite {
    static constexpr const char* kName = "Lumeno ChannelPorts Suite for Plug-ins";
    static constexpr int32_t kVersion = version;

    int32_t (*getDepth)(ChannelPort port, int32_t level, int32_t* depth);
    int32_t (*getPixelBounds)(ChannelPort port, int32_t level, Rect32* bounds);
    int32_t (*getWriteLimits)(ChannelPort port, int32_t level, Rect32* limits);
    int32_t (*read)(ChannelPort port, int32_t level, Rect32* rect, const PixelMemory* memory);
    int32_t (*writeBaseLevel)(ChannelPort port, const Rect32* rect, const PixelMemory* memory);
    int32_t (*create)(ChannelPort* port, const Rect32* rect, int32_t depth, uint8_t isGlobalSelection);
    int32_t (*dispose)(ChannelPort* port);
};
static_assert(offsetof(ChannelPortsSuite<2>, dispose) == 8 * 6);

// Converts colours in place. Each has four components, of which the first doesn't count; they run up to 255
// or 32768. The spaces go by the host's numbers.
struct ColorSpaceSuite {
    static constexpr const char* kName = "Lumeno ColorSpace Suite for Plug-ins";
    static constexpr int32_t kVersion = 1;

    enum Space : int32_t { kRGB, kHSB, kCMYK, kLab, kGray, kHSL };

    void* blank[6];
    int32_t (*convert8)(int32_t from, int32_t to, uint8_t (*colors)[4], int32_t count);
    int32_t (*convert16)(int32_t from, int32_t to, uint16_t (*colors)[4], int32_t count);
};
static_assert(offsetof(ColorSpaceSuite, convert8) == 8 * 6);

// Runs a part of the plug-in's work as a task of the host's own, inside of the call, and answers the task's
// code. The part is so much of the whole; the counter tells afterwards how far the host has counted.
struct ProgressSuite {
    static constexpr const char* kName = "Lumeno Progress Suite for Plug-ins";
    static constexpr int32_t kVersion = 1;

    using Task = int32_t (*)(void* context);

    int32_t (*runTask)(int32_t part, int32_t* counter, int32_t whole, Task task, void* context);
};

// ---- descriptors -------------------------------------------------------------------------------------

struct DescriptorControlSuite {
    static constexpr const char* kName = "Lumeno Action Control Suite";
    static constexpr int32_t kVersion = 3;

    void* blank;
    int32_t (*getCode)(const char* text, FourCharCode* code);  // of a key, class or event known by a text
};
static_assert(offsetof(DescriptorControlSuite, getCode) == 8);

struct DescriptorSuite {
    static constexpr const char* kName = "Lumeno Action Descriptor Suite";
    static constexpr int32_t kVersion = 5;

    int32_t (*make)(Descriptor* descriptor);
    int32_t (*free)(Descriptor descriptor);
    int32_t (*makeFromHandle)(Handle handle, Descriptor* descriptor);
    int32_t (*makeHandle)(Descriptor descriptor, Handle* handle);
    int32_t (*hasKey)(Descriptor descriptor, FourCharCode key, uint8_t* has);
    int32_t (*getInteger)(Descriptor descriptor, FourCharCode key, int32_t* value);
    int32_t (*getBoolean)(Descriptor descriptor, FourCharCode key, uint8_t* value);
    int32_t (*getEnumeration)(Descriptor descriptor, FourCharCode key, FourCharCode* type,
                              FourCharCode* value);
    int32_t (*getFile)(Descriptor descriptor, FourCharCode key, Handle* file);
    int32_t (*putInteger)(Descriptor descriptor, FourCharCode key, int32_t value);
    int32_t (*putFloat)(Descriptor descriptor, FourCharCode key, double value);
    int32_t (*putEnumeration)(Descriptor descriptor, FourCharCode key, FourCharCode type, FourCharCode value);
    int32_t (*putString)(Descriptor descriptor, FourCharCode key, const char* text);
    int32_t (*putBoolean)(Descriptor descriptor, FourCharCode key, uint8_t value);
    int32_t (*putList)(Descriptor descriptor, FourCharCode key, DescriptorList list);
    int32_t (*putObject)(Descriptor descriptor, FourCharCode key, FourCharCode type, Descriptor object);
    int32_t (*putFile)(Descriptor descriptor, FourCharCode key, Handle file);
    int32_t (*putData)(Descriptor descriptor, FourCharCode key, int32_t size, const void* data);
    int32_t (*getDataSize)(Descriptor descriptor, FourCharCode key, int32_t* size);
    int32_t (*getData)(Descriptor descriptor, FourCharCode key, void* data);
    int32_t (*getReference)(Descriptor descriptor, FourCharCode key, DescriptorReference* reference);
    int32_t (*putReference)(Descriptor descriptor, FourCharCode key, DescriptorReference reference);
    void* blank[19];
    int32_t (*putText)(Descriptor descriptor, FourCharCode key, ZString text);
};
static_assert(offsetof(DescriptorSuite, putInteger) == 8 * 9 &&
              offsetof(DescriptorSuite, putString) == 8 * 12);
static_assert(offsetof(DescriptorSuite, putObject) == 8 * 15 && offsetof(DescriptorSuite, putText) == 8 * 41);

struct DescriptorListSuite {
    static constexpr const char* kName = "Lumeno Action List Suite";
    static constexpr int32_t kVersion = 3;

    int32_t (*make)(DescriptorList* list);
    int32_t (*free)(DescriptorList list);
    void* blank1[3];
    int32_t (*putFloat)(DescriptorList list, double value);
    void* blank2[4];
    int32_t (*putObject)(DescriptorList list, FourCharCode type, Descriptor object);
};
static_assert(offsetof(DescriptorListSuite, putFloat) == 8 * 5 &&
              offsetof(DescriptorListSuite, putObject) == 8 * 10);

struct DescriptorReferenceSuite {
    static constexpr const char* kName = "Lumeno Action Reference Suite";
    static constexpr int32_t kVersion = 3;

    int32_t (*make)(DescriptorReference* reference);
    int32_t (*free)(DescriptorReference reference);
    int32_t (*getName)(DescriptorReference reference, ZString* name);
    int32_t (*putName)(DescriptorReference reference, FourCharCode type, ZString name);
};

// The record's table of property routines, for a plug-in that has no record yet.
struct PropertySuite : PropertyProcs {
    static constexpr const char* kName = "Lumeno Property Suite for Plug-ins";
    static constexpr int32_t kVersion = 1;
};

// ---- use ---------------------------------------------------------------------------------------------

// A suite while it is acquired. Converts to false where the host hasn't got it.
template <typename Suite>
class AcquiredSuite {
public:
    AcquiredSuite() = default;
    explicit AcquiredSuite(const BasicSuite* broker) { Acquire(broker); }
    AcquiredSuite(AcquiredSuite&& other) noexcept
        : m_broker(other.m_broker)
        , m_suite(std::exchange(other.m_suite, nullptr))
    {
    }
    AcquiredSuite& operator=(AcquiredSuite&& other) noexcept
    {
        std::swap(m_broker, other.m_broker);
        std::swap(m_suite, other.m_suite);
        return *this;
    }
    ~AcquiredSuite()
    {
        if (m_suite)
            m_broker->release(Suite::kName, Suite::kVersion);
    }

    // Asks a host once.
    const Suite* Acquire(const BasicSuite* broker)
    {
        if (m_suite || !broker || broker == m_broker)
            return m_suite;
        m_broker = broker;
        const void* suite = nullptr;
        if (broker->acquire(Suite::kName, Suite::kVersion, &suite) == 0)
            m_suite = static_cast<const Suite*>(suite);
        return m_suite;
    }

    const Suite* Get() const { return m_suite; }
    const Suite* operator->() const { return m_suite; }
    explicit operator bool() const { return m_suite != nullptr; }

private:
    const BasicSuite* m_broker = nullptr;
    const Suite* m_suite = nullptr;
};

// A descriptor or a list, given back to its suite.
template <typename Suite, typename Object>
struct HeldObject {
    explicit HeldObject(const Suite* suite)
        : suite(suite)
    {
    }
    ~HeldObject()
    {
        if (object)
            suite->free(object);
    }
    HeldObject(const HeldObject&) = delete;
    HeldObject& operator=(const HeldObject&) = delete;

    const Suite* suite;
    Object object = nullptr;
};
using HeldDescriptor = HeldObject<DescriptorSuite, Descriptor>;
using HeldDescriptorList = HeldObject<DescriptorListSuite, DescriptorList>;
using HeldDescriptorReference = HeldObject<DescriptorReferenceSuite, DescriptorReference>;
