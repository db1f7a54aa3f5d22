#include "host/frame/filter.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/math/geometry.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "host/bridge/window_names.h"
#include "host/frame/task_stack.h"
#include "host/frame/zoom_commands.h"
#include "host/selectors.h"
#include "imaging/kernels/random.h"

#include <algorithm>
#include <string_view>

namespace Project {

using namespace Velmar;

namespace {

using PreviewOperation = void (PFramePreview::*)();

// Steps of the zoom need the zoom panel, which shows them.
struct ZoomCommand {
    CObjID command;
    PreviewOperation operation;
    bool isStep;
};
const ZoomCommand kZoomCommands[] = {
    {kItem_ZoomIn, &PFramePreview::ZoomIn, true},
    {kItem_ZoomOut, &PFramePreview::ZoomOut, true},
    {kItem_FitOnScreen, &PFramePreview::FitInView, false},
    {kItem_FitInView, &PFramePreview::FitInView, false},
    {kItem_ActualPixels, &PFramePreview::ShowActualPixels, false},
};

constexpr uint32_t kKeyCode_Z = 35;

// Keys go by the framework's codes, which don't depend on the keyboard, or by the character that they give.
struct ZoomKey {
    std::initializer_list<uint32_t> keyCodes;
    std::string_view characters;
    uint32_t modifiers;
    PreviewOperation operation;
    bool isStep;

    bool Matches(const CKeyboardMessage& message) const
    {
        const auto isCode = [&](uint32_t code) { return message.Matches(code, modifiers, false); };
        const auto isCharacter = [&](char character) {
            return message.MatchesChar(character, modifiers, false);
        };
        return std::ranges::any_of(keyCodes, isCode) || std::ranges::any_of(characters, isCharacter);
    }
};
const ZoomKey kZoomKeys[] = {
    {{82, 161}, "+=;", kModifier_Command, &PFramePreview::ZoomIn, true},
    {{61, 162}, "-", kModifier_Command, &PFramePreview::ZoomOut, true},
    {{49}, "0", kModifier_Command, &PFramePreview::FitInView, false},
    {{49}, "0", kModifier_Command | kModifier_Shift, &PFramePreview::FitInView, false},
    {{40}, "1", kModifier_Command, &PFramePreview::ShowActualPixels, false},
};

}  // namespace

void PFilter::GetAboutTexts(CString&, CString&, CString&, CString&, CString&) const {}

PSettings& PFilter::GetSettings()
{
    if (!m_settings)
        m_settings = MakeSettings();
    return *m_settings;
}

const wchar_t* PFilter::GetWindowClassName(uint32_t windowKind) const
{
    static const WindowClassNames names(L"Castora");
    return names[windowKind];
}

void PFilter::CallSelector(int16_t selector)
{
    if (selector == kFilter_Start) {
        SetHostWatch(true);
        SetUseBigDocument(false);  // the mains work with 16-bit coordinates
        FILETIME now;
        GetSystemTimeAsFileTime(&now);
        PixRandomSeed = now.dwLowDateTime;
    }
    PPluginFrame::CallSelector(selector);
}

bool PFilter::SplitMemoryBudget(uint32_t total, uint32_t& framework, uint32_t& filter) const
{
    framework = static_cast<uint32_t>(RoundHalfAwayFromZero(total * 0.8));
    filter = total - framework;
    return true;
}

std::unique_ptr<CTaskStack> PFilter::MakeTaskStack()
{
    return std::make_unique<PTaskStack>();
}

CExecutable* PFilter::GetExecutableFromMessenger()
{
    return GetDialog() ? &GetDialog()->GetExecutable() : PPluginFrame::GetExecutableFromMessenger();
}

void PFilter::Zoom(PreviewOperation operation, bool isStep)
{
    auto* preview = GetDialog()->GetPreview();
    if (preview && (!isStep || GetDialog()->HasZoomPanel()))
        (preview->*operation)();
}

// The application object knows the commands of undo and redo itself.
bool PFilter::HandleCommand(CCommandMessage& message)
{
    if (!GetDialog())
        return PPluginFrame::HandleCommand(message);
    for (const auto& zoom : kZoomCommands) {
        if (message.GetWhat() == zoom.command) {
            Zoom(zoom.operation, zoom.isStep);
            return true;
        }
    }
    if (message.GetWhat() != kCommand_About)
        return PPluginFrame::HandleCommand(message);
    ShowAboutBox();
    return true;
}

bool PFilter::HandleKey(CKeyboardMessage& message)
{
    auto* dialog = GetDialog();
    if (!dialog || !dialog->IsShown() || !dialog->GetExecutable().IsTargetable())
        return PPluginFrame::HandleKey(message);
    if (message.IsEnter() || message.IsEscape()) {
        if (auto* preview = dialog->GetPreview())
            preview->BecomeTargetIfEnabled();
        return true;
    }
    for (const auto& key : kZoomKeys) {
        if (key.Matches(message)) {
            Zoom(key.operation, key.isStep);
            return true;
        }
    }
    if (message.Matches(kKeyCode_Z, kModifier_Command, false))
        GetTaskStack()->Toggle();
    else if (message.Matches(kKeyCode_Z, kModifier_Command | kModifier_Shift, false))
        GetTaskStack()->Redo();
    else if (message.Matches(kKeyCode_Z, kModifier_Command | kModifier_Alt, false))
        GetTaskStack()->Undo();
    else
        return PPluginFrame::HandleKey(message);
    return true;
}

bool PFilter::HandleMenuMessage(CMenuMessage& message)
{
    auto* dialog = GetDialog();
    if (!dialog || !dialog->IsActive() || !IsOpen())
        return PPluginFrame::HandleMenuMessage(message);
    const auto* preview = dialog->GetPreview();
    const CObjID item = message.GetWhat();
    if (item == kMenu_Apple || item == kMenu_Edit || item == kMenu_View || item == kMenu_Help ||
        item == kCommand_About || item == kItem_FitOnScreen)
        message.SetItemState(true);
    else if (item == kItem_ZoomIn)
        message.SetItemState(preview && preview->CanZoomIn());
    else if (item == kItem_ZoomOut)
        message.SetItemState(preview && preview->CanZoomOut());
    else if (item == kItem_FitInView || item == kItem_ActualPixels)
        message.SetItemState(preview);
    else if (!UpdateUndoItem(message))
        return PPluginFrame::HandleMenuMessage(message);
    return true;
}

}  // namespace Project
