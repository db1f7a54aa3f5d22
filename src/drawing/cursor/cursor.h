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
    kPointer_SmallArrow = 26025,
    kPointer_DarkArrow = 26012,
    kPointer_UpArrow = 26015,
    kPointer_Duplicate = 26001,
    kPointer_Move = 26014,
    kPointer_DarkMove = 26016,
    kPointer_Add = 26026,
    kPointer_Remove = 26027,
    kPointer_Delete = 26028,
    kPointer_Crop = 26052,
    kPointer_Cut = 26053,
    kPointer_Target = 26055,
    kPointer_Fill = 26067,
    kPointer_ArrowHead = 26029,
    kPointer_ArrowHeadMove = 26030,
    kPointer_ArrowHeadTarget = 26031,

    kPointer_Text = 26002,
    kPointer_PlainText = 26003,
    kPointer_TextOnLine = 26036,
    kPointer_VerticalText = 26037,
    kPointer_TextBehind = 26035,  // to the upper left of the mouse

    kPointer_Cross = 26004,
    kPointer_FullCross = 26068,
    kPointer_OpenCross = 26032,
    kPointer_OpenCrossAdd = 26033,
    kPointer_OpenCrossRemove = 26034,
    kPointer_OpenCrossTarget = 26071,
    kPointer_Look = 26069,

    kPointer_OpenHand = 26005,
    kPointer_ClosedHand = 26006,
    kPointer_PointingHand = 26007,
    kPointer_ScrubNumber = 26066,

    kPointer_ZoomIn = 26008,
    kPointer_ZoomOut = 26009,
    kPointer_Zoom = 26010,  // can't go on, or only with the wheel

    kPointer_Eyedropper = 26011,
    kPointer_FullEyedropper = 26048,
    kPointer_HollowEyedropper = 26049,
    kPointer_DarkEyedropper = 26054,
    kPointer_EyedropperAdd = 26050,
    kPointer_EyedropperRemove = 26051,

    kPointer_SizeDown = 26017,
    kPointer_SizeAcross = 26018,
    kPointer_SizeCorner = 26019,       // top left and bottom right
    kPointer_SizeOtherCorner = 26020,  // top right and bottom left
    kPointer_SizeBarAcross = 26021,    // for bars that move to the left and the right
    kPointer_SizeBarDown = 26022,      // for those that move up and down
    kPointer_SizeDockAcross = 26023,
    kPointer_SizeDock = 26024,
    kPointer_MoveAround = 26065,
    kPointer_SmallMoveAround = 26070,

    kPointer_TurnTop = 26056,
    kPointer_TurnLeft = 26057,
    kPointer_TurnBottom = 26058,
    kPointer_TurnRight = 26059,
    kPointer_TurnTopLeft = 26060,
    kPointer_TurnTopRight = 26061,
    kPointer_TurnBottomRight = 26062,
    kPointer_TurnBottomLeft = 26063,
    kPointer_Angle = 26064,

    kPointer_Busy = 26038,  // the first of its eight pictures
    kPointer_Nothing = 26072,
    kPointer_ContextMenu = 26046,  // this and the next have no picture: the pointer stays as it is
    kPointer_Unchanged = 26047,
};

struct CursorHandleDeleter {
    void operator()(HCURSOR cursor) const;
};
using CCursorHandle = std::unique_ptr<std::remove_pointer_t<HCURSOR>, CursorHandleDeleter>;

// A pointer made of a picture, as large as the screen's scale asks for. Hot spots are in units, from the top
// left corner. Without a picture it changes nothing.
class CCustomCursor : public CCursor {
public:
    CCustomCursor() = default;
    CCustomCursor(const CPicture& picture, const CPointI& hotSpot)
        : m_picture(picture)
        , m_hotSpot(hotSpot)
    {
    }

    // From computed images. Alone, one serves every scale.
    void SetPicture(std::unique_ptr<CMemoryPixmap> pixmap, const CPointI& hotSpot);
    void SetPicturePair(std::unique_ptr<CMemoryPixmap> normal, std::unique_ptr<CMemoryPixmap> high,
                        const CPointI& hotSpot);

    void Set() override;

private:
    CPicture m_picture;
    CPointI m_hotSpot{};
    CCursorHandle m_handle;
    double m_scale = 0;  // that the handle was made for
};

// The framework's own pointers.
class CIconCursor : public CCustomCursor {
public:
    explicit CIconCursor(Pointer pointer);

    // Made once, and kept.
    static CIconCursor& Get(Pointer pointer);

private:
    explicit CIconCursor(const CPicture& picture)
        : CCustomCursor(picture, picture.GetHotSpot())
    {
    }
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
