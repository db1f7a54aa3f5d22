#pragma once
// The names that the layouts of several dialogs give to their controls. What only one dialog has, stands in
// that dialog's own file.

#include "foundation/ident/identifiers.h"

namespace Project {

inline const Velmar::CObjID kDialog_OKButton = Velmar::RegisterItemId("Project/Dialog/OKButton");
inline const Velmar::CObjID kDialog_CancelButton = Velmar::RegisterItemId("Project/Dialog/CancelButton");
inline const Velmar::CObjID kDialog_PreviewPane = Velmar::RegisterItemId("Project/Dialog/PreviewPane");
inline const Velmar::CObjID kDialog_ZoomPanel = Velmar::RegisterItemId("Project/Dialog/ZoomPanel");
inline const Velmar::CObjID kDialog_StaticView = Velmar::RegisterItemId("Project/Dialog/StaticView");

inline const Velmar::CObjID kDialog_Amount = Velmar::RegisterItemId("Project/Dialog/Amount");
inline const Velmar::CObjID kDialog_CellSize = Velmar::RegisterItemId("Project/Dialog/CellSize");
inline const Velmar::CObjID kDialog_ModePopup = Velmar::RegisterItemId("Project/Dialog/Mode/Popup");
inline const Velmar::CObjID kDialog_SizePopup = Velmar::RegisterItemId("Project/Dialog/Size/Popup");
inline const Velmar::CObjID kDialog_Randomize = Velmar::RegisterItemId("Project/Dialog/Randomize");

}  // namespace Project
