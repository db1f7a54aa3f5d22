#pragma once
// Stand-ins for all plug-ins: while the fixture lives, every index that has a plug-in makes an object that
// writes down its calls and answers as the test wants.

#include "host/dispatch/dispatchers.h"
#include "host/frame/export.h"
#include "host/frame/filter.h"
#include "host/frame/format.h"

#include <gmock/gmock.h>
#include <utility>

namespace Project {

struct ProbeCall {
    PluginIndex index;
    int16_t selector;

    bool operator==(const ProbeCall&) const = default;
};

struct ProbeLog {
    std::vector<ProbeCall> calls;
    ResultCode answer = kNoError;  // of every main
    std::function<void()> during;  // what the host does while the next main works
    int32_t living = 0;
};
inline ProbeLog probeLog;

template <typename Frame, PluginIndex index>
class Probe : public Frame {
public:
    Probe() { ++probeLog.living; }
    ~Probe() override { --probeLog.living; }

    void GetPreferenceNames(CString&, CString&) const override {}
    void CallMain(int16_t selector, typename Frame::RecordType* record, intptr_t*,
                  ResultCode* result) override
    {
        EXPECT_EQ(Velmar::CProcess::Current(), this);
        EXPECT_EQ(this->GetRecord(), record);
        probeLog.calls.push_back({index, selector});
        if (const auto during = std::exchange(probeLog.during, nullptr))
            during();
        EXPECT_EQ(Velmar::CProcess::Current(), this);
        *result = probeLog.answer;
    }
};

class WithProbes : public testing::Test {
protected:
    WithProbes()
    {
        probeLog = {};
        EnterFilters(std::make_index_sequence<kPlugin_ZigZag - kPlugin_ColorHalftone + 1>());
        Enter<PFormat, kPlugin_BMP>();
        Enter<PFormat, kPlugin_AIFF>();
        Enter<PFormat, kPlugin_OpenEXR>();
        Enter<PFormat, kPlugin_Targa>();
        // Formats that only this program enters (standin/direct).
        for (const PluginIndex index : {kPlugin_GIF, kPlugin_PNG, kPlugin_ElectricImage})
            Enter<PFormat>(index, nullptr);
        Enter<PExport, kPlugin_DraftelExport>();
    }
    ~WithProbes() override
    {
        for (auto restore = m_restore.rbegin(); restore != m_restore.rend(); ++restore)
            (*restore)();
        EXPECT_EQ(probeLog.living, 0) << "a plug-in's object outlives its run";
    }

    template <typename Frame>
    void Enter(PluginIndex index, PluginMaker<Frame> maker)
    {
        const auto before = EnterPlugin<Frame>(index, maker);
        m_restore.push_back([=] { EnterPlugin<Frame>(index, before); });
    }

private:
    template <typename Frame, PluginIndex index>
    void Enter()
    {
        Enter<Frame>(index,
                     []() -> std::unique_ptr<Frame> { return std::make_unique<Probe<Frame, index>>(); });
    }
    template <size_t... number>
    void EnterFilters(std::index_sequence<number...>)
    {
        (Enter<PFilter, static_cast<PluginIndex>(kPlugin_ColorHalftone + number)>(), ...);
    }

    std::vector<std::function<void()>> m_restore;
};

}  // namespace Project
