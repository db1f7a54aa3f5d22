#pragma once
// How the photo detector reports its progress and learns that the user cancelled. Stages take a pointer that
// may be null: then nobody watches.

namespace CropPhotos {

class GenProgress {
public:
    virtual ~GenProgress() = default;

    virtual bool IsCancelled() = 0;
    virtual double GetValue() const = 0;
    virtual void SetValue(double value) = 0;
    // What one unit of a stage's work counts from now on.
    virtual void SetSpan(double span) = 0;
    virtual void Advance(double units) = 0;
};

inline bool IsCancelled(GenProgress* progress)
{
    return progress && progress->IsCancelled();
}

inline void Advance(GenProgress* progress, double units)
{
    if (progress)
        progress->Advance(units);
}

}  // namespace CropPhotos
