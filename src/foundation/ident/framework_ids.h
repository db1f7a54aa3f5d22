#pragma once
// The identifiers of the framework itself. They are registered before any other global of the module is
// constructed, so tables of constants may use them.

#include "foundation/ident/object_id.h"

namespace Velmar {

// The answers of alerts: the first button, Cancel, the other button, and a fourth.
extern const CObjID kAlert_Ok, kAlert_Yes, kAlert_Retry, kAlert_Save, kAlert_Apply;
extern const CObjID kAlert_Cancel, kAlert_Abort;
extern const CObjID kAlert_Other, kAlert_No, kAlert_Ignore, kAlert_DontSave, kAlert_DontApply;
extern const CObjID kAlert_Other2, kAlert_YesToAll;
extern const CObjID kAlert_Prompt, kAlert_DNSA;

// Kinds of messages.
extern const CObjID kMessage_KeyDown, kMessage_KeyUp, kMessage_KeyChar, kMessage_KeyDeadChar;
extern const CObjID kMessage_SysKeyDown, kMessage_SysKeyUp, kMessage_SysKeyChar, kMessage_SysKeyDeadChar;
extern const CObjID kMessage_MouseDown, kMessage_MouseUp, kMessage_MouseMoved;
extern const CObjID kMessage_WindowMove, kMessage_WindowResize;
extern const CObjID kMessage_SizeBoxBegin, kMessage_SizeBoxEnd;
extern const CObjID kMessage_PopupClosed, kMessage_DisposePane;

extern const CObjID kMouseButton_Primary, kMouseButton_Context, kMouseButton_Tertiary;
extern const CObjID kMouseButton_Backward, kMouseButton_Forward;

// The parts of windows, panes and controls.
extern const CObjID kDefault_Ok, kDefault_Cancel;
extern const CObjID kWindow_CloseBox, kWindow_SizeBox, kMDIFrame_MDIPane;
extern const CObjID kScrollerPart_SizeBox, kScrollerPart_HorizontalBar, kScrollerPart_VerticalBar;
extern const CObjID kZoomPanel_DecButton, kZoomPanel_IncButton;
extern const CObjID kZoomProgressCombo_Progress, kZoomProgressCombo_Zoom;
extern const CObjID kEditSlider_Edit, kEditSlider_Slider;
extern const CObjID kEditPopupSlider_Edit, kEditPopupSlider_Popup;
extern const CObjID kPopupSlider_Popup, kSliderPopup_Slider;
extern const CObjID kComboBox_Edit, kComboBox_Popdown, kComboPopdown_Scroller, kComboPopdown_Sheet;
extern const CObjID kSheet_EditField, kToolSet_Default;

extern const CObjID kCommand_About, kCommand_Preferences, kCommand_Quit, kCommand_Help;
extern const CObjID kCommand_New, kCommand_Open, kCommand_Close, kCommand_Revert;
extern const CObjID kCommand_Save, kCommand_SaveAs, kCommand_SaveCopyAs, kCommand_PageSetup, kCommand_Print;
extern const CObjID kCommand_Undo, kCommand_Redo, kCommand_UndoRedo;
extern const CObjID kCommand_StepBackward, kCommand_StepForward;
extern const CObjID kCommand_Cut, kCommand_Copy, kCommand_Paste, kCommand_Clear;
extern const CObjID kCommand_SelectAll, kCommand_SelectNone, kCommand_AppleItems;

extern const CObjID kMenu_Apple, kMenu_File, kMenu_Edit, kMenu_View, kMenu_Window, kMenu_Help;
extern const CObjID kMenu_ScrollBarContext;

// The first of ten commands, and the first of a hundred items each.
extern const CObjID kScrollBar_CommandBase;
constexpr uint32_t kTab_RangeSize = 100;
extern const CObjID kTab_PaneBase, kTab_StackBase, kTab_DockBase;

}  // namespace Velmar
