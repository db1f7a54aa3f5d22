#include "host/selectors.h"
#include "tests/host/dispatch/probes.h"

// clang-format off
#define ENTRIES(X) \
    X(BMP) X(GIF) X(AIFF) X(OpenEXR) X(PNG) X(Targa) X(ElectricImage) X(ColorHalftone) X(CropPhotos) \
    X(Crystallize) X(Deinterlace) X(Displace) X(Extrude) X(Fibers) X(Hsbhsl) X(LensFlare) X(Mezzotint) \
    X(RadialBlur) X(Ripple) X(Pinch) X(Pointillize) X(Polar) X(Shear) X(SmartBlur) X(Spherize) X(Tiles) \
    X(Twirl) X(Wave) X(Wind) X(ZigZag) X(DraftelExport)
// clang-format on

extern "C" {
#define DECLARE(name) void Entry##name(int16_t selector, void* record, intptr_t* data, ResultCode* result);
ENTRIES(DECLARE)
#undef DECLARE
}

namespace Project {
namespace {

constexpr struct {
    const char* name;
    PluginIndex index;
    void (*entry)(int16_t, void*, intptr_t*, ResultCode*);
} kEntries[] = {
#define ROW(name) {#name, kPlugin_##name, Entry##name},
    ENTRIES(ROW)
#undef ROW
};
static_assert(std::size(kEntries) == kPluginCount);

constexpr ResultCode kMainFails = -30555;

// What the host hears of a main that fails at the selector.
ResultCode ExpectedFromFilter(int16_t selector)
{
    return selector >= kFilter_Parameters && selector <= kFilter_Finish ? kMainFails : kNoError;
}

ResultCode ExpectedFromExport(int16_t selector)
{
    const bool tells =
        selector == kExport_Prepare || selector == kExport_Start || selector == kExport_Continue;
    return tells ? kGeneralFailure : kNoError;
}

ResultCode ExpectedFromFormat(int16_t selector)
{
    if (selector == 17)
        return kFormatCannotRead;
    const std::initializer_list<int16_t> telling = {1,  2,  3,  5,  6,  7,  9,  10, 11,
                                                    13, 14, 15, 16, 35, 36, 38, 39};
    return std::ranges::count(telling, selector) ? kMainFails : kNoError;
}

// There is no plug-in behind these entries: what would need one fails.
ResultCode ExpectedFromNobody(int16_t selector)
{
    const std::initializer_list<int16_t> others = {3,  4,  7,  8,  11, 12, 18, 19, 25,
                                                   35, 36, 37, 38, 39, 40, 41, -1};
    return std::ranges::count(others, selector) ? kNoError : kGeneralFailure;
}

bool IsFormat(PluginIndex index)
{
    return index < kPlugin_ColorHalftone;
}

int16_t BeginOf(PluginIndex index)
{
    if (IsFormat(index))
        return kFormat_WriteStart;
    return index == kPlugin_DraftelExport ? int16_t{kExport_Start} : int16_t{kFilter_Start};
}

int16_t FinishOf(PluginIndex index)
{
    if (IsFormat(index))
        return kFormat_WriteFinish;
    return index == kPlugin_DraftelExport ? int16_t{kExport_Finish} : int16_t{kFilter_Finish};
}

class EntryPoints : public WithProbes {
protected:
    ResultCode Call(decltype(kEntries[0])& plugin, int16_t selector)
    {
        ResultCode result = 77;
        void* record = selector == 0 ? static_cast<void*>(&m_about) : &m_record;
        plugin.entry(selector, record, &m_data, &result);
        return result;
    }

private:
    AboutRecord m_about = {};
    // Of any kind: the longest is the export's.
    alignas(16) char m_record[sizeof(ExportRecord) + sizeof(FormatRecord)] = {};
    intptr_t m_data = 0;
};

TEST_F(EntryPoints, AnswerEverySelector)
{
    for (const auto& plugin : kEntries) {
        const bool isExport = plugin.index == kPlugin_DraftelExport;
        const bool isEmpty = plugin.index == kPlugin_GIF || plugin.index == kPlugin_PNG ||
                             plugin.index == kPlugin_ElectricImage;
        const int16_t begin = BeginOf(plugin.index);
        const int16_t finish = FinishOf(plugin.index);
        const auto expected = isEmpty                  ? ExpectedFromNobody
                              : IsFormat(plugin.index) ? ExpectedFromFormat
                              : isExport               ? ExpectedFromExport
                                                       : ExpectedFromFilter;
        for (int16_t selector = -1; selector <= 41; ++selector) {
            SCOPED_TRACE(std::string(plugin.name) + " " + std::to_string(selector));
            probeLog.answer = kNoError;
            EXPECT_EQ(Call(plugin, begin), isEmpty ? kGeneralFailure : kNoError);
            probeLog.answer = kMainFails;
            EXPECT_EQ(Call(plugin, selector), expected(selector));
            probeLog.answer = kNoError;
            const bool isFileLost = IsFormat(plugin.index) && probeLog.living == 0;
            EXPECT_EQ(Call(plugin, finish), isFileLost ? kGeneralFailure : kNoError);
        }
    }
}

TEST_F(EntryPoints, ReachTheirOwnPlugIn)
{
    for (const auto& plugin : kEntries) {
        probeLog.calls.clear();
        const int16_t begin = BeginOf(plugin.index);
        if (Call(plugin, begin) != kNoError)
            continue;
        EXPECT_EQ(probeLog.calls, (std::vector<ProbeCall>{{plugin.index, begin}}));
        Call(plugin, FinishOf(plugin.index));
    }
}

}  // namespace
}  // namespace Project
