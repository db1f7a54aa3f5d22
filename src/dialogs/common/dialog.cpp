#include "dialogs/common/dialog.h"

#include "controls/buttons/native_button.h"
#include "controls/choice/radio_popup.h"
#include "controls/scroll/zoom_panel.h"
#include "controls/scroll/zoom_progress_combo.h"
#include "controls/text/edit_string.h"
#include "dialogs/common/line_canvas.h"
#include "dialogs/preview/preview_pane.h"
#include "foundation/error/reporter.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "layout/build/window_builder.h"

namespace Project {

using namespace Velmar;

namespace {

const CObjID kDialog = RegisterItemId("Project/Dialog");

constexpr double kLabelInterval = 1.0 / 15;

// In the middle, a third of the free height from the top, until the layout or the last run says otherwise.
WindowPlacement DialogPlacement()
{
    return {.features = kWin_CanClose | kWin_CanMove | kWin_CanTarget | kWin_CanBullseye,
            .state = CWindowState(0, CPointD{0, 0}, CPointD{-50, -33}),
            .id = kDialog};
}

// The modifier that changes what Cancel does; Alt comes first.
uint32_t GetCancelKey()
{
    const uint32_t modifiers = GetModifierState(false);
    return modifiers & kModifier_Alt ? kModifier_Alt : modifiers & kModifier_Command;
}

const char* GetCancelText(uint32_t key)
{
    switch (key) {
    case kModifier_Alt:
        return "$$$/TarvikPlugin/Shared/Reset=Reset";
    case kModifier_Command:
        return "$$$/TarvikPlugin/Shared/Default=Default";
    default:
        return "$$$/TarvikPlugin/Shared/Cancel=Cancel";
    }
}

}  // namespace

PDialog::PDialog(CExecutable& plugin, const char* title)
    : CDialog(&plugin, DialogPlacement())
    , m_title(CString(title).Localize())
    , m_labelTimer(kLabelInterval, [this](CTimer&, double, double) { UpdateCancelLabel(); })
{
    // Layouts ask for these widths.
    CZoomPanel::SetDefaultWidth(30);
    CZoomProgressCombo::SetDefaultWidth(80);
}

PDialog::~PDialog()
{
    m_labelTimer.Stop();
    ReportExceptions([this] { Close(); });
    if (!m_isAccepted)
        m_putBack();  // now that no field reports its number any more
}

PPreviewPane* PDialog::GetPreviewPane() const
{
    return FindView<PPreviewPane>(kDialog_PreviewPane);
}

CZoomPanel* PDialog::GetZoomPanel() const
{
    return FindView<CZoomPanel>(kDialog_ZoomPanel);
}

PStaticView* PDialog::GetStaticView() const
{
    return FindView<PStaticView>(kDialog_StaticView);
}

PFramePreview* PDialog::GetPreview()
{
    return GetPreviewPane();
}

// ---- from the layout to the modal run -------------------------------------------------------------------

void PDialog::Initialize()
{
    for (auto& edited : m_values)
        edited.control->Initialize(*this);
    if (auto* zoomPanel = GetZoomPanel())
        zoomPanel->SetMenu(&m_zoomMenu);
    UpdateControls();
    PreviewZoomChanged();
    m_labelTimer.Start();
}

bool PDialog::Start()
{
    if (auto* control = m_initialFocus ? FindViewById(m_initialFocus) : nullptr)
        control->BecomeTarget(false);
    return true;
}

// ---- the buttons ----------------------------------------------------------------------------------------

bool PDialog::Ok()
{
    m_isAccepted = true;
    Stop(true);
    return true;
}

void PDialog::Cancel()
{
    CanCurrentTargetResign(1);
    m_isAccepted = false;
    m_isCancelled = true;
    Stop(true);
}

void PDialog::Reset()
{
    m_putBack();
    ValuesChanged();
}

void PDialog::Default()
{
    m_setStandard();
    ValuesChanged();
}

void PDialog::ValuesChanged()
{
    UpdateControls();
    RefreshPreview();
}

void PDialog::UpdateCancelLabel()
{
    const uint32_t key = m_hasCancelVariants ? GetCancelKey() : 0;
    if (key == m_cancelKey)
        return;
    m_cancelKey = key;
    if (auto* button = FindView<CPushButton>(kDialog_CancelButton))
        button->SetNativeText(GetCancelText(key));
}

// ---- values and controls --------------------------------------------------------------------------------

void PDialog::EnableControl(CObjID control, bool enabled)
{
    if (auto* view = FindViewById(control))
        view->SetEnabled(enabled);
}

void PDialog::UpdateControls()
{
    for (const auto& edited : m_values)
        edited.control->Show(*this, edited.value.Get());
}

void PDialog::RefreshPreview()
{
    if (auto* preview = GetPreviewPane())
        preview->Refresh();
    if (auto* figure = GetStaticView())
        figure->Invalidate();
}

void PDialog::DrawFigure(const CViewRegion& request)
{
    const auto& figure = *GetStaticView();
    const CRectD& area = figure.GetLayoutRect();
    LineCanvas canvas(RectSize(area), figure.GetScaleFactor());
    DrawFigureLines(canvas);
    canvas.Draw(request.port, TopLeft(area));
}

bool PDialog::HandleValueMessage(CValueMessage& message)
{
    for (const auto& edited : m_values) {
        if (edited.control->GetId() != message.GetWhat())
            continue;
        const auto number = edited.control->Read(*this, message);
        if (number && edited.value.Set(*number))
            RefreshPreview();
        break;
    }
    return CDialog::HandleValueMessage(message);
}

// ---- the preview's zoom ---------------------------------------------------------------------------------

void PDialog::PreviewZoomChanged()
{
    const auto* preview = GetPreviewPane();
    if (auto* zoomPanel = preview ? GetZoomPanel() : nullptr) {
        zoomPanel->SetZoom(preview->GetZoom());
        EnableControl(kZoomPanel_IncButton, preview->CanZoomIn());
        EnableControl(kZoomPanel_DecButton, preview->CanZoomOut());
    }
    UpdateTitle();
}

bool PDialog::HandleZoomCommand(CObjID command)
{
    const auto zoom = PZoomMenu::GetZoom(command);
    if (!zoom && command != kZoomPanel_IncButton && command != kZoomPanel_DecButton)
        return false;
    auto* preview = GetPreviewPane();
    if (!preview)
        return true;
    if (zoom)
        preview->SetZoom(*zoom);
    else if (command == kZoomPanel_IncButton)
        preview->ZoomIn();
    else
        preview->ZoomOut();
    return true;
}

void PDialog::UpdateTitle()
{
    const auto* preview = GetPreviewPane();
    const double percent = RoundHalfAwayFromZero((preview ? preview->GetZoom() : 1) * 1000) / 10;
    CString title = m_title;
    SetTitle(title.ReplaceArgument(0, CString::FromDoubleG(percent)));
}

// ---- messages -------------------------------------------------------------------------------------------

bool PDialog::HandleCommand(CCommandMessage& message)
{
    const CObjID command = message.GetWhat();
    if (HandleZoomCommand(command))
        return true;
    if (command == kDialog_OKButton) {
        Ok();
    } else if (command == kDialog_CancelButton) {
        // What the label says, also when the key was released in the meantime.
        if (m_cancelKey == kModifier_Alt)
            Reset();
        else if (m_cancelKey == kModifier_Command)
            Default();
        else
            Cancel();
    } else {
        if (command == kWindow_CloseBox)
            Cancel();
        return CDialog::HandleCommand(message);
    }
    return true;
}

bool PDialog::HandleMenuMessage(CMenuMessage& message)
{
    if (!PZoomMenu::GetZoom(message.GetWhat()))
        return CDialog::HandleMenuMessage(message);
    message.SetItemState(GetPreviewPane());
    return true;
}

// Enter means OK also in a field that would take it for itself.
bool PDialog::HandleKey(CKeyboardMessage& message)
{
    UpdateCancelLabel();
    const auto* target = GetCurrentTarget();
    const bool isInField =
        dynamic_cast<const CEditString*>(target) || dynamic_cast<const CRadioPopup*>(target);
    if (!message.IsEnter() || !isInField || !IsShown())
        return CDialog::HandleKey(message);
    if (IsTargetable())
        Ok();
    return true;
}

}  // namespace Project

namespace Velmar {

// The views are built into a dialog that exists: only its class knows the plug-in.
template <>
class CWindowBuilder<Project::PDialog> : public CWindowBuilderBase {
public:
    using CWindowBuilderBase::CWindowBuilderBase;

    std::unique_ptr<CWindow> CreateWindow(CExecutable*, const CLayoutContext&) override { return nullptr; }
    void PrepareWindow(CWindow& window, const CLayoutContext& context) override
    {
        const auto placement = GetLayoutWindowPlacement(context);
        window.SetId(placement.id);
        window.SetFeatures(placement.features);
    }
    void ApplyWindowProperties(CWindow& window, const CLayoutContext& context) override
    {
        CWindowBuilderBase::ApplyWindowProperties(window, context);
        if (auto* dialog = dynamic_cast<Project::PDialog*>(&window))
            dialog->SetMinimumSize({context.geometry.width.value_or(0), context.geometry.height.value_or(0)});
    }
};

static CWindowBuilder<Project::PDialog> s_dialogBuilder("PDialog");

}  // namespace Velmar
