#pragma once
// The bridge of exports: takes the host's export selectors.

#include "host/bridge/record_bridge.h"

namespace Velmar {

class CLumenoExport : public CRecordBridge<ExportRecord> {
public:
    static CLumenoExport* Current() { return dynamic_cast<CLumenoExport*>(CProcess::Current()); }

    bool HasBigDocument() const override { return GetRecord() && GetRecord()->hostSupports32BitCoordinates; }
    bool UsesBigDocument() const override
    {
        return HasBigDocument() && GetRecord()->pluginUses32BitCoordinates;
    }
    void SetUseBigDocument(bool use) override;
    int32_t GetFreeSpace() const override { return GetRecord() ? GetRecord()->maxData : 0; }

    const wchar_t* GetWindowClassName(uint32_t windowKind) const override;
    FourCharCode GetWindowKindCode(uint32_t viewKind) const override;

protected:
    void PrepareSelector(int16_t selector) override;
};

}  // namespace Velmar
