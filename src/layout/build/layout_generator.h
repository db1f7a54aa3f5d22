#pragma once
// Turns layout texts into windows and views. Errors of the text are logic errors; what a builder throws comes
// through, too, and then nothing of a new window is left. Interface thread only.

#include "foundation/math/geometry.h"
#include "foundation/text/string.h"

#include <memory>

namespace Velmar {

class CExecutable;
class CLayoutClient;
class CPane;
class CView;
class CWindow;

// A text among the module's resources, such as "Twirl.ulm". Empty when there is none of that name.
CString LoadLayoutText(const char* resourceName);

// The text's root has to be a pane, which the parent owns then. Null when it is something else.
CPane* BuildLayoutIntoView(const CString& text, CView& parent, CLayoutClient* client = nullptr);

// A window of the class that the text's root names, ready to be run. The current application object owns it
// unless another one is given. Null when the root is no window.
std::unique_ptr<CWindow> CreateWindowFromLayout(const CString& text, CExecutable* owner = nullptr);

// The size that the views would need in the window of the given view. Nothing is built. (0, 0) for a text
// with errors.
CPointD MeasureLayout(const CString& text, CView& view, CLayoutClient* client = nullptr);

}  // namespace Velmar
