#include "standin/host/module_memory.h"

#include "foundation/base/platform.h"

#include "standin/host/host.h"
#include "standin/host/imports.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <set>
#include <sstream>

namespace StandIn {

namespace {

void* module = nullptr;
std::atomic<int32_t> blocks = 0;
RequestSearch* search = nullptr;
Refusal* refusal = nullptr;
constexpr size_t kNearest = 12;  // callers tell a place; those further away seldom make a difference

HGLOBAL WINAPI AllocateGlobal(UINT flags, SIZE_T size)
{
    const HGLOBAL block = TheHost().calls.Enter("allocation") ? nullptr : GlobalAlloc(flags, size);
    if (block)
        ++blocks;
    return block;
}

HGLOBAL WINAPI ReallocateGlobal(HGLOBAL block, SIZE_T size, UINT flags)
{
    return TheHost().calls.Enter("allocation") ? nullptr : GlobalReAlloc(block, size, flags);
}

HGLOBAL WINAPI FreeGlobal(HGLOBAL block)
{
    if (block)
        --blocks;
    return GlobalFree(block);
}

bool IsRefused(const char* call)
{
    Calls& calls = TheHost().calls;
    if (!calls.IsHostThread())
        return false;
    const bool isRefused = calls.Enter(call);
    if (!search && !refusal)
        return isRefused;
    std::vector<void*> callers(search ? 62 : kNearest);
    callers.resize(RtlCaptureStackBackTrace(0, callers.size(), callers.data(), nullptr));
    if (search)
        search->Note(call, callers);
    return isRefused || (refusal && refusal->IsDue(callers));
}

constexpr char kMalloc[] = "malloc";
constexpr char kDrawingObject[] = "drawing object";

// Stands in for a routine that answers null when the system has nothing left.
template <const char* call, auto routine>
struct Refusable;
template <const char* call, typename Result, typename... Arguments, Result (*routine)(Arguments...)>
struct Refusable<call, routine> {
    static Result Call(Arguments... arguments) { return IsRefused(call) ? nullptr : routine(arguments...); }
    static void* Address() { return AddressOf(Call); }
};

std::vector<void*> PlaceOf(const std::vector<void*>& callers)
{
    return {callers.begin(), callers.begin() + std::min(callers.size(), kNearest)};
}

std::string Describe(const std::vector<void*>& callers)
{
    std::ostringstream text;
    for (void* const caller : callers) {
        void* base = nullptr;
        RtlPcToFileHeader(caller, &base);
        if (base == module)
            text << "\n in LumenoPlugins (+0x" << std::hex
                 << static_cast<char*>(caller) - static_cast<char*>(base) << ")";
    }
    return text.str();
}

}  // namespace

void WatchMemoryOf(void* library)
{
    module = library;
    const Import routines[] = {
        {"GlobalAlloc", AddressOf(AllocateGlobal)},
        {"GlobalReAlloc", AddressOf(ReallocateGlobal)},
        {"GlobalFree", AddressOf(FreeGlobal)},
        {"malloc", Refusable<kMalloc, &std::malloc>::Address()},
        {"calloc", Refusable<kMalloc, &std::calloc>::Address()},
        {"realloc", Refusable<kMalloc, &std::realloc>::Address()},
        {"CreateBitmap", Refusable<kDrawingObject, &CreateBitmap>::Address()},
        {"CreateBrushIndirect", Refusable<kDrawingObject, &CreateBrushIndirect>::Address()},
        {"CreateCompatibleBitmap", Refusable<kDrawingObject, &CreateCompatibleBitmap>::Address()},
        {"CreateCompatibleDC", Refusable<kDrawingObject, &CreateCompatibleDC>::Address()},
        {"CreateDCW", Refusable<kDrawingObject, &CreateDCW>::Address()},
        {"CreateDIBSection", Refusable<kDrawingObject, &CreateDIBSection>::Address()},
        {"CreateFontIndirectW", Refusable<kDrawingObject, &CreateFontIndirectW>::Address()},
        {"CreateICW", Refusable<kDrawingObject, &CreateICW>::Address()},
        {"CreatePen", Refusable<kDrawingObject, &CreatePen>::Address()},
        {"CreateRectRgn", Refusable<kDrawingObject, &CreateRectRgn>::Address()},
        {"CreateRectRgnIndirect", Refusable<kDrawingObject, &CreateRectRgnIndirect>::Address()},
        {"CreateSolidBrush", Refusable<kDrawingObject, &CreateSolidBrush>::Address()},
        {"ExtCreatePen", Refusable<kDrawingObject, &ExtCreatePen>::Address()},
    };
    ReplaceImports(library, routines);
}

int32_t BlocksOfModule()
{
    return blocks;
}

RequestSearch::RequestSearch()
{
    search = this;
}

RequestSearch::~RequestSearch()
{
    search = nullptr;
}

void RequestSearch::Note(const char* call, const std::vector<void*>& callers)
{
    static std::set<std::vector<void*>> known;
    const std::vector<void*> place = PlaceOf(callers);
    if (known.insert(place).second)
        m_found.push_back({call, place, Describe(callers)});
}

Refusal::Refusal(const Request& request)
    : m_request(request)
{
    refusal = this;
}

Refusal::~Refusal()
{
    refusal = nullptr;
}

bool Refusal::IsDue(const std::vector<void*>& callers)
{
    if (PlaceOf(callers) != m_request.place)
        return false;
    refusal = nullptr;
    return true;
}

}  // namespace StandIn
