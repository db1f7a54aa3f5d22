#pragma once
// What everything is drawn with: a port turns lengths in interface units into calls on a device context, at
// the scale of the monitor that it stands on. Views set the port's origin and clip region, so that each of
// them draws in its own coordinates and only where it shows.
//
// A port remembers the tools that were used last. Whoever draws something for others, such as a CGraphic,
// finds there what they have chosen. In the device context itself only the font stays selected. Interface
// thread only.

#include "drawing/paint/brush.h"
#include "drawing/paint/pen.h"
#include "drawing/region/region.h"
#include "drawing/text/font.h"

namespace Velmar {

class CGraphic;
class CIconHolder;
class CPicture;
class CPixmap;

struct FontMetrics {
    double ascent = 0;
    double descent = 0;
    double leading = 0;  // between two lines
    double maximumWidth = 0;
    double averageWidth = 0;

    double GetHeight() const { return ascent + descent; }
    double GetLineHeight() const { return ascent + descent + leading; }
};

// Bits of how a text is written.
enum TextFlag : uint32_t {
    kText_Plain = 0,
    kText_ThemeColour = 0x2,
    kText_Wrap = 0x4,
    kText_BrushColour = 0x8,
    kText_PenColour = 0x10,
    kText_Mnemonics = 0x20,  // an ampersand underlines the character behind it
    kText_HideMnemonics = 0x40,
};

enum class TextAlign { Left = 1, Centre = 2, Right = 3 };

// Which line of a text stands at the given point.
enum class TextLine { Top, Ascent, Centre, Baseline, Descent, Bottom };

enum class TextTrim { None = 0, Start = 1, Middle = 2, End = 3 };

// What the edges and corners of a frame are filled with.
struct FrameEdges {
    const CBrush* left = nullptr;
    const CBrush* top = nullptr;
    const CBrush* right = nullptr;
    const CBrush* bottom = nullptr;
};

struct FramePieces {
    FrameEdges edges;
    const CBrush* topLeft = nullptr;
    const CBrush* topRight = nullptr;
    const CBrush* bottomRight = nullptr;
    const CBrush* bottomLeft = nullptr;
};

class CSystemPort {
public:
    CSystemPort() = default;
    CSystemPort(const CSystemPort&) = delete;
    CSystemPort& operator=(const CSystemPort&) = delete;
    virtual ~CSystemPort() = default;

    virtual HDC GetDC() const = 0;
    virtual CRectD GetContentBounds() const = 0;  // what can be drawn on, with its top left corner at (0, 0)
    virtual CRectD GetBounds() const = 0;         // the same in local coordinates
    virtual CPointD GetScreenPosition() const { return {}; }  // of the top left corner, in device pixels
    float GetScaleFactor() const;                             // device pixels to a unit

    // ---- where drawing lands and what limits it ----

    // The local point that is drawn at the top left corner. Patterns are laid out from (0, 0) again.
    virtual CPointD GetOrigin() const;
    virtual void SetOrigin(const CPointD& origin);

    // Nothing outside of it is drawn, in coordinates of the origin at that time. At first it is the bounds.
    CBRVRegion GetClipRegion() const;
    void SetClipRegion(const CBRVRegion& region);
    void ClipToBounds() { SetClipRegion(CBRVRegion(GetBounds())); }
    void ApplyState(const CPointD& origin, const CBRVRegion& clip);

    // See CPortState. What is put back has been kept whole, so that can't fail.
    struct State {
        CPointD origin;
        CBRVRegion clip;
        bool isClipped;
        CGdiRegion deviceClip;  // null for none
    };
    State SaveState() const;
    void RestoreState(State state) noexcept;

    // Patterns are laid out from there, until the origin is set or PrepareDC resets it.
    void SetPatternOrigin(const CPointD& point);
    void ResetPatternOrigin() { SetPatternOrigin({}); }

    // Origin (0, 0), everything visible, and neutral tools.
    void ResetDrawingState();
    // Selects neutral tools into the device context and gives it, for drawing with the system's own calls.
    HDC PrepareDC();

    // ---- tools ----

    void SelectBrush(const CBrush& brush) { m_brush = brush; }
    void SelectPen(const CPen& pen) { m_pen = pen; }
    void SelectBackBrush(const CBrush& brush) { m_backBrush = brush; }
    // For the system's own calls, too. The scale is for a device context that doesn't enlarge by itself.
    void SelectFont(const CFont& font, float scale = 1);
    const CBrush& GetBrush() const { return m_brush; }
    const CPen& GetPen() const { return m_pen; }
    const CBrush& GetBackBrush() const { return m_backBrush; }
    const CFont& GetFont() const { return m_font; }

    // ---- lines and shapes ----

    // Both ends belong to the line. One without a length is a dot of the pen's size.
    void DrawLine(const CPointD& from, const CPointD& to, const CPen& pen);
    void MoveTo(const CPointD& point) { m_penPosition = point; }
    // With the port's pen, from where the last of these lines ended: to a point, or so far.
    void LineTo(const CPointD& point);
    void Line(const CPointD& distance) { LineTo(m_penPosition + distance); }

