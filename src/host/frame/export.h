#pragma once
// The frame that an export fills in with its description (description.h).

#include "host/bridge/lumeno_export.h"
#include "host/frame/factories.h"
#include "host/frame/plugin_frame.h"

namespace Project {

class PExport : public PPluginFrame<Velmar::CLumenoExport> {
protected:
    void PrepareMemory() override {}  // it needs none of the host's

    // The host only learns whether the export has failed, and at the end not even that.
    ResultCode AnswerFor(int16_t selector, ResultCode result) const override;
};

}  // namespace Project
