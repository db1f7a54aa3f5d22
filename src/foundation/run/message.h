#pragma once
// What travels through the messengers: commands, value changes, keys and questions about menu items. Messages
// are plain values; one that is to be delivered later is cloned into an event (see run/event.h).

#include "foundation/ident/object_id.h"
#include "foundation/run/key_stroke.h"
#include "foundation/run/time.h"

#include <memory>

namespace Velmar {

class CMessenger;
class CString;

class CMessage {
public:
    virtual ~CMessage() = default;
    virtual std::unique_ptr<CMessage> Clone() const = 0;

    CMessenger* GetSender() const { return m_sender; }
    uint32_t GetModifiers() const { return m_modifiers; }
    double GetTime() const { return m_time; }
    // A command, the control that reports, or the kind of the message.
    CObjID GetWhat() const { return m_what; }

    // Whether a queued event holds the message.
    bool IsPending() const { return m_isPending; }
    void SetPending(bool pending) { m_isPending = pending; }
    // Forgets the sender when it is this messenger.
    void ClearIfSame(const CMessenger& messenger);

protected:
    CMessage(CMessenger* sender, uint32_t modifiers, double time, CObjID what);
    CMessage(const CMessage& other);
    CMessage& operator=(const CMessage& other);

private:
    CMessenger* m_sender;
    uint32_t m_modifiers;
    double m_time;
    CObjID m_what;
    bool m_isPending = false;
};

class CCommandMessage : public CMessage {
public:
    explicit CCommandMessage(CObjID command = {})
        : CCommandMessage(nullptr, command)
    {
    }
    CCommandMessage(CMessenger* sender, CObjID command)
        : CCommandMessage(sender, 0, GetTimeSeconds(), command)
    {
    }
    CCommandMessage(CMessenger* sender, uint32_t modifiers, double time, CObjID command)
        : CMessage(sender, modifiers, time, command)
    {
    }

    std::unique_ptr<CMessage> Clone() const override { return std::make_unique<CCommandMessage>(*this); }
};

enum ValueMessageKind : uint32_t {
    kValue_EditBegin = 1,
    kValue_Committed = 2,  // final: a drag has ended, a field was left, a button was clicked
    kValue_Step = 3,
    kValue_TextChanged = 4,
    kValue_EditEnd = 5,
    kValue_TrackBegin = 6,
    kValue_TrackLive = 7,
    kValue_TrackEnd = 8,
    kValue_TrackIdle = 9,
};

// A control's report about its value. What it carries beyond the kind of report, subclasses add.
class CValueMessage : public CMessage {
public:
    explicit CValueMessage(CObjID what = {}, uint32_t kind = 1)
        : CValueMessage(nullptr, what, kind)
    {
    }
    CValueMessage(CMessenger* sender, CObjID what, uint32_t kind)
        : CValueMessage(sender, 0, GetTimeSeconds(), what, kind)
    {
    }
    CValueMessage(CMessenger* sender, uint32_t modifiers, double time, CObjID what, uint32_t kind)
        : CMessage(sender, modifiers, time, what)
        , m_kind(kind)
    {
    }

    std::unique_ptr<CMessage> Clone() const override { return std::make_unique<CValueMessage>(*this); }

    uint32_t GetKind() const { return m_kind; }

private:
    uint32_t m_kind;
};

// A key went down or up, or gave a character. Key codes are the framework's own (see ident/key_names.h).
class CKeyboardMessage : public CMessage {
public:
    CKeyboardMessage(UINT message, WPARAM wParam, LPARAM lParam, bool isRepeating);
    CKeyboardMessage(const MSG& message, bool isRepeating);

    std::unique_ptr<CMessage> Clone() const override { return std::make_unique<CKeyboardMessage>(*this); }

    const CKeyStroke& GetKeyStroke() const { return m_keyStroke; }
    uint32_t GetRepeatCount() const { return m_repeatCount; }
    bool IsRepeating() const { return m_isRepeating; }

    bool IsDownKind() const;  // one of the four kinds of ordinary keys, not of system keys
    bool IsSysKind() const;

    bool IsEscape() const;
    bool IsEnter() const;
    bool IsCharOf(uint32_t character) const;
    bool IsKeyCode(uint32_t keyCode) const;
    // Alt with the character, as the underlined letter of a label is pressed.
    bool IsKeyPressOf(uint32_t character) const;
    bool Matches(uint32_t keyCode, uint32_t modifiers, bool allowRepeats) const;
    bool MatchesChar(uint32_t character, uint32_t modifiers, bool allowRepeats) const;
    bool MatchesAny(uint32_t character, uint32_t modifiers, bool allowRepeats) const;

private:
    CKeyboardMessage(UINT message, WPARAM wParam, LPARAM lParam, bool isRepeating, double time);

    bool IsKeyDownKind() const;
    bool IsCharKind() const;

    CKeyStroke m_keyStroke;
    uint32_t m_repeatCount = 1;
    bool m_isRepeating;
};

// What a menu message changes: a menu or one of its items.
class CMenuItemState {
public:
    virtual void SetEnabled(bool enabled) = 0;
    virtual void SetChecked(bool checked) = 0;
    virtual void SetText(const CString& text) = 0;  // which may be a localisation key

protected:
    ~CMenuItemState() = default;
};

// Asks a menu's target for the state of one item: who knows the command sets it through the message. Without
// an item the setters do nothing.
class CMenuMessage : public CMessage {
public:
    CMenuMessage(CObjID what, CMenuItemState* item);

    std::unique_ptr<CMessage> Clone() const override { return std::make_unique<CMenuMessage>(*this); }

    CMenuItemState* GetItem() const { return m_item; }  // a CMenuItem
    void SetItemState(bool enabled);
    void SetItemChecked(bool checked);
    void SetItemText(const CString& text);

private:
    CMenuItemState* m_item;
};

}  // namespace Velmar
