#pragma once
// The system's window classes that the framework's windows belong to. Each is registered when the first
// window needs it and unregistered at the end of a run.

#include "foundation/base/platform.h"
#include "foundation/error/service.h"

#include <string>

namespace Velmar {

class CWinClass {
public:
    CWinClass(uint32_t windowKind, UINT style, WNDPROC procedure);
    ~CWinClass();
    CWinClass(const CWinClass&) = delete;
    CWinClass& operator=(const CWinClass&) = delete;

    const wchar_t* GetName() const { return m_name.c_str(); }
    HINSTANCE GetModule() const { return m_module; }  // to which it belongs

private:
    std::wstring m_name;
    HINSTANCE m_module;
};

class CWindowClass : public CWinClass {
public:
    CWindowClass();
};

class CChildWindowClass : public CWinClass {
public:
    CChildWindowClass();
};

// Its windows have no device context of their own.
class CLayeredWindowClass : public CWinClass {
public:
    CLayeredWindowClass();
};

class CMDIDocClass : public CWinClass {
public:
    CMDIDocClass();
};

template <class WindowClass>
const CWinClass* GetRegisteredClass()
{
    return CServiceT<WindowClass>::Instance();
}

}  // namespace Velmar
