#pragma once
// The bridge of filters: takes the host's filter selectors and divides the memory that the host can lend.

#include "host/bridge/record_bridge.h"

namespace Velmar {

class CLumenoFilter : public CRecordBridge<FilterRecord> {
public:
    static CLumenoFilter* Current() { return dynamic_cast<CLumenoFilter*>(CProcess::Current()); }

    // Of the record, in its 32-bit form where that is in use; zeros without a record.
    CRectI GetFilterRect() const;
    CPointI GetImageSize() const;  // x is the width
    double GetHorizontalResolution() const;
    double GetVerticalResolution() const;

    // Only when the user asked for the filter himself, and not when an action is played silently.
    bool PlayInfoShowsDialog() const override;

    bool HasBigDocument() const override { return GetBigDocument() != nullptr; }
    bool UsesBigDocument() const override { return GetBigDocument() && GetBigDocument()->inUse; }
    void SetUseBigDocument(bool use) override;
    int32_t GetBufferSpaceField() const override;
    int32_t GetFreeSpace() const override;

    const wchar_t* GetWindowClassName(uint32_t windowKind) const override;
    FourCharCode GetWindowKindCode(uint32_t viewKind) const override;

protected:
    void PrepareSelector(int16_t selector) override;
    void SetUpMemoryCache() override;
    ViewInfoCallback GetViewInfoCallback() const override;

private:
    BigDocument* GetBigDocument() const { return GetRecord() ? GetRecord()->bigDocument : nullptr; }
    void PrepareMemory();

    bool m_wasAskedForParameters = false;
    bool m_isMemoryCacheReady = false;
};

}  // namespace Velmar
