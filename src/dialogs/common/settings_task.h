#pragma once
// What a dialog pushes on the filter's task stack to record its changes. The task is made before the change:
//
//     auto task = std::make_unique<PSettingsTask>(filter.GetSettings(), kSetting_Angle, kDialog_Angle);
//     settings.angle = angle;
//     filter.GetTaskStack()->Push(std::move(task));
//
// Undo and redo change the settings back and forth, and the open dialog shows them.

#include "foundation/ident/object_id.h"
#include "foundation/run/task.h"
#include "host/frame/preferences.h"

#include <memory>

namespace Project {

class PTask : public Velmar::CTask {
public:
    explicit PTask(bool isDone, bool wasSwapped = false)
        : CTask(isDone)
        , m_wasSwapped(wasSwapped)
    {
    }

    // Whether it has been undone or redone since: a further change then needs a task of its own.
    bool WasSwapped() const { return m_wasSwapped; }

protected:
    void SetSwapped() { m_wasSwapped = true; }

private:
    bool m_wasSwapped;
};

class PSettingsTask : public PTask {
public:
    // The setting is a number of the settings' own; the control, if any, gets the keys back.
    PSettingsTask(const PSettings& settings, uint32_t setting, Velmar::CObjID control = {},
                  bool wasSwapped = false);

    bool GetTitle(Velmar::CString& title) const override;
    // Whether it is about another setting, or another control's change of it.
    bool Differs(uint32_t setting, Velmar::CObjID control) const
    {
        return setting != m_setting || control != m_control;
    }

protected:
    void DoUndo() override { Swap(); }
    void DoRedo() override { Swap(); }

private:
    void Swap();

    std::unique_ptr<PSettings> m_snapshot;  // of the other side of the change
    uint32_t m_setting;
    Velmar::CObjID m_control;
};

}  // namespace Project
