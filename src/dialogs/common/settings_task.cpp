#include "dialogs/common/settings_task.h"

#include "dialogs/common/dialog.h"
#include "dialogs/preview/preview_pane.h"
#include "host/frame/filter.h"

namespace Project {

using namespace Velmar;

namespace {

PFilter& GetFilter()
{
    return dynamic_cast<PFilter&>(*CProcess::Current());
}

std::unique_ptr<PSettings> CopyOf(const PSettings& settings, uint32_t setting)
{
    auto copy = GetFilter().MakeSettings();
    copy->CopyFrom(settings, setting);
    return copy;
}

// Where the user goes on: in the control that has made the change, or with the preview.
void GiveKeysBack(PDialog& dialog, CObjID control)
{
    CView* view = control ? dialog.FindViewById(control) : nullptr;
    if (view)
        view = view->FindFirstTabStop();
    else if (auto* preview = dialog.GetPreviewPane())
        view = preview;
    else
        view = &dialog;
    if (view && view->IsTargetable() && !view->IsTarget())
        view->BecomeTarget(false);
}

}  // namespace

PSettingsTask::PSettingsTask(const PSettings& settings, uint32_t setting, CObjID control, bool wasSwapped)
    : PTask(true, wasSwapped)
    , m_snapshot(CopyOf(settings, setting))
    , m_setting(setting)
    , m_control(control)
{
}

bool PSettingsTask::GetTitle(CString& title) const
{
    title = "$$$/VelmarFilter/Task/Setting/Changed=Filter Setting";
    return true;
}

void PSettingsTask::Swap()
{
    SetSwapped();
    PSettings& settings = GetFilter().GetSettings();
    auto before = CopyOf(settings, m_setting);
    settings.CopyFrom(*m_snapshot, m_setting);
    m_snapshot = std::move(before);

    auto* dialog = dynamic_cast<PDialog*>(GetFilter().GetDialog());
    if (!dialog)
        return;
    dialog->UpdateControls();
    dialog->RefreshPreview();
    GiveKeysBack(*dialog, m_control);
}

}  // namespace Project
