// A drag that the system makes: other programs can take it.

#include "foundation/error/reporter.h"
#include "windows/drag/drag.h"
#include "windows/drag/drag_object.h"

#include <ole2.h>
#include <shlguid.h>
#include <shlobj.h>

namespace Velmar {

namespace {

using Microsoft::WRL::ComPtr;

// Whom the system asks about the drag while it goes on.
class CWinDragSource final : public CComObject<IDropSource> {
public:
    explicit CWinDragSource(CDrag& drag)
        : m_drag(drag)
    {
    }

    // An exception must not pass into the system's drag loop. The result starts as a cancel, so if
    // the drag throws before it answers, the drag ends.
    STDMETHODIMP QueryContinueDrag(BOOL escapePressed, DWORD keys) override
    {
        HRESULT result = DRAGDROP_S_CANCEL;
        ReportExceptions([&] { result = m_drag.QueryContinueDrag(escapePressed, keys); });
        return result;
    }
    STDMETHODIMP GiveFeedback(DWORD effect) override
    {
        HRESULT result = DRAGDROP_S_USEDEFAULTCURSORS;
        ReportExceptions([&] { result = m_drag.GiveFeedback(effect); });
        return result;
    }

private:
    CDrag& m_drag;  // outlives it
};

// A record that another program has put into global memory.
template <class Record>
bool ReadRecord(const STGMEDIUM& medium, Record& record)
{
    // A larger block passes, since the system may round sizes up, but a shorter one is refused
    // before it is read. A CLSID takes 16 bytes, so a block of 8 fails.
    if (medium.tymed != TYMED_HGLOBAL || GlobalSize(medium.hGlobal) < sizeof(Record))
        return false;
    const auto* stored = static_cast<const Record*>(GlobalLock(medium.hGlobal));
    if (!stored)
        return false;
    record = *stored;
    GlobalUnlock(medium.hGlobal);
    return true;
}

}  // namespace

void CDrag::DoOLEDrag()
{
    const auto self = shared_from_this();  // the drag may be cancelled meanwhile
    ReleaseCapture();
    GetDataObject();
    const ComPtr<CWinDragObject> data = m_data;
    const ComPtr<IDropSource> source = new CWinDragSource(*this);
    if (m_imageBitmap) {
        ComPtr<IDragSourceHelper> helper;
        CoCreateInstance(CLSID_DragDropHelper, nullptr, CLSCTX_INPROC_SERVER, IID_PPV_ARGS(&helper));
        // The helper takes the bitmap over only on success. Otherwise m_imageBitmap still owns it
        // and frees it after the drag.
        if (helper && SUCCEEDED(helper->InitializeFromBitmap(&m_image, data.Get())))
            m_imageBitmap.release();  // the system's from now on
    }

    DWORD effect = DROPEFFECT_NONE;
    m_performedEffect = DROPEFFECT_NONE;
    // Returns only when the drag has ended. Meanwhile the target may report through SetData, which
    // fills m_performedEffect, so that is cleared before the call.
    const HRESULT result = DoDragDrop(data.Get(), source.Get(), m_allowedEffects, &effect);
    m_imageBitmap = nullptr;
    if (result != DRAGDROP_S_DROP)
        return;
    // A target that does the move itself may return no effect here and report it through SetData:
    // 0 | DROPEFFECT_MOVE still comes to kDrop_Move.
    m_dropAction = GetActionOfEffect(effect | m_performedEffect);
    if (!WasDropped())
        DroppedOutside(CEventRecord::FromCursor(true));
}

HRESULT CDrag::QueryContinueDrag(bool escapePressed, DWORD keys)
{
    // Escape counts before the button. MK_LBUTTON with MK_SHIFT lets the drag go on; MK_SHIFT
    // alone means the button is up and drops.
    if (escapePressed)
        return DRAGDROP_S_CANCEL;
    return keys & MK_LBUTTON ? S_OK : DRAGDROP_S_DROP;
}

HRESULT CDrag::GiveFeedback(DWORD)
{
    return DRAGDROP_S_USEDEFAULTCURSORS;
}

// ---- what is dragged -------------------------------------------------------------------------------------

IDataObject& CDrag::GetDataObject()
{
    // Made at first need and kept, so formats added before the drag are in the object that
    // DoOLEDrag hands out.
    if (!m_data)
        m_data = new CWinDragObject(*this);
    return *m_data.Get();
}

void CDrag::AddFormats(std::span<const FORMATETC> formats)
{
    GetDataObject();
    m_data->AddFormats(formats);
}

void CDrag::SetDragImage(const SHDRAGIMAGE& image)
{
    // m_image keeps the bare handle for the helper, while m_imageBitmap owns the bitmap. The
    // caller must not free it afterwards.
    m_image = image;
    m_imageBitmap.reset(image.hbmpDragImage);
}

// This failure makes CWinDragObject fall back on its own entries.
HRESULT CDrag::GetData(const FORMATETC&, STGMEDIUM&)
{
    return DV_E_FORMATETC;
}

HRESULT CDrag::GetDataHere(const FORMATETC&, STGMEDIUM&)
{
    return E_NOTIMPL;
}

HRESULT CDrag::QueryGetData(const FORMATETC&)
{
    return DV_E_FORMATETC;
}

HRESULT CDrag::EnumFormatEtc(IEnumFORMATETC**)
{
    return E_NOTIMPL;
}

HRESULT CDrag::GetCanonicalFormatEtc(const FORMATETC&, FORMATETC& same)
{
    same.ptd = nullptr;
    return DATA_S_SAMEFORMATETC;
}

HRESULT CDrag::SetData(const FORMATETC& format, const STGMEDIUM& medium)
{
    if (format.cfFormat == GetDragClipboardFormat(DragFormat::PerformedEffect))
        return ReadRecord(medium, m_performedEffect) ? S_OK : DV_E_FORMATETC;
    // The target is compared only once the format has matched and the record has been read. A
    // class other than the recycle bin is refused like an unknown format.
    CLSID target;
    if (format.cfFormat != GetDragClipboardFormat(DragFormat::TargetClass) || !ReadRecord(medium, target) ||
        target != CLSID_RecycleBin)
        return DV_E_FORMATETC;
    DroppedOnRecycleBin();
    return S_OK;
}

}  // namespace Velmar
