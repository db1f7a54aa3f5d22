#pragma once
// A drag that starts in a view. By itself it stays inside the application: it shows an outline at the pointer
// and asks the views there to take what is dragged (see GetDropTarget and its neighbours in view.h).
//
// With an action allowed the system drags, and other programs can take it, too:
//
//     const auto drag = std::make_shared<CFileDrag>(*this, event);
//     drag->SetAllowCopy(true);
//     drag->AddFormats(kFileFormats);  // CFileDrag::GetData makes the data when somebody wants them
//     CTracker::Start(drag);

#include "drawing/port/gdi_object.h"
#include "foundation/run/input_state.h"
#include "windows/desktop/desktop_port.h"
#include "windows/drag/drop.h"
#include "windows/track/tracker.h"

#include <objidl.h>
#include <shobjidl.h>

#include <span>

namespace Velmar {

class CWinDragObject;

class CDrag : public CCoalescedTracker, public std::enable_shared_from_this<CDrag> {
public:
    CDrag(CView& view, const CMouseEvent& startEvent, uint32_t options = kTrack_NoOptions);
    ~CDrag() override;

    // How far the pointer must move, along either axis, before anything happens.
    void SetThreshold(const CPointD& threshold) { m_threshold = threshold; }
    // In the source view's coordinates; it moves along with the pointer. Without one a ring surrounds the
    // pointer.
    void SetOutline(const CBRVRegion& outline);
    bool HasStarted() const { return m_hasStarted; }

    // ---- out of the application ----

    void SetAllowMove(bool allow) { SetFlagBit(m_allowedEffects, DROPEFFECT_MOVE, allow); }
    void SetAllowCopy(bool allow) { SetFlagBit(m_allowedEffects, DROPEFFECT_COPY, allow); }
    void SetAllowLink(bool allow) { SetFlagBit(m_allowedEffects, DROPEFFECT_LINK, allow); }
    // What is dragged: formats whose data GetData makes, and those that are put into the object.
    void AddFormats(std::span<const FORMATETC> formats);
    IDataObject& GetDataObject();
    // Moves along with the pointer. The drag takes over the bitmap.
    void SetDragImage(const SHDRAGIMAGE& image);

    // When the drag is over: what has become of it.
    bool WasDropped() const { return m_dropAction != kDrop_None; }
    DropAction GetDropAction() const { return m_dropAction; }

    // Somebody asks for data. Each fails for what isn't made here; then the formats that were added count,
    // and what was put into the object.
    virtual HRESULT GetData(const FORMATETC& format, STGMEDIUM& medium);
    virtual HRESULT GetDataHere(const FORMATETC& format, STGMEDIUM& medium);  // into the asker's own medium
    virtual HRESULT QueryGetData(const FORMATETC& format);                    // whether GetData would succeed
    virtual HRESULT EnumFormatEtc(IEnumFORMATETC** formats);
    // A simpler format that gives the same data. None, as long as the data are for no certain device.
    virtual HRESULT GetCanonicalFormatEtc(const FORMATETC& format, FORMATETC& same);
    // The receiver tells what it is, and what it has done. Who overrides it calls it, too.
    virtual HRESULT SetData(const FORMATETC& format, const STGMEDIUM& medium);
    // The system asks while the pointer moves: whether to go on, and for the pointer's looks.
    virtual HRESULT QueryContinueDrag(bool escapePressed, DWORD keys);
    virtual HRESULT GiveFeedback(DWORD effect);

protected:
    void OnPrepare() override;
    bool OnBegin() override;
    bool OnStep(bool moved, bool modifiersChanged) override;
    void OnEnd(bool cancelled) override;
    void OnFinish() override;

    // Shows what goes along with the pointer inside the application, or takes it off the screen again. The
    // distance is the pointer's from the press, in the source view's coordinates; ViewToPortPoint leads from
    // those to the screen's. Unless overridden, this inverts the outline both times.
    virtual void DrawFeedback(CSystemPort& screen, const CPointD& distance, bool show);

    virtual void DroppedOutside(const CEventRecord& /*event*/) {}  // where nobody takes it
    virtual void DroppedOnRecycleBin() {}

private:
    // While a view draws itself the feedback is off the screen.
    class CHiddenFeedback;

    bool IsInternal() const { return m_allowedEffects == DROPEFFECT_NONE; }
    bool Proceed();
    void Track();
    void DoOLEDrag();
    CEventRecord GetScreenEvent() const;
    void ShowFeedback(bool show);

    CPointD m_threshold;
    CBRVRegion m_outline;
    CPointD m_feedbackDistance;  // of the feedback that is on the screen
    std::unique_ptr<CDesktopPort> m_screen;
    bool m_isFeedbackShown = false;
    bool m_hasStarted = false;

    uint32_t m_allowedEffects = DROPEFFECT_NONE;
    DropAction m_dropAction = kDrop_None;
    uint32_t m_performedEffect = DROPEFFECT_NONE;  // as the receiver reports it
    SHDRAGIMAGE m_image = {};
    CGdiBitmap m_imageBitmap;
    Microsoft::WRL::ComPtr<CWinDragObject> m_data;
};

}  // namespace Velmar
