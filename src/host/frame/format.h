#pragma once
// The frame that every file format fills in with its description (description.h).

#include "host/bridge/lumeno_format.h"
#include "host/frame/factories.h"
#include "host/frame/plugin_frame.h"

namespace Project {

class PFormat : public PPluginFrame<Velmar::CLumenoFormat> {
public:
    const wchar_t* GetWindowClassName(uint32_t windowKind) const override;

protected:
    void PrepareMemory() override {}  // each format says at prepare what it needs

    void CallSelector(int16_t selector) override;
    ResultCode AnswerFor(int16_t selector, ResultCode result) const override;
};

}  // namespace Project
