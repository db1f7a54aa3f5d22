#pragma once
// The mouse pointers that the framework shows over its windows. Interface thread only.
//     CIconCursor::Get(kPointer_Arrow).Set();

#include "imaging/picture/picture.h"

namespace Velmar {

class CCursor {
public:
    virtual ~CCursor() = default;
    virtual void Set() = 0;  // shows it, until another one is set
    virtual void Reset() {}
};

// The numbers of the pointers' pictures.
enum Pointer : uint16_t {
    kPointer_Arrow = 26000,
    kPointer_Text = 26002,
    kPointer_Cross = 26004,
    kPointer_OpenHand = 26005,
    kPointer_ClosedHand = 26006,
    kPointer_ZoomIn = 26008,
    kPointer_ZoomOut = 26009,
    kPointer_Zoom = 26010,  // can't go on, or only with the wheel
    kPointer_SizeCorner = 26019,
    kPointer_SizeBarAcross = 26021,  // for bars that move to the left and the right
    kPointer_SizeBarDown = 26022,    // for those that move up and down
    kPointer_SizeDock = 26024,
    kPointer_Busy = 26038,         // the first of its pictures
    kPointer_ContextMenu = 26046,  // has no picture: the pointer stays as it is
    kPointer_ScrubNumber = 26066,
};

struct CursorHandleDeleter {
    void operator()(HCURSOR cursor) const;
};
using CCursorHandle = std::unique_ptr<std::remove_pointer_t<HCURSOR>, CursorHandleDeleter>;

// A pointer made of a picture, as large as the screen's scale asks for. Without a picture it changes nothing.
class CIconCursor : public CCursor {
public:
    explicit CIconCursor(Pointer pointer);
    CIconCursor(const CPicture& picture, const CPointI& hotSpot);  // in units, from the top left corner

    // Made once, and kept.
    static CIconCursor& Get(Pointer pointer);

    void Set() override;

private:
    CPicture m_picture;
    CPointI m_hotSpot;
    CCursorHandle m_handle;
    double m_scale = 0;  // that the handle was made for
};

// Turns on by a step whenever it is set.
class CWaitCursor : public CCursor {
public:
    void Set() override { ShowFrame(m_frame + 1); }
    void Reset() override { ShowFrame(0); }

private:
    static constexpr int kFrameCount = 8;

    void ShowFrame(int frame);

    int m_frame = kFrameCount - 1;
};

CWaitCursor& GetWaitCursor();

}  // namespace Velmar
