/*
 * Checks the base class of filter plug-ins against a small host made of plain functions. The
 * fixture fills a filter record with that host's tables, and Call hands it to the filter, which
 * then fetches properties and suites through them. The host's answers and its log live in
 * variables of the file, since its functions have no object to keep them in; the fixture clears
 * them before each test.
 */
#include "host/bridge/lumeno_error.h"
#include "host/bridge/lumeno_filter.h"
#include "host/selectors.h"
#include "imaging/heap/virtual_heap.h"

#include <gmock/gmock.h>
#include <map>

namespace Velmar {
namespace {

using testing::ElementsAre;

// ---- a host with properties and suites -----------------------------------------------------------------

std::map<FourCharCode, intptr_t> properties;
// Name and version make up the key, so "Lumeno Palette Suite1" is version 1. Only addresses are
// kept: an offered suite must live as long as the filter may use it.
std::map<std::string, const void*> suites;
// A plus is a suite handed out, a question mark one that the host lacks, and a minus one given
// back.
std::vector<std::string> suiteLog;

ResultCode GetHostProperty(FourCharCode, FourCharCode key, int32_t, intptr_t* simple, Handle*)
{
    // An unknown key leaves the caller's value untouched, and the error code is the only sign of
    // it.
    if (!properties.contains(key))
        return kParameterError;
    *simple = properties[key];
    return kNoError;
}

int32_t AcquireSuite(const char* name, int32_t version, const void** suite)
{
    const std::string key = name + std::to_string(version);
    suiteLog.push_back((suites.contains(key) ? "+" : "?") + key);
    if (!suites.contains(key))
        return 1;
    *suite = suites[key];
    return 0;
}

int32_t ReleaseSuite(const char* name, int32_t version)
{
    suiteLog.push_back("-" + (name + std::to_string(version)));
    return 0;
}

template <typename Suite>
void Offer(const Suite& suite)
{
    suites[Suite::kName + std::to_string(Suite::kVersion)] = &suite;
}

class Filter : public CLumenoFilter {
public:
    using CLumenoFilter::EnterHook;
    using CLumenoFilter::LeaveHook;

    bool hidesPalettes = false;

private:
    bool HidesHostPalettes() const override { return hidesPalettes; }
    void CallSelector(int16_t) override {}
    bool SplitMemoryBudget(uint32_t total, uint32_t& framework, uint32_t& filter) const override
    {
        // The product needs 64 bits, since four times a large total would overflow 32.
        framework = static_cast<uint32_t>(uint64_t{total} * 4 / 5);
        // The remainder, not a fifth, so that no byte is lost to rounding.
        filter = total - framework;
        return true;
    }
};

class Bridge : public testing::Test {
protected:
    Bridge()
    {
        properties.clear();
        suites.clear();
        suiteLog.clear();
        m_record.hostSignature = kHostSignature;
        m_record.propertyProcs = &m_propertyProcs;
        m_record.basicSuite = &m_broker;
    }
    ~Bridge() override
    {
        // Goes first, because the filter gives its suites back when it is destroyed and may still
        // need the services.
        m_filter.reset();
        CService::ShutDown();
    }

    Filter& Call(int16_t selector = kFilter_Continue)
    {
        // Passes the record anew, so changes to it count from here on.
        m_filter->Call(selector, &m_record, &m_data);
        return *m_filter;
    }

