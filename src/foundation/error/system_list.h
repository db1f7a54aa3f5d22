#pragma once
// Functions of the system that call back for each window, monitor or resource, through frames that no
// exception may pass. The work answers whether it wants to see the next one; what it throws ends the list,
// too, and comes out when the system's function has returned:
//
//     ForEachListed<HWND>(
//         [](auto callback, LPARAM context) { EnumWindows(callback, context); },
//         [&](HWND window) { return windows.push_back(window), true; });

#include "foundation/base/platform.h"

#include <exception>

namespace Velmar {

template <class... Items, class List, class Work>
void ForEachListed(List list, Work work)
{
    struct Context {
        Work& work;
        std::exception_ptr failure;
    } context{work, nullptr};
    const auto callback = [](Items... items, LPARAM parameter) -> BOOL {
        auto& context = *reinterpret_cast<Context*>(parameter);
        try {
            return context.work(items...);
        } catch (...) {
            context.failure = std::current_exception();
            return FALSE;
        }
    };
    list(callback, reinterpret_cast<LPARAM>(&context));
    if (context.failure)
        std::rethrow_exception(context.failure);
}

}  // namespace Velmar
