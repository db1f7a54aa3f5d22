/*
 * Prepares each run of a filter and steers it while its dialog is open. Keys are turned into
 * commands and go through HandleCommand, so that a key and a menu item end in the same operation
 * on the preview. HandleMenuMessage decides which items can be chosen. The handlers pass what they
 * don't know, and everything while there is no dialog, to PPluginFrame. CallSelector sets the host
 * watch, the coordinates and the random seed before the main sees the start.
 */
#include "host/frame/filter.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/math/geometry.h"
#include "foundation/run/message.h"
#include "host/bridge/window_names.h"
#include "host/frame/dialog_commands.h"
#include "host/frame/task_stack.h"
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

// The keypad has some of these keys, too, and other keyboards give their characters elsewhere.
struct DialogKey {
    CObjID command;
    CKeyCommand key;
    std::string_view characters = {};
    KeyCode padKey = kKey_None;

    bool Matches(const CKeyboardMessage& message) const
    {
        const auto isCharacter = [&](char character) {
            return message.MatchesChar(character, key.modifiers, false);
        };
        // A row can match in three ways: by its key, by its keypad key or by a typed character.
        // All three ask for the row's modifiers.
        return key.Matches(message) || CKeyCommand{padKey, key.modifiers}.Matches(message) ||
               std::ranges::any_of(characters, isCharacter);
    }
};
// The first row that matches wins. The two rows with the character 0 stay apart because the
// modifiers go into the comparison, too.
const DialogKey kDialogKeys[] = {
    {kItem_ZoomIn, Shortcuts::kZoomIn, "+=;", kKey_PadPlus},
    {kItem_ZoomOut, Shortcuts::kZoomOut, "-", kKey_PadMinus},
    {kItem_FitOnScreen, Shortcuts::kFitOnScreen, "0"},
    {kItem_FitInView, Shortcuts::kFitInView, "0"},
    {kItem_ActualPixels, Shortcuts::kActualPixels, "1"},
    {kCommand_UndoRedo, Shortcuts::kUndoRedo},
    {kCommand_StepForward, Shortcuts::kStepForward},
    {kCommand_StepBackward, Shortcuts::kStepBackward},
};

}  // namespace

void PFilter::GetAboutTexts(CString&, CString&, CString&, CString&, CString&) const {}

const wchar_t* PFilter::GetWindowClassName(uint32_t windowKind) const
{
    // Made at the first call and then shared by all filters of the module.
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
        // The low half of a clock that counts in units of 100 nanoseconds, so runs started at
        // different times normally get different seeds.
        PixRandomSeed = now.dwLowDateTime;
    }
    PPluginFrame::CallSelector(selector);
}

bool PFilter::SplitMemoryBudget(uint32_t total, uint32_t& framework, uint32_t& filter) const
{
    // Four fifths go to the framework. The filter gets the rest by subtraction, so rounding loses
    // nothing: 1003 gives 802 and 201.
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
    // A step is dropped without a zoom panel; the other operations need just the preview.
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
            // Counts as handled even when Zoom found nothing to do, so the command doesn't go on
            // to the framework.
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
    // A dialog that is hidden or can't become the target leaves its keys to the framework.
    if (!dialog || !dialog->IsShown() || !dialog->GetExecutable().IsTargetable())
        return PPluginFrame::HandleKey(message);
    // Enter and Escape make the preview the target again and go no further from here, even when
    // there is no preview.
    if (message.IsEnter() || message.IsEscape()) {
        if (auto* preview = dialog->GetPreview())
            preview->BecomeTargetIfEnabled();
        return true;
    }
    for (const auto& key : kDialogKeys) {
        if (key.Matches(message)) {
            CCommandMessage command(this, key.command);
            HandleCommand(command);  // where it can't be done now, the key is taken all the same
            return true;
        }
    }
    return PPluginFrame::HandleKey(message);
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