    PropertyProcs m_propertyProcs = {1, 2, GetHostProperty, nullptr};
    BasicSuite m_broker = {AcquireSuite, ReleaseSuite, nullptr, nullptr, nullptr, nullptr, nullptr};
    FilterRecord m_record = {};
    intptr_t m_data = 0;
    std::unique_ptr<Filter> m_filter = std::make_unique<Filter>();
};

TEST_F(Bridge, CallsNoRoutineThatATableDoesNotCount)
{
    // Static because a lambda used as a plain function pointer can't capture anything.
    static std::vector<int> disposedWith;
    disposedWith.clear();
    HandleProcs procs = {};
    procs.dispose = [](Handle) { disposedWith.push_back(1); };
    procs.disposeRegular = [](Handle) { disposedWith.push_back(7); };
    m_record.handleProcs = &procs;
    char* block = nullptr;
    // With 1 routine neither dispose function is counted, so nothing is called. With 7 the filter
    // falls back to dispose, which logs 1, and with 8 it reaches disposeRegular, which logs 7.
    for (int16_t count : {1, 7, 8}) {
        procs.routineCount = count;
        Call().DisposeRegularHandle(&block);
    }
    EXPECT_THAT(disposedWith, ElementsAre(1, 7));
    // The table counts enough routines now, but this one is null, which must become an error and
    // not a call.
    EXPECT_THROW(Call().NewHandle(10), CLumenoError);
}

TEST_F(Bridge, KnowsTheHostsVersion)
{
    // Without the property the version is taken to be 0x700.
    EXPECT_EQ(Call().GetHostVersion(), 0x700);
    properties["vers"_4cc] = 0x000A0203;
    m_filter = std::make_unique<Filter>();
    // 0x000A0203 is packed into one digit for each part: A, 2 and 3. Each version is asked of a
    // new filter, so it can't rest on an earlier answer.
    EXPECT_EQ(Call().GetHostVersion(), 0xA23);
    m_record.hostSignature = "ABCD"_4cc;
    m_filter = std::make_unique<Filter>();
    // A foreign signature gives 0x100, although the property is still there.
    EXPECT_EQ(Call().GetHostVersion(), 0x100);
}

TEST_F(Bridge, TakesTheHostsInterfaceSettings)
{
    // The host's numbers aren't passed on as they are: a brightness of 7 becomes 2, and HLCR
    // counts from 1 there but from 0 here. The scale is a percentage, so 150 gives 1.5, and 0
    // gives 1 so that nothing is scaled to nothing.
    struct {
        FourCharCode key;
        intptr_t value;
        double expected;
        double (*read)(const CProcess&);
    } cases[] = {
        {"UIBR"_4cc, 0, 0, [](const CProcess& p) { return double(p.GetUiBrightness()); }},
        {"UIBR"_4cc, 7, 2, [](const CProcess& p) { return double(p.GetUiBrightness()); }},
        {"HLCR"_4cc, 1, 0, [](const CProcess& p) { return double(p.GetHlcrSetting()); }},
        {"HLCR"_4cc, 2, 1, [](const CProcess& p) { return double(p.GetHlcrSetting()); }},
        {"LGTB"_4cc, 1, 1, [](const CProcess& p) { return double(p.GetLgtbSetting()); }},
        {"SUFZ"_4cc, 150, 1.5, [](const CProcess& p) { return double(p.GetUiScaleFactor()); }},
        {"SUFZ"_4cc, 0, 1, [](const CProcess& p) { return double(p.GetUiScaleFactor()); }},
    };
    for (const auto& c : cases) {
        properties = {{c.key, c.value}};
        m_filter->ReadHostUiProperties(&m_propertyProcs);
        EXPECT_EQ(c.read(*m_filter), c.expected) << c.value;
    }
}

TEST_F(Bridge, GivesBackEverySuiteThatItAcquired)
{
    const HelpSuite<2> help = {};
    const PaletteSuite palette = {};
    Offer(help);
    Offer(palette);
    Call().GetPaletteSuite();
    m_filter->GetHelpSuite2();
    // The second request must not acquire the suite again, or it would need a second release.
    m_filter->GetPaletteSuite();
    EXPECT_EQ(m_filter->GetFeatureSuite(), nullptr);
    // That a suite is missing is remembered as well, so the log has a single question mark.
    EXPECT_EQ(m_filter->GetFeatureSuite(), nullptr);
    // The log must be complete before it is compared, and the releases come with the filter's end.
    m_filter.reset();
    EXPECT_THAT(suiteLog, ElementsAre("+Lumeno Palette Suite1", "+Lumeno Help Suite for Plug-ins2",
                                      "?Lumeno Feature Suite for Plug-ins1", "-Lumeno Palette Suite1",
                                      "-Lumeno Help Suite for Plug-ins2"));
}

TEST_F(Bridge, TakesTheHostsPalettesAwayWhereThePlugInWantsIt)
{
    static std::vector<int32_t> calls;
    calls.clear();
    const PaletteSuite palette = {[](int32_t hide) {
        calls.push_back(hide);
        return int32_t{0};
    }};
    Offer(palette);
    for (const bool hides : {false, true}) {
        Call().hidesPalettes = hides;
        m_filter->EnterHook();
        // LeaveHook goes by what EnterHook did, not by the current wish. Otherwise the palettes
        // would stay hidden after the dialog.
        m_filter->hidesPalettes = false;  // the user has switched it off in the dialog
        m_filter->LeaveHook();
    }
    // Both calls come from the second round; the first one leaves the palettes alone.
    EXPECT_THAT(calls, ElementsAre(1, 0));
}

TEST_F(Bridge, FindsTextsInTheHostsDictionary)
{
    static std::u16string translation;
    ZStringDictionarySuite dictionary = {};
    dictionary.find = [](PluginRef, const char* key, ZString* string) {
        *string = reinterpret_cast<ZString>(&translation);
        // The string is set even for an unknown key, so only the result of 0 tells that there is a
        // translation.
        return std::string_view(key) == "$$$/Known=Default" ? 0 : 1;
    };
    ZStringSuite strings = {};
    strings.release = [](ZString) { return 0; };
    // The length includes the final zero, which copy then writes too. The filter must not count it
    // as text.
    strings.getLength = [](ZString) { return static_cast<uint32_t>(translation.size() + 1); };
    strings.copy = [](ZString, uint32_t units, char16_t* text) {
        std::copy_n(translation.c_str(), units, text);
        return 0;
    };
    Offer(dictionary);
    Offer(strings);
    Call();
    CString text = "$$$/Unknown=Default";
    EXPECT_FALSE(m_filter->LocalizeString(text));
    // An empty translation is still an answer and must not be taken for a missing one.
    for (const auto* expected : {u"Übersetzt", u""}) {
        translation = expected;
        text = "$$$/Known=Default";
        EXPECT_TRUE(m_filter->LocalizeString(text));
        EXPECT_EQ(text.GetWString(), reinterpret_cast<const wchar_t*>(expected));
    }
}

TEST_F(Bridge, LooksLongKeysUpWithAShortLength)
{
    static size_t lengthByte;
    UtilitiesSuite utilities = {};
    utilities.localize = [](const uint8_t* key, char16_t* text, int32_t capacity) {
        lengthByte = key[0];
        // Fills the whole buffer and leaves no final zero, so the filter can't rely on finding
        // one.
        std::fill_n(text, capacity, u'x');
        return capacity + 1;  // more than there is room for
    };
    Offer(utilities);
    Call();
    CString text = std::wstring(300, L'k');
    EXPECT_TRUE(m_filter->LocalizeString(text));
    // The key starts with a length byte, so only 255 of the 300 characters are announced.
    EXPECT_EQ(lengthByte, 255u);
    // The reported length is cut to the room that there was.
    EXPECT_EQ(text.GetLength(), 4095u);
}

TEST_F(Bridge, DividesTheHostsMemory)
{
    // 100,000,000 is divided by SplitMemoryBudget into 80 and 20 million. With 600,000 the filter
    // gets half instead, and the heap has a limit of 32 MiB, 33,554,432 bytes, which it keeps even
    // when the host offers nothing.
    struct {
        int32_t maximum;
        int32_t filter;
        uint64_t heapLimit;
    } cases[] = {
        {100'000'000, 20'000'000, 80'000'000},
        {600'000, 300'000, 32 << 20},
        {0, 0, 32 << 20},
    };
    for (const auto& c : cases) {
        m_filter = std::make_unique<Filter>();
        m_record.maxSpace = c.maximum;
        Call(kFilter_Prepare);
        EXPECT_EQ(m_record.maxSpace, c.filter);
        EXPECT_EQ(m_record.bufferSpace, 0);
        EXPECT_EQ(CVirtualHeap::Instance()->GetLimit(), c.heapLimit);
    }
}

TEST_F(Bridge, ExplainsTheHostsCodes)
{
    // Codes without a text of their own, 0 among them, share the unknown one. The explanation is
    // the whole key with its default, not yet localised.
    struct {
        ResultCode code;
        const char* text;
    } cases[] = {
        {-45, "$$$/Velmar/LumenoError/fLckdErr=The file is locked."},
        {-46, "$$$/Velmar/LumenoError/vLckdErr=The disk volume is locked."},
        {0, "$$$/Velmar/LumenoError/Unknown=An unknown host error has occurred."},
        {-30500, "$$$/Velmar/LumenoError/Unknown=An unknown host error has occurred."},
    };
    for (const auto& c : cases) {
        CString text;
        CLumenoError(c.code).GetExplanation(text);
        EXPECT_TRUE(text == c.text) << c.code;
    }
}

}  // namespace
}  // namespace Velmar
