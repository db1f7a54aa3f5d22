#include "foundation/ident/window_names.h"

#include "foundation/run/process.h"

namespace Velmar {

const wchar_t* GetWindowClassName(uint32_t windowKind)
{
    const auto* process = CProcess::Current();
    const wchar_t* name = process ? process->GetWindowClassName(windowKind) : nullptr;
    return name ? name : GetDefaultWindowClassName(windowKind);
}

const wchar_t* GetDefaultWindowClassName(uint32_t windowKind)
{
    switch (windowKind) {
    case kWindowKind_Modal:
        return L"Velmar_ModalClass";
    case kWindowKind_Floating:
        return L"Velmar_FloatingClass";
    case kWindowKind_Popup:
        return L"Velmar_PopupClass";
    case kWindowKind_Layered:
        return L"Velmar_LayeredClass";
    case kWindowKind_MDIFrame:
        return L"Velmar_MDIFrameClass";
    case kWindowKind_MDIChild:
        return L"Velmar_MDIChildClass";
    case kWindowKind_Child:
        return L"Velmar_ChildClass";
    default:
        return L"Velmar_WindowClass";
    }
}

FourCharCode GetWindowKindCode(uint32_t viewKind)
{
    const auto* process = CProcess::Current();
    return process ? process->GetWindowKindCode(viewKind) : GetDefaultWindowKindCode(viewKind);
}

FourCharCode GetDefaultWindowKindCode(uint32_t viewKind)
{
    constexpr FourCharCode codes[] = {"Vwin"_4cc, "Vmvw"_4cc, "Vctl"_4cc, "Vpop"_4cc, "Vcbx"_4cc};
    return viewKind < std::size(codes) ? codes[viewKind] : codes[0];
}

}  // namespace Velmar
