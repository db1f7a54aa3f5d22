#include "host/dispatch/dispatchers.h"
#include "host/frame/filter.h"

#include <gmock/gmock.h>

namespace Project {
namespace {

using testing::ElementsAre;

struct Call {
    PluginIndex index;
    int16_t selector;

    bool operator==(const Call&) const = default;
};

std::vector<Call> calls;
int16_t failing; // the selector that the plug-ins refuse
int living;

template <PluginIndex kIndex>
class Probe : public PFilter {
public:
    Probe() { ++living; }
    ~Probe() override { --living; }

    void GetProcessName(CString&) const override {}
    void GetPreferenceNames(CString&, CString&) const override {}
    void CallMain(int16_t selector, FilterRecord*, intptr_t*, ResultCode* result) override
    {
        EXPECT_EQ(CLumenoFilter::Current(), this);
        calls.push_back({kIndex, selector});
        if (selector == failing)
            *result = kOutOfMemory;
    }
};

class FilterDispatcher : public testing::Test {
protected:
    FilterDispatcher()
    {
        m_twirl =
            EnterFilter(kPlugin_Twirl, [] { return std::unique_ptr<PFilter>(new Probe<kPlugin_Twirl>); });
        m_wave = EnterFilter(kPlugin_Wave, [] { return std::unique_ptr<PFilter>(new Probe<kPlugin_Wave>); });
        calls.clear();
        failing = -1;
    }
    ~FilterDispatcher() override
    {
        Dispatch(5, kPlugin_Twirl);
        Dispatch(5, kPlugin_Wave);
        EXPECT_EQ(living, 0);
        EnterFilter(kPlugin_Twirl, m_twirl);
        EnterFilter(kPlugin_Wave, m_wave);
    }

    ResultCode Dispatch(int16_t selector, PluginIndex index)
    {
        ResultCode result = 77;
        void* record = selector == 0 ? static_cast<void*>(&m_about) : &m_record;
        DispatchFilterSelector(selector, record, &m_data, &result, index);
        return result;
    }

private:
    FilterMaker m_twirl;
    FilterMaker m_wave;
    AboutRecord m_about = {};
    FilterRecord m_record = {};
    intptr_t m_data = 0;
};

TEST_F(FilterDispatcher, KeepsTheFilterFromItsFirstSelectorToFinish)
{
    for (int16_t selector : {1, 2, 3, 4, 4}) {
        EXPECT_EQ(Dispatch(selector, kPlugin_Twirl), kNoError);
        EXPECT_EQ(living, 1);
    }
    EXPECT_EQ(Dispatch(5, kPlugin_Twirl), kNoError);
    EXPECT_EQ(living, 0);
}

TEST_F(FilterDispatcher, EndsTheRunThatCannotBegin)
{
    failing = 3;
    EXPECT_EQ(Dispatch(2, kPlugin_Twirl), kNoError);
    EXPECT_EQ(Dispatch(3, kPlugin_Twirl), kOutOfMemory);
    EXPECT_EQ(living, 0);
}

TEST_F(FilterDispatcher, KeepsTheFilterAfterAFailureToContinue)
{
    failing = 4;
    EXPECT_EQ(Dispatch(3, kPlugin_Twirl), kNoError);
    EXPECT_EQ(Dispatch(4, kPlugin_Twirl), kOutOfMemory);
    EXPECT_EQ(living, 1);
}

TEST_F(FilterDispatcher, AnotherFilterNeverGetsTheCall)
{
    Dispatch(3, kPlugin_Twirl);
    EXPECT_EQ(Dispatch(0, kPlugin_Wave), kNoError);
    EXPECT_EQ(Dispatch(4, kPlugin_Wave), kNoError);
    EXPECT_EQ(Dispatch(5, kPlugin_Wave), kNoError);
    Dispatch(4, kPlugin_Twirl);
    Dispatch(3, kPlugin_Wave);
    Dispatch(4, kPlugin_Twirl);
    EXPECT_THAT(calls, ElementsAre(Call{kPlugin_Twirl, 3}, Call{kPlugin_Twirl, 4}, Call{kPlugin_Wave, 3}));
}

} // namespace
} // namespace Project