    // The brush fills and the pen draws the edge. Without both, the background brush fills. Each of them may
    // be null.
    void DrawRect(const CRectD& rect, const CBrush* brush, const CPen* pen = nullptr,
                  const CBrush* background = nullptr);
    void DrawEllipse(const CRectD& rect, const CBrush* brush, const CPen* pen = nullptr,
                     const CBrush* background = nullptr);
    void DrawRoundRect(const CRectD& rect, const CBrush* brush, const CPen* pen, const CBrush* background,
                       double cornerWidth, double cornerHeight);
    void DrawRegion(const CBRVRegion& region, const CBrush* brush, const CPen* pen = nullptr,
                    const CBrush* background = nullptr);
    // Whoever knows how to draw himself.
    void DrawGraphic(const CGraphic& graphic);

    // ---- frames. The edges' widths lie inside the rectangle. Brushes may be null ----

    void DrawFramePieces(const CRectD& rect, const CRectD& edges, const FramePieces& brushes);
    // The right and bottom edges cover the corners, or the left and top ones.
    void DrawFrameEdges(const CRectD& rect, const CRectD& edges, const FrameEdges& brushes,
                        bool topLeftCovers);
    // One colour all around. A solid band reaches as far as the content; else it has exactly the rounded
    // width, and the window's colour fills what is left up to the content.
    void DrawFrameBand(const CRectD& rect, const CRectD& edges, const CBrush& brush, bool solid);

    // ---- texts ----

    FontMetrics GetFontMetrics(const CFont& font);
    double MeasureText(const CString& text, const CFont& font, uint32_t flags = kText_Plain);
    // With kText_Wrap the text is broken into lines of this width.
    CPointD MeasureTextBox(const CString& text, const CFont& font, double width, uint32_t flags);
    // Puts an ellipsis in the place of what doesn't fit.
    void TruncateText(CString& text, const CFont& font, double maximumWidth, TextTrim trim,
                      uint32_t flags = kText_Plain);

    void DrawText(const CString& text, const CPointD& point, const CFont& font, TextAlign align,
                  TextLine line, uint32_t flags = kText_Plain);
    void DrawTextInRect(const CString& text, const CRectD& rect, const CFont& font, TextAlign align,
                        TextLine line, uint32_t flags = kText_Plain);
    void DrawWrappedText(const CString& text, const CRectD& rect, const CFont& font, TextAlign align,
                         uint32_t flags = kText_Plain);

    // ---- images ----

    // Those that are drawn at a point lie with their fractions fx and fy on it: 0 is the left or top edge, 1
    // the other one.

    // Those of the system. Null draws nothing.
    void DrawIcon(HICON icon, const CRectD& rect);
    void DrawIconAt(const CIconHolder& icon, const CPointD& point, double fx, double fy);
    void DrawBitmap(HBITMAP bitmap, const CRectD& rect);
    void DrawBitmapAt(const CBitmapHandle& bitmap, const CPointD& point, double fx, double fy);

    // In double resolution where a unit is more than a pixel.
    void DrawPicture(const CPicture& picture, const CRectD& rect);
    void DrawPictureAt(const CPicture& picture, const CPointD& point, double fx, double fy);
    // The whole image, of 8-bit planes, scaled into the rectangle.
    void DrawPixmap(const CPixmap& pixmap, const CRectD& rect);

    // These paint the brush as densely as the last plane says, or where it has nothing when that is inverted.
    void DrawPictureMask(const CPicture& picture, const CRectD& rect, const CBrush& brush,
                         bool isInverted = false);
    void DrawPixmapScaled(const CPixmap& mask, const CRectI& source, const CRectD& rect, const CBrush& brush,
                          bool isInverted = false);

    // ---- moving pixels ----

    // Moves what the rectangle shows. The region becomes what has to be drawn anew: all of it when the
    // distance isn't a whole number of pixels.
    void Scroll(const CRectD& rect, double dx, double dy, CBRVRegion& exposed);
    void CopyFromPort(CSystemPort& source, const CRectD& from, const CRectD& to);
    // The same for rectangles of one port that overlap.
    void CopyFromPortBuffered(CSystemPort& source, const CRectD& from, const CRectD& to);

private:
    class CDeviceDrawing;

    void RememberTools(const CBrush* brush, const CPen* pen, const CBrush* background);
    void ApplyTextColour(HDC dc, uint32_t flags) const;

    CPointD m_penPosition;
    CBrush m_brush{kColour_Black};
    CPen m_pen{1, 1};
    CBrush m_backBrush{kColour_White};
    CFont m_font;            // holds the one in the device context
    CPointD m_deviceOrigin;  // in device pixels
    CBRVRegion m_clipRegion;
    bool m_isClipped = false;
};

// Puts a port's origin and clip region back as they were.
class CPortState {
public:
    explicit CPortState(CSystemPort& port)
        : m_port(&port)
        , m_state(port.SaveState())
    {
    }
    ~CPortState()
    {
        if (m_port)
            m_port->RestoreState(std::move(m_state));
    }
    CPortState(const CPortState&) = delete;
    CPortState& operator=(const CPortState&) = delete;

    const CPointD& GetOrigin() const { return m_state.origin; }
    const CBRVRegion& GetClipRegion() const { return m_state.clip; }
    void ForgetPort() { m_port = nullptr; }  // it has gone

private:
    CSystemPort* m_port;
    CSystemPort::State m_state;
};

// What a view is asked to draw: an area in its own coordinates, and where to.
struct CViewRegion {
    CSystemPort& port;
    CBRVRegion region;
};

// Something that knows how to draw itself: the frames and buttons of the theme.
class CGraphic {
public:
    virtual ~CGraphic() = default;
    virtual void Draw(CSystemPort& port) const = 0;
};

}  // namespace Velmar
