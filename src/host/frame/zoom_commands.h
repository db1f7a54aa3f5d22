#pragma once
// The commands that change the zoom of the preview in the open dialog.

#include "foundation/ident/identifiers.h"

namespace Project {

inline const Velmar::CObjID kItem_ZoomIn = Velmar::RegisterCommandId("Project/Item/ZoomIn");
inline const Velmar::CObjID kItem_ZoomOut = Velmar::RegisterCommandId("Project/Item/ZoomOut");
inline const Velmar::CObjID kItem_FitOnScreen = Velmar::RegisterCommandId("Project/Item/FitOnScreen");
inline const Velmar::CObjID kItem_FitInView = Velmar::RegisterCommandId("Project/Item/FitInView");
inline const Velmar::CObjID kItem_ActualPixels = Velmar::RegisterCommandId("Project/Item/ActualPixels");

}  // namespace Project
