/*
 * Defines the framework's identifiers as constant globals, each made at start-up by registering a
 * text or by copying one defined above it. They share one early priority, so they are constructed
 * in the order written here, and a copy has to stay below its source. The Register functions run
 * at that time too, so they can't rely on globals that are constructed at the ordinary priority.
 * Items, commands and menus each have their own function, and two further ones reserve ranges.
 */
#include "foundation/ident/framework_ids.h"

#include "foundation/ident/identifiers.h"

namespace Velmar {

// Ahead of every global without a priority of its own.
#define EARLY_ID [[gnu::init_priority(200)]] const CObjID

EARLY_ID kAlert_Ok = RegisterItemId("Velmar/Alert/Ok");
// This and the next three are copies, so an answer of kAlert_Ok equals each of them. Code that
// handles an alert can't tell Yes from Save by the identifier; it has to know which alert it
// showed. Placed above kAlert_Ok, they would copy an object that isn't constructed yet.
EARLY_ID kAlert_Yes = kAlert_Ok;
EARLY_ID kAlert_Retry = kAlert_Ok;
EARLY_ID kAlert_Save = kAlert_Ok;
EARLY_ID kAlert_Apply = kAlert_Ok;
EARLY_ID kAlert_Cancel = RegisterItemId("Velmar/Alert/Cancel");
// Equal to Cancel, so a test for either catches both.
EARLY_ID kAlert_Abort = kAlert_Cancel;
EARLY_ID kAlert_Other = RegisterItemId("Velmar/Alert/Other");
// No, Ignore, DontSave and DontApply are one and the same answer, and differ from Cancel. A test
// for Cancel alone therefore misses a No.
EARLY_ID kAlert_No = kAlert_Other;
EARLY_ID kAlert_Ignore = kAlert_Other;
EARLY_ID kAlert_DontSave = kAlert_Other;
EARLY_ID kAlert_DontApply = kAlert_Other;
EARLY_ID kAlert_Other2 = RegisterItemId("Velmar/Alert/Other2");
// A copy of Other2 and not of Ok: a test for kAlert_Yes doesn't catch it, so code that offers both
// has to test both.
EARLY_ID kAlert_YesToAll = kAlert_Other2;
// This and the next are registered on their own and equal none of the answers above.
EARLY_ID kAlert_Prompt = RegisterItemId("Velmar/Alert/Prompt");
EARLY_ID kAlert_DNSA = RegisterItemId("Velmar/Alert/DNSA");

// Kinds of messages are registered as items, just like the parts of windows further down. The
// middle part of the text keeps the groups apart.
EARLY_ID kMessage_KeyDown = RegisterItemId("Velmar/Message/KeyDown");
EARLY_ID kMessage_KeyUp = RegisterItemId("Velmar/Message/KeyUp");
EARLY_ID kMessage_KeyChar = RegisterItemId("Velmar/Message/KeyChar");
EARLY_ID kMessage_KeyDeadChar = RegisterItemId("Velmar/Message/KeyDeadChar");
// The Sys kinds are identifiers of their own, so whoever wants a key in both forms has to test for
// both.
EARLY_ID kMessage_SysKeyDown = RegisterItemId("Velmar/Message/SysKeyDown");
EARLY_ID kMessage_SysKeyUp = RegisterItemId("Velmar/Message/SysKeyUp");
EARLY_ID kMessage_SysKeyChar = RegisterItemId("Velmar/Message/SysKeyChar");
EARLY_ID kMessage_SysKeyDeadChar = RegisterItemId("Velmar/Message/SysKeyDeadChar");
EARLY_ID kMessage_MouseDown = RegisterItemId("Velmar/Message/MouseDown");
EARLY_ID kMessage_MouseUp = RegisterItemId("Velmar/Message/MouseUp");
EARLY_ID kMessage_MouseMoved = RegisterItemId("Velmar/Message/MouseMoved");
EARLY_ID kMessage_WindowMove = RegisterItemId("Velmar/Message/WindowMove");
EARLY_ID kMessage_WindowResize = RegisterItemId("Velmar/Message/WindowResize");
EARLY_ID kMessage_PopupClosed = RegisterItemId("Velmar/Message/PopupClosed");
EARLY_ID kMessage_DisposePane = RegisterItemId("Velmar/Message/DisposePane");
// Some texts begin with "Velmar" and others with "velmar". Where a text is repeated elsewhere,
// take over its exact spelling.
EARLY_ID kMessage_SizeBoxBegin = RegisterItemId("velmar/message/sizeBoxBegin");
EARLY_ID kMessage_SizeBoxEnd = RegisterItemId("velmar/message/sizeBoxEnd");

EARLY_ID kMouseButton_Primary = RegisterItemId("Velmar/MouseButton/Primary");
EARLY_ID kMouseButton_Context = RegisterItemId("Velmar/MouseButton/Context");
EARLY_ID kMouseButton_Tertiary = RegisterItemId("Velmar/MouseButton/Tertiary");
EARLY_ID kMouseButton_Backward = RegisterItemId("Velmar/MouseButton/Backward");
EARLY_ID kMouseButton_Forward = RegisterItemId("Velmar/MouseButton/Forward");

// Not the same as kAlert_Ok and kAlert_Cancel, which are registered under other texts. Comparing
// one with the other doesn't match.
EARLY_ID kDefault_Ok = RegisterItemId("velmar/default/ok");
EARLY_ID kDefault_Cancel = RegisterItemId("velmar/default/cancel");
EARLY_ID kWindow_CloseBox = RegisterItemId("Velmar/Window/CloseBox");
EARLY_ID kWindow_SizeBox = RegisterItemId("Velmar/Window/SizeBox");
EARLY_ID kMDIFrame_MDIPane = RegisterItemId("Velmar/MDIFrame/MDIPane");
// Ends in "SizeBox" like the window's, but the part before it differs, so the two are separate.
// The constant says ScrollerPart where the text says Scroller; don't derive one from the other.
EARLY_ID kScrollerPart_SizeBox = RegisterItemId("Velmar/Scroller/SizeBox");
EARLY_ID kScrollerPart_HorizontalBar = RegisterItemId("Velmar/Scroller/HorizontalBar");
EARLY_ID kScrollerPart_VerticalBar = RegisterItemId("Velmar/Scroller/VerticalBar");
EARLY_ID kZoomPanel_DecButton = RegisterItemId("Velmar/ZoomPanel/DecButton");
EARLY_ID kZoomPanel_IncButton = RegisterItemId("Velmar/ZoomPanel/IncButton");
EARLY_ID kZoomProgressCombo_Progress = RegisterItemId("Velmar/ZoomProgressCombo/Progress");
EARLY_ID kZoomProgressCombo_Zoom = RegisterItemId("Velmar/ZoomProgressCombo/Zoom");
EARLY_ID kEditSlider_Edit = RegisterItemId("velmar/editSlider/edit");
EARLY_ID kEditSlider_Slider = RegisterItemId("velmar/editSlider/slider");
EARLY_ID kEditPopupSlider_Edit = RegisterItemId("velmar/editPopupSlider/edit");
EARLY_ID kEditPopupSlider_Popup = RegisterItemId("velmar/editPopupSlider/popup");
// Easily mixed up with its neighbours: the popup of editPopupSlider, the popup of popupSlider and
// the slider of sliderPopup are three separate items.
EARLY_ID kPopupSlider_Popup = RegisterItemId("velmar/popupSlider/popup");
EARLY_ID kSliderPopup_Slider = RegisterItemId("velmar/sliderPopup/slider");
EARLY_ID kComboBox_Edit = RegisterItemId("Velmar/ComboBox/Edit");
EARLY_ID kComboBox_Popdown = RegisterItemId("Velmar/ComboBox/Popdown");
EARLY_ID kComboPopdown_Scroller = RegisterItemId("Velmar/ComboPopdown/Scroller");
EARLY_ID kComboPopdown_Sheet = RegisterItemId("Velmar/ComboPopdown/Sheet");
EARLY_ID kSheet_EditField = RegisterItemId("Velmar/Sheet/EditField");
EARLY_ID kToolSet_Default = RegisterItemId("velmar/tool/set/default");

EARLY_ID kCommand_About = RegisterCommandId("velmar/command/about");
EARLY_ID kCommand_Preferences = RegisterCommandId("velmar/command/preferences");
EARLY_ID kCommand_Quit = RegisterCommandId("velmar/command/quit");
EARLY_ID kCommand_Help = RegisterCommandId("velmar/command/help");
EARLY_ID kCommand_New = RegisterCommandId("velmar/command/new");
EARLY_ID kCommand_Open = RegisterCommandId("velmar/command/open");
EARLY_ID kCommand_Close = RegisterCommandId("velmar/command/close");
EARLY_ID kCommand_Revert = RegisterCommandId("velmar/command/revert");
// A command, unlike kAlert_Save, which is a copy of the alert's Ok.
EARLY_ID kCommand_Save = RegisterCommandId("velmar/command/save");
EARLY_ID kCommand_SaveAs = RegisterCommandId("velmar/command/saveAs");
EARLY_ID kCommand_SaveCopyAs = RegisterCommandId("velmar/command/saveCopyAs");
EARLY_ID kCommand_PageSetup = RegisterCommandId("velmar/command/pageSetup");
EARLY_ID kCommand_Print = RegisterCommandId("velmar/command/print");
EARLY_ID kCommand_Undo = RegisterCommandId("velmar/command/undo");
EARLY_ID kCommand_Redo = RegisterCommandId("velmar/command/redo");
// Registered on its own, so it equals neither kCommand_Undo nor kCommand_Redo.
EARLY_ID kCommand_UndoRedo = RegisterCommandId("velmar/command/undoRedo");
EARLY_ID kCommand_StepBackward = RegisterCommandId("velmar/command/stepBackward");
EARLY_ID kCommand_StepForward = RegisterCommandId("velmar/command/stepForward");
EARLY_ID kCommand_Cut = RegisterCommandId("velmar/command/cut");
EARLY_ID kCommand_Copy = RegisterCommandId("velmar/command/copy");
EARLY_ID kCommand_Paste = RegisterCommandId("velmar/command/paste");
EARLY_ID kCommand_Clear = RegisterCommandId("velmar/command/clear");
EARLY_ID kCommand_SelectAll = RegisterCommandId("velmar/command/selectAll");
EARLY_ID kCommand_SelectNone = RegisterCommandId("velmar/command/selectNone");
// Registered as a command, although its text says "item".
EARLY_ID kCommand_AppleItems = RegisterCommandId("velmar/item/appleItems");

EARLY_ID kMenu_Apple = RegisterMenuId("velmar/menu/apple");
EARLY_ID kMenu_File = RegisterMenuId("velmar/menu/file");
EARLY_ID kMenu_Edit = RegisterMenuId("velmar/menu/edit");
EARLY_ID kMenu_View = RegisterMenuId("velmar/menu/view");
EARLY_ID kMenu_Window = RegisterMenuId("velmar/menu/window");
// Separate from kCommand_Help: one is registered as a menu, the other as a command.
EARLY_ID kMenu_Help = RegisterMenuId("velmar/menu/help");
EARLY_ID kMenu_ScrollBarContext = RegisterMenuId("Velmar/Scrollbar/ContextMenu");

// Only the first of the range has a name. The others are reached by counting on from it, with
// offsets from 0 to 9.
EARLY_ID kScrollBar_CommandBase = RegisterCommandIdRange("Velmar/Scrollbar/ContextMenu/Base", 10);
// The three ranges take their size from the header's constant, so they grow together when it is
// changed. Offsets run from 0 to 99; 100 is already outside the range.
EARLY_ID kTab_PaneBase = RegisterItemIdRange("velmar/tab/pane", kTab_RangeSize);
EARLY_ID kTab_StackBase = RegisterItemIdRange("velmar/tab/stack", kTab_RangeSize);
EARLY_ID kTab_DockBase = RegisterItemIdRange("velmar/tab/dock", kTab_RangeSize);

}  // namespace Velmar
