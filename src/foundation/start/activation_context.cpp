#include "foundation/start/activation_context.h"

#include "foundation/start/library_entry.h"

namespace Velmar {

namespace {

constexpr WORD kManifestResource = 2;

class ModuleManifest {
public:
    ModuleManifest()
    {
        ACTCTXW request = {};
        request.cbSize = sizeof(request);
        request.dwFlags = ACTCTX_FLAG_HMODULE_VALID | ACTCTX_FLAG_RESOURCE_NAME_VALID;
        request.hModule = GetModuleInstance();
        request.lpResourceName = MAKEINTRESOURCEW(kManifestResource);
        m_context = CreateActCtxW(&request);
    }
    ~ModuleManifest()
    {
        if (IsValid())
            ReleaseActCtx(m_context);
    }

    bool IsValid() const { return m_context != INVALID_HANDLE_VALUE; }
    HANDLE Get() const { return m_context; }

private:
    HANDLE m_context;
};

}  // namespace

// Without the manifest the host's own context stays: the controls then look older, and all else works.
CActivationContext::CActivationContext()
{
    static const ModuleManifest manifest;
    m_isActive = manifest.IsValid() && ActivateActCtx(manifest.Get(), &m_cookie);
}

CActivationContext::~CActivationContext()
{
    if (m_isActive)
        DeactivateActCtx(0, m_cookie);
}

}  // namespace Velmar
