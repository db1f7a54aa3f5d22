#pragma once

#include "cropphotos/progress.h"
#include "host/records.h"

namespace CropPhotos {

// The progress as the host shows it, and the user's cancel as the host knows of it.
class GsProgress : public GenProgress {
public:
    explicit GsProgress(const FilterRecord& record);

    bool IsCancelled() override;
    double GetValue() const override { return m_value; }
    void SetValue(double value) override;  // at most the maximum
    void SetSpan(double span) override { m_span = span; }
    void Advance(double units) override;

    void SetMaximum(double maximum) { m_maximum = maximum; }

private:
    AbortProc m_abort;
    ProgressProc m_progress;
    double m_span = 1;
    double m_value = 0;
    double m_maximum = 0;
};

}  // namespace CropPhotos
