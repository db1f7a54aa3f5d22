#pragma once
// A text that is dragged from a pane of one window to a pane of another, be it of this program or not.

#include "windows/drag/drag.h"
#include "windows/window/test_window.h"

#include <functional>
#include <ole2.h>

namespace Velmar {

constexpr uint32_t kWindowFeatures = kWin_CanBullseye | kWin_CanSize;
constexpr FORMATETC kTextFormat = {CF_UNICODETEXT, nullptr, DVASPECT_CONTENT, -1, TYMED_HGLOBAL};

inline HGLOBAL ToGlobal(const void* bytes, size_t size)
{
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, size);
    memcpy(GlobalLock(block), bytes, size);
    GlobalUnlock(block);
    return block;
}

// Makes the text when somebody wants it.
class CTextDrag : public CDrag {
public:
    CTextDrag(CView& view, const CMouseEvent& event, std::wstring text)
        : CDrag(view, event)
        , m_text(std::move(text))
    {
        AddFormats({&kTextFormat, 1});
    }

    HRESULT GetData(const FORMATETC& format, STGMEDIUM& medium) override
    {
        if (format.cfFormat != CF_UNICODETEXT)
            return CDrag::GetData(format, medium);
        medium = {};
        medium.tymed = TYMED_HGLOBAL;
        medium.hGlobal = ToGlobal(m_text.c_str(), (m_text.size() + 1) * sizeof(wchar_t));
        return S_OK;
    }

    std::function<void()> finish;
    int outsideDrops = 0;
    int recycled = 0;

protected:
    void DroppedOutside(const CEventRecord&) override { ++outsideDrops; }
    void DroppedOnRecycleBin() override { ++recycled; }
    void OnFinish() override
    {
        CDrag::OnFinish();
        finish();
    }

private:
    std::wstring m_text;
};

// Shows the text that was dropped here as the window's title.
class CTextTarget : public CPane {
public:
    using CPane::CPane;

    CView* GetDropTarget(const CDrop&) override { return this; }
    void Drop(CDrop& drop) override
    {
        FORMATETC format = kTextFormat;
        STGMEDIUM medium;
        if (!drop.GetData() || FAILED(drop.GetData()->GetData(&format, &medium)))
            return;
        const auto* text = static_cast<const wchar_t*>(GlobalLock(medium.hGlobal));
        SetWindowTextW(GetWindow()->GetHWND(), text);
        GlobalUnlock(medium.hGlobal);
        ReleaseStgMedium(&medium);
    }
};

}  // namespace Velmar
