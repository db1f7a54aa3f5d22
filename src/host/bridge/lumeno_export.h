#pragma once
// The bridge of exports: takes the host's export selectors.

#include "host/bridge/record_bridge.h"

namespace Velmar {

class CLumenoExport : public CDocumentBridge<ExportRecord> {
public:
    static CLumenoExport* Current() { return dynamic_cast<CLumenoExport*>(CProcess::Current()); }

    // Of the record, in its 32-bit form where that is in use; zeros without a record.
    CPointI GetImageSize() const;  // x is the width
    double GetHorizontalResolution() const;
    double GetVerticalResolution() const;

    // Of the document's image mode; 0 and false without a record. A bitmap's pixels are no whole byte.
    int32_t GetBytesPerPixel() const;
    int32_t GetBytesPerChannel() const;
    bool IsSupportedMode() const;
    bool IsGrayMode() const;
    bool IsColorMode() const;

    void DisplayPixelsInMode(const CBasicPixmap& image, bool isMasked, CSystemPort& port,
                             const CPointD& corner) const;

    const wchar_t* GetWindowClassName(uint32_t windowKind) const override;
    FourCharCode GetWindowKindCode(uint32_t viewKind) const override;

protected:
    void PrepareSelector(int16_t selector) override;

private:
    bool HasModeOf(std::initializer_list<ImageMode> modes) const;
};

}  // namespace Velmar
