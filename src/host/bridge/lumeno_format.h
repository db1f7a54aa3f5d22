#pragma once
// The bridge of file formats: takes the host's format selectors.

#include "host/bridge/record_bridge.h"

namespace Velmar {

class CLumenoFormat : public CDocumentBridge<FormatRecord> {
public:
    static CLumenoFormat* Current() { return dynamic_cast<CLumenoFormat*>(CProcess::Current()); }

    ResultCode About(AboutRecord* record, intptr_t* data);
    // Selector 17: no format of the module accepts it.
    ResultCode AskWhetherAccepted(FormatRecord* record, intptr_t* data);

    // The object has been made at this selector, and is about to be deleted: after its document, or released
    // by a host that has kept it alive.
    void Begin(int16_t selector, FormatRecord* record, intptr_t* data);
    ResultCode End(bool isReleased);
    // An object can serve several runs; each begins without traces of the last.
    void ForgetCall();

    // By which the host tells the formats apart; -1 until the dispatcher sets it.
    void SetIndex(int32_t index) { m_index = index; }

    const wchar_t* GetWindowClassName(uint32_t windowKind) const override;
    FourCharCode GetWindowKindCode(uint32_t viewKind) const override;

protected:
    void PrepareSelector(int16_t selector) override;
    virtual bool IsAccepted() { return false; }
    // For plug-ins that have something to do then. A failure to end becomes the host's result.
    virtual void Created(bool /*isKeptAlive*/) {}
    virtual void Ending(bool /*isReleased*/) {}
    ViewInfoCallback GetViewInfoCallback() const override;

private:
    static uint8_t DescribeDialog(void* context, int32_t index, Descriptor* description, FourCharCode event);

    int32_t m_index = -1;
};

}  // namespace Velmar
