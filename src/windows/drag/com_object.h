#pragma once

#include "foundation/base/platform.h"

#include <unknwn.h>

namespace Velmar {

// Answers the system for work that may run out of memory.
template <class Work>
HRESULT AnswerSystem(Work work) noexcept
{
    try {
        work();
        return S_OK;
    } catch (...) {
        return E_OUTOFMEMORY;
    }
}

// An object that the system holds by this interface. Whoever makes it takes the first reference (ComPtr
// does), the last one takes it away. Interface thread only.
template <class Interface>
class CComObject : public Interface {
public:
    STDMETHODIMP QueryInterface(REFIID id, void** object) override
    {
        const bool isKnown = id == __uuidof(IUnknown) || id == __uuidof(Interface);
        *object = isKnown ? static_cast<Interface*>(this) : nullptr;
        if (!isKnown)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    STDMETHODIMP_(ULONG) AddRef() override { return ++m_references; }
    STDMETHODIMP_(ULONG) Release() override
    {
        const ULONG references = --m_references;
        if (references == 0)
            delete this;
        return references;
    }

protected:
    virtual ~CComObject() = default;

private:
    ULONG m_references = 0;
};

}  // namespace Velmar
