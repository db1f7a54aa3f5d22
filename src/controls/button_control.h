#pragma once
// What all buttons have in common, be they drawn by the framework or by the system.

#include "controls/value_message.h"
#include "foundation/run/messenger.h"

namespace Velmar {

enum ButtonKind : uint32_t { kPushButton = 0, kCheckButton = 1, kRadioButton = 2, kCTAGroupButton = 3 };

class CButtonControl {
public:
    virtual ~CButtonControl() = default;

    uint32_t GetKind() const { return m_kind; }
    bool IsPushKind() const { return m_kind == kPushButton || m_kind == kCTAGroupButton; }

    virtual EButtonValue GetValue() const = 0;
    virtual void SetValue(EButtonValue value) = 0;  // reports nothing
    virtual bool Press() = 0;                       // as the user does; false when it can't be pressed now

    bool IsOn() const { return GetValue() == kOn; }
    void SetOn(bool on) { SetValue(on ? kOn : kOff); }
    // A mixed value becomes on.
    void ToggleValue()
    {
        const auto value = GetValue();
        SetValue(value == kOff || value == kNeutral ? kOn : kOff);
    }

protected:
    explicit CButtonControl(uint32_t kind)
        : m_kind(kind)
    {
    }

    // What a click on a check button does.
    void ToggleAndReport(CMessenger& self, uint32_t modifiers, double time)
    {
        const EButtonValue previous = GetValue();
        ToggleValue();
        CValMsg<EButtonValue> message(&self, modifiers, time, self.GetId(), kValue_Committed, GetValue(),
                                      previous, previous);
        self.PassValueUp(message);
    }

private:
    uint32_t m_kind;
};

}  // namespace Velmar
