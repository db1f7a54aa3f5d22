#pragma once
// What the system hands from a drag to the window or the program that takes the drop.

#include "windows/drag/com_object.h"

#include <objidl.h>

#include <span>
#include <vector>

namespace Velmar {

class CDrag;

// Data in several formats. The drag is asked first; what it doesn't give lies here, put in by the drag or by
// the system. It may outlive the drag, as the other program decides when it lets go.
class CWinDragObject final : public CComObject<IDataObject> {
public:
    explicit CWinDragObject(CDrag& drag)
        : m_drag(&drag)
    {
    }
    void ForgetDrag() { m_drag = nullptr; }

    void AddFormats(std::span<const FORMATETC> formats);

    STDMETHODIMP GetData(FORMATETC* format, STGMEDIUM* medium) override;
    STDMETHODIMP QueryGetData(FORMATETC* format) override;
    STDMETHODIMP SetData(FORMATETC* format, STGMEDIUM* medium, BOOL release) override;
    STDMETHODIMP EnumFormatEtc(DWORD direction, IEnumFORMATETC** formats) override;

    STDMETHODIMP GetCanonicalFormatEtc(FORMATETC* format, FORMATETC* same) override;
    STDMETHODIMP GetDataHere(FORMATETC* format, STGMEDIUM* medium) override;
    STDMETHODIMP DAdvise(FORMATETC*, DWORD, IAdviseSink*, DWORD*) override { return E_NOTIMPL; }
    STDMETHODIMP DUnadvise(DWORD) override { return E_NOTIMPL; }
    STDMETHODIMP EnumDAdvise(IEnumSTATDATA**) override { return E_NOTIMPL; }

private:
    struct Entry {
        FORMATETC format;
        STGMEDIUM medium;  // of no type until there are data
    };

    ~CWinDragObject() override;

    // The answer of the drag. When it has gone or fails, this one.
    template <class Question>
    HRESULT AskDrag(HRESULT otherwise, Question question);
    // Null, and why, when there is none of that kind.
    Entry* FindEntry(const FORMATETC& format, HRESULT& reason);

    CDrag* m_drag;
    std::vector<Entry> m_entries;
};

// A list of formats as the system reads it.
class CEnumFormatEtc final : public CComObject<IEnumFORMATETC> {
public:
    explicit CEnumFormatEtc(std::vector<FORMATETC> formats, size_t index = 0)
        : m_formats(std::move(formats))
        , m_index(index)
    {
    }

    STDMETHODIMP Next(ULONG count, FORMATETC* formats, ULONG* copied) override;
    STDMETHODIMP Skip(ULONG count) override;
    STDMETHODIMP Reset() override;
    STDMETHODIMP Clone(IEnumFORMATETC** copy) override;

private:
    std::vector<FORMATETC> m_formats;
    size_t m_index;
};

}  // namespace Velmar
