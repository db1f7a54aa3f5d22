/*
 * Registers the ids of the zoom commands and pairs a key with its modifiers for these and for undo
 * and redo. The filter's frame joins the two in its tables, where a matching key becomes a
 * command. The key codes alone don't tell the shortcuts apart, because some differ just by their
 * modifiers.
 */
#pragma once
// What the menus and the keys of a filter's dialog do.

#include "controls/menu/key_command.h"
#include "foundation/ident/identifiers.h"
#include "foundation/ident/key_names.h"

namespace Project {

// These change the zoom of the preview.
inline const Velmar::CObjID kItem_ZoomIn = Velmar::RegisterCommandId("Project/Item/ZoomIn");
inline const Velmar::CObjID kItem_ZoomOut = Velmar::RegisterCommandId("Project/Item/ZoomOut");
inline const Velmar::CObjID kItem_FitOnScreen = Velmar::RegisterCommandId("Project/Item/FitOnScreen");
inline const Velmar::CObjID kItem_FitInView = Velmar::RegisterCommandId("Project/Item/FitInView");
inline const Velmar::CObjID kItem_ActualPixels = Velmar::RegisterCommandId("Project/Item/ActualPixels");

namespace Shortcuts {
using namespace Velmar;

inline constexpr CKeyCommand kZoomIn = {kKey_Plus, kModifier_Command};
inline constexpr CKeyCommand kZoomOut = {kKey_Minus, kModifier_Command};
inline constexpr CKeyCommand kFitOnScreen = {kKey_0, kModifier_Command};
inline constexpr CKeyCommand kFitInView = {kKey_0, kModifier_Command | kModifier_Shift};
inline constexpr CKeyCommand kActualPixels = {kKey_1, kModifier_Command};
// Z serves three commands: with Command alone it is kUndoRedo, with Shift added kStepForward, with
// Alt added kStepBackward.
inline constexpr CKeyCommand kUndoRedo = {kKey_Z, kModifier_Command};
inline constexpr CKeyCommand kStepForward = {kKey_Z, kModifier_Command | kModifier_Shift};
inline constexpr CKeyCommand kStepBackward = {kKey_Z, kModifier_Command | kModifier_Alt};
}  // namespace Shortcuts

}  // namespace Project
