#pragma once
// What a process holds of the system, for tests that prove that nothing is left behind.

#include "foundation/base/platform.h"

#include <cstdint>
#include <ostream>

struct OpenThings {
    uint32_t handles;     // files, events, threads ...
    uint32_t gdiObjects;  // pens, bitmaps, device contexts ...
    uint32_t windows;     // of this thread
    uint32_t heapBlocks;

    friend bool operator==(const OpenThings&, const OpenThings&) = default;
    friend std::ostream& operator<<(std::ostream& stream, const OpenThings& things)
    {
        return stream << things.handles << " handles, " << things.gdiObjects << " GDI objects, "
                      << things.windows << " windows, " << things.heapBlocks << " heap blocks";
    }
};
OpenThings CountOpenThings();

// The window classes that a module has registered, be it loaded still or not.
uint32_t CountWindowClasses(HINSTANCE module);
