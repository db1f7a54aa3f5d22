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

    // An object that is kept alive serves one call after the other; each begins without traces of the last.
    bool IsKeptAlive() const { return m_isKeptAlive; }
    void SetKeptAlive(bool keep) { m_isKeptAlive = keep; }
    void ForgetCall();

    // By which the host tells the formats apart; -1 until the dispatcher sets it.
    void SetIndex(int32_t index) { m_index = index; }

    const wchar_t* GetWindowClassName(uint32_t windowKind) const override;
    FourCharCode GetWindowKindCode(uint32_t viewKind) const override;

protected:
    void PrepareSelector(int16_t selector) override;
    virtual bool AcceptsSelector17() { return false; }
    ViewInfoCallback GetViewInfoCallback() const override;

private:
    static uint8_t DescribeDialog(void* context, int32_t index, Descriptor* description, FourCharCode event);

    int32_t m_index = -1;
    bool m_isKeptAlive = false;
};

}  // namespace Velmar
