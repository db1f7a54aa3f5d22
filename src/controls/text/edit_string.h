#pragma once
// A field to type text in. While it has the keys it is being edited; its supervisors hear of the begin, of
// each change and of the end by value messages. Enter commits the text and then sends the field's identifier
// as a command; when nobody takes that, the window gets the key and presses its default button. A field
// without an identifier works, but reports nothing.

#include "controls/native/system_control.h"
#include "controls/value_message.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/pane_builder.h"

#include <functional>
#include <utility>

namespace Velmar {

enum EditOption : uint32_t {
    kEdit_NoOptions = 0,
    kEdit_MultiLine = 1,
    kEdit_AutoGrow = 2,  // the field is as large as its text
    kEdit_NoFrame = 4,
    kEdit_ReadOnly = 8,
    kEdit_Password = 16,
    kEdit_CanScroll = 32,
    kEdit_ReturnIsEnter = 64,  // also where a text has several lines
    kEdit_IgnoreFKeys = 128,   // F2, F3 and F4 cut, copy and paste elsewhere
    kEdit_NoRangeAlert = 256,  // of number fields
    kEdit_NoInvalidValueAlert = 512,

    // Not in layout texts. The window gets Tab and Escape, and may get other keys of a field that is a part
    // of another control.
    kEdit_KeepTab = 0x10000,     // it is typed into a text of several lines
    kEdit_KeepEscape = 0x20000,  // for a class of fields that does something with it
    kEdit_PassReturn = 0x40000,
    kEdit_PassHorizontalArrows = 0x80000,
    kEdit_PassVerticalArrows = 0x100000,
};

struct EditGrowth {
    int32_t anchor = 0;  // what stays in place, row by row from the top left to the bottom right
    double minimumWidth = 3;
    double maximumWidth = 128;
    int32_t minimumLines = 1;
    int32_t maximumLines = 3;
};

// Characters of a text, from the start up to the end, which is the first one behind.
struct TextRange {
    int32_t start = 0;
    int32_t end = 0;

    int32_t GetLength() const { return end - start; }
};

struct EditStyle {
    uint32_t options = kEdit_NoOptions;
    TextAlign align = TextAlign::Left;
    int32_t maximumCharacters = 0;     // below 1 there is no limit
    CRectD whiteSpace = {1, 1, 1, 1};  // between the frame and the text
    EditGrowth growth = {};
};

class CEditString : public CSystemControl {
public:
    // Whether the field may commit its text. It tells the user why not, unless alerts are out of place.
    using Validator = std::function<bool(CEditString& field, bool mayAlert)>;

    CEditString(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                const EditStyle& style = {});

    CString GetText() const { return GetNativeText(); }
    void SetText(const CString& text);  // reports nothing

    bool IsFramed() const { return !HasEditOption(kEdit_NoFrame); }
    bool IsReadOnly() const { return HasEditOption(kEdit_ReadOnly); }
    bool IsEditing() const { return m_isEditing; }
    void SetEditing(bool editing);
    // Takes the text as it is. False when it was refused.
    virtual bool Commit();
    void SetValidator(const Validator& validator) { m_validator = validator; }  // number fields need none

    // Number of lines, frame, password and scroll bar are settled when the field is made.
    void SetEditOption(uint32_t options, bool on);
    void SetGrowLimits(const EditGrowth& growth);

    TextRange GetSelection() const;
    bool HasSelection() const { return GetSelection().GetLength() > 0; }
    void SetSelection(int32_t start, int32_t end);
    void SelectAll() { SetSelection(0, -1); }
    int32_t GetLineCount() const;  // as they stand in the field, where long ones are wrapped

    bool CanPaste() const;
    void Cut();
    void Copy();
    void Paste();
    void Clear();

    // Takes back what was typed last. The commands for that are the application's, unless a field answers
    // that it can do it.
    virtual bool CanUndo() const { return false; }
    void Undo();

    CPointD GetMinimumSize() const override;
    CPointD GetPreferredSize() const override;

    HBRUSH GetControlBrush(HDC dc) override;
    bool HandleNotification(uint16_t code) override;
    bool HandleCommand(CCommandMessage& message) override;
    bool HandleMenuMessage(CMenuMessage& message) override;

protected:
    // While one exists, changes of the text aren't reported and nothing is committed.
    class CQuiet {
    public:
        explicit CQuiet(CEditString& field)
            : m_field(field)
            , m_watch(field)
            , m_wasQuiet(std::exchange(field.m_isQuiet, true))
        {
        }
        ~CQuiet()
        {
            if (m_watch.IsThere())
                m_field.m_isQuiet = m_wasQuiet;
        }
        CQuiet(const CQuiet&) = delete;
        CQuiet& operator=(const CQuiet&) = delete;

    private:
        CEditString& m_field;
        const CMessengerWatch m_watch;
        bool m_wasQuiet;
    };
    bool IsQuiet() const { return m_isQuiet; }
    bool HasEditOption(uint32_t option) const { return m_style.options & option; }
    bool IsValid();
    bool MayAlert() const;

    // ---- what the field reports ----

    virtual void BeginEditing() { SendValue(kValue_EditBegin); }
    virtual void EndEditing() { Commit(); }
    virtual void TextChanged();
    virtual void SendValue(uint32_t kind);
    // Answers whether somebody took the command.
    virtual bool SendCommand();

    // ---- keys ----

    enum class KeyAnswer { Ignored, Handled, HandledButWindowToo };

    // Whether the key is the window's from the start.
    virtual bool IsKeyForWindow(const CKeyboardMessage& message) const;
    // Other characters go to the window.
    virtual bool AcceptsCharacter(const CKeyboardMessage&) const { return true; }
    virtual KeyAnswer HandleEditKey(const CKeyboardMessage& message);

    LRESULT OnKey(const MSG& message) override;
    LRESULT OnOtherMessage(const MSG& message) override;

    // ---- the pane and its place in the target chain ----

    CRectD GetNativeInsets() const override;
    void EnterWindow(CWindow& window) override;
    void Draw(const CViewRegion& request) override;
    void UpdateCursor(const CEventRecord& event) override;
    void Enabled() override;
    void Disabled() override;
    void Activated() override;
    void Deactivated() override;
    void TargetFocused() override;
    void TargetUnfocused() override;
    void TargetMade() override { SelectAll(); }

private:
    bool IsMultiLine() const { return HasEditOption(kEdit_MultiLine); }
    bool CanBeEdited() const { return IsEnabled() && IsActive(); }
    bool CanInsertCharacter() const;
    CPointD GetSizeFor(const CString& text) const;
    double GetLineHeight() const;

    void Grow();
    void GrowWidth();
    void GrowHeight();
    void SetFrameInParent(CRectD frame);

    EditStyle m_style;
    Validator m_validator;  // may be empty
    CBrush m_background;    // behind the text
    bool m_isEditing = false;
    bool m_isQuiet = false;
};

// The builder of number fields derives from this one.
template <>
class CPaneBuilder<CEditString> : public CPaneBuilder<CPane> {
public:
    explicit CPaneBuilder(const char* className = "CEditString")
        : CPaneBuilder<CPane>(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override;
    CPane* Build(CView& parent, const CLayoutContext& context) override;
};

// What builders read from a layout text, and the room that a field needs for it.
EditStyle GetLayoutEditStyle(const CLayoutContext& context);
CPointD GetLayoutEditSize(const CLayoutContext& context, const CFont& font, bool isFramed,
                          const CRectD& whiteSpace);

}  // namespace Velmar
