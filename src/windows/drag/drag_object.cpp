/*
 * Offers the dragged data to the system through IDataObject. Most questions go to the drag first,
 * as long as it exists, and then to the entries stored here; an entry without a medium only
 * announces a format. Ownership follows the rules of STGMEDIUM: stored media are released by this
 * object, and receivers get references to them. CEnumFormatEtc lists the formats from a copy of
 * its own.
 */
#include "windows/drag/drag_object.h"

#include "foundation/error/reporter.h"
#include "windows/drag/drag.h"

#include <algorithm>
#include <utility>

namespace Velmar {

namespace {

bool IsOfInterface(DWORD mediumType)
{
    // For these two the medium holds a counted interface pointer instead of a handle.
    return mediumType == TYMED_ISTREAM || mediumType == TYMED_ISTORAGE;
}

}  // namespace

// ---- data ------------------------------------------------------------------------------------------------

CWinDragObject::~CWinDragObject()
{
    for (Entry& entry : m_entries)
        ReleaseStgMedium(&entry.medium);
}

void CWinDragObject::AddFormats(std::span<const FORMATETC> formats)
{
    for (const FORMATETC& format : formats)
        m_entries.push_back({format, {}});
}

CWinDragObject::Entry* CWinDragObject::FindEntry(const FORMATETC& format, HRESULT& reason)
{
    // The reason counts only when null is returned, for it is set even if an entry is found.
    // SetData also tells by it whether a new entry may be added.
    reason = format.ptd ? DV_E_LINDEX : DV_E_FORMATETC;
    if (format.ptd)  // for a certain printer
        return nullptr;
    // The kind of medium isn't compared, so callers check tymed themselves.
    const auto entry = std::ranges::find_if(m_entries, [&](const Entry& each) {
        return each.format.cfFormat == format.cfFormat && each.format.dwAspect == format.dwAspect &&
               each.format.lindex == format.lindex;
    });
    return entry != m_entries.end() ? &*entry : nullptr;
}

template <class Question>
HRESULT CWinDragObject::AskDrag(HRESULT otherwise, Question question)
{
    // Stays the answer when the drag is gone, or when the question throws before it has answered.
    HRESULT result = otherwise;
    if (m_drag)
        ReportExceptions([&] { result = question(*m_drag); });
    return result;
}

STDMETHODIMP CWinDragObject::GetData(FORMATETC* format, STGMEDIUM* medium)
{
    *medium = {};
    HRESULT result = AskDrag(DV_E_FORMATETC, [&](CDrag& drag) { return drag.GetData(*format, *medium); });
    if (SUCCEEDED(result))
        return result;

    const Entry* entry = FindEntry(*format, result);
    if (!entry)
        return result;
    // These are sets of bits: an entry for HGLOBAL and ISTREAM, 1 | 4, meets a request for
    // ISTREAM, 4.
    if (!(entry->format.tymed & format->tymed))
        return DV_E_TYMED;
    // Announced only, and the drag has just failed to make it.
    if (entry->medium.tymed == TYMED_NULL)
        return DV_E_FORMATETC;
    // The data stay ours: whoever gets them holds a reference, and releases that.
    *medium = entry->medium;
    // Stream and storage pointers share one place in the union, so AddRef through pstm serves
    // both. For a handle this object becomes the one to release, which keeps the receiver from
    // freeing data that is still stored here.
    if (IsOfInterface(medium->tymed))
        medium->pstm->AddRef();
    else if (!medium->pUnkForRelease)
        medium->pUnkForRelease = this;
    // The medium that is handed out needs its own reference to whoever releases it.
    if (medium->pUnkForRelease)
        medium->pUnkForRelease->AddRef();
    return S_OK;
}

STDMETHODIMP CWinDragObject::QueryGetData(FORMATETC* format)
{
    if (SUCCEEDED(AskDrag(DV_E_FORMATETC, [&](CDrag& drag) { return drag.QueryGetData(*format); })))
        return S_OK;
    HRESULT reason = S_OK;
    const Entry* entry = FindEntry(*format, reason);
    if (!entry)
        return reason;
    return entry->format.tymed & format->tymed ? S_OK : DV_E_TYMED;
}

STDMETHODIMP CWinDragObject::SetData(FORMATETC* format, STGMEDIUM* medium, BOOL release)
{
    HRESULT result = AskDrag(DV_E_FORMATETC, [&](CDrag& drag) { return drag.SetData(*format, *medium); });
    if (SUCCEEDED(result)) {
        // With release set, ownership has passed to this object, and the drag has finished with
        // the data.
        if (release)
            ReleaseStgMedium(medium);
        return result;
    }
    if (!release)  // the data would have to be copied
        return E_NOTIMPL;

    Entry* entry = FindEntry(*format, result);
    // A missing entry is fine, as one is added below, but a format for a certain device is
    // refused.
    if (result == DV_E_LINDEX)
        return result;
    if (!entry && FAILED(AnswerSystem([&] { entry = &m_entries.emplace_back(*format, STGMEDIUM{}); })))
        return E_OUTOFMEMORY;
    // Somebody may give back what came from here.
    const bool isSame = entry->medium.tymed == medium->tymed && entry->medium.hGlobal == medium->hGlobal;
    // Such a medium came from GetData. Keeping its reference would make the object hold itself and
    // never be deleted.
    if (medium->pUnkForRelease == this) {
        medium->pUnkForRelease = nullptr;
        Release();
    }
    // If the same handle came back, releasing the old medium would destroy the data about to be
    // stored.
    if (!isSame)
        ReleaseStgMedium(&entry->medium);
    entry->medium = *medium;
    // Narrowed to what is really there, so that GetData doesn't promise another kind.
    entry->format.tymed = medium->tymed;
    return S_OK;
}

STDMETHODIMP CWinDragObject::GetDataHere(FORMATETC* format, STGMEDIUM* medium)
{
    // Stored entries aren't copied into the asker's medium; only the drag can fill it.
    return AskDrag(E_NOTIMPL, [&](CDrag& drag) { return drag.GetDataHere(*format, *medium); });
}

STDMETHODIMP CWinDragObject::GetCanonicalFormatEtc(FORMATETC* format, FORMATETC* same)
{
    same->ptd = nullptr;
    return AskDrag(DATA_S_SAMEFORMATETC,
                   [&](CDrag& drag) { return drag.GetCanonicalFormatEtc(*format, *same); });
}

STDMETHODIMP CWinDragObject::EnumFormatEtc(DWORD direction, IEnumFORMATETC** formats)
{
    *formats = nullptr;
    if (direction != DATADIR_GET)
        return E_NOTIMPL;
    if (SUCCEEDED(AskDrag(E_NOTIMPL, [&](CDrag& drag) { return drag.EnumFormatEtc(formats); })))
        return S_OK;
    return AnswerSystem([&] {
        // A copy, so formats added later don't disturb an enumeration under way. The new object
        // starts with no references and needs one for the caller.
        std::vector<FORMATETC> list;
        for (const Entry& entry : m_entries)
            list.push_back(entry.format);
        *formats = new CEnumFormatEtc(std::move(list));
        (*formats)->AddRef();
    });
}

// ---- the list of formats ---------------------------------------------------------------------------------

STDMETHODIMP CEnumFormatEtc::Next(ULONG count, FORMATETC* formats, ULONG* copied)
{
    if (copied)
        *copied = 0;
    // Only a caller that wants a single format may leave out the count, since the result alone
    // tells it enough.
    if (count > 1 && !copied)
        return E_POINTER;
    // With five formats and the index at 3, asking for 4 copies 2, moves the index to 5 and
    // answers S_FALSE.
    const size_t available = std::min<size_t>(count, m_formats.size() - m_index);
    if (!formats || available == 0)
        return S_FALSE;
    std::copy_n(m_formats.begin() + m_index, available, formats);
    m_index += available;
    if (copied)
        *copied = static_cast<ULONG>(available);
    return available == count ? S_OK : S_FALSE;
}

STDMETHODIMP CEnumFormatEtc::Skip(ULONG count)
{
    // Too large a skip leaves the position alone. The index never passes the size, so the
    // subtraction can't wrap, as adding count might.
    if (count > m_formats.size() - m_index)
        return S_FALSE;
    m_index += count;
    return S_OK;
}

STDMETHODIMP CEnumFormatEtc::Reset()
{
    m_index = 0;
    return S_OK;
}

STDMETHODIMP CEnumFormatEtc::Clone(IEnumFORMATETC** copy)
{
    // The copy goes on from the same position, then moves independently.
    return AnswerSystem([&] {
        *copy = new CEnumFormatEtc(m_formats, m_index);
        (*copy)->AddRef();
    });
}

}  // namespace Velmar
