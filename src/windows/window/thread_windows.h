#pragma once

#include "windows/window/window.h"

#include <vector>

namespace Velmar {

// The top windows of this thread, the foremost first: the framework's and those of others.
std::vector<HWND> GetThreadWindows();

// Calls the operation for every framework window of this thread. One that throws doesn't keep it from the
// others.
template <class Operation>
void ForEachThreadWindow(Operation operation)
{
    for (const HWND handle : GetThreadWindows()) {
        auto* window = CWindow::FromNativeWindow(handle);
        if (!window)  // none of ours, or closed by an earlier call
            continue;
        try {
            operation(*window);
        } catch (...) {
        }
    }
}

}  // namespace Velmar
