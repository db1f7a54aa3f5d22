#pragma once
// Scales a rectangle of one image into a rectangle of another, each direction on its own: what shrinks is
// averaged over the exact area, what grows is interpolated between neighbours, with the edges on the edges.
// All at once, or step by step with the operations of CPixProcess.

#include "imaging/pixmap/pixmap.h"
#include "imaging/scale/resample.h"
#include "imaging/walk/pix_process.h"

#include <cstdint>

namespace Velmar {

enum SampleKind : uint32_t {
    kSample_UInt8 = 0,
    kSample_UInt16 = 1,
    kSample_Float = 2,
};

class CPixmapScaler : public CPixProcess {
public:
    explicit CPixmapScaler(SampleKind sampleKind)
        : m_sampleKind(sampleKind)
    {
    }

    // The pixmaps stay with the caller and keep their sizes. There is nothing to do, and no step, when a
    // rectangle is empty or not inside its pixmap, when the samples aren't of the kind, or when the source
    // has fewer planes than the destination.
    void SetPixmaps(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                    const CRectI& sourceRect, PlaneRange destinationPlanes = {},
                    PlaneRange sourcePlanes = {});
    void SetWholePixmaps(CPixmap& destination, const CPixmap& source, PlaneRange destinationPlanes = {},
                         PlaneRange sourcePlanes = {});
    void Reset() override;

    // Does everything without steps. That is quicker: it goes along whole rows.
    void ScaleAtOnce();

    // At once, for a destination that shows only a part of the rectangle: the rest isn't computed.
    void ScalePart(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect);

    // What a part of the destination is made of.
    CRectI MapToSource(const CRectI& destinationRect) const;

protected:
    void DoStep(int32_t column, int32_t row, uint32_t step) override;

private:
    void SetAxes(const CRectI& destinationRect, const CRectI& sourceRect);
    bool CanScale(const CRectI& destinationRect, const CRectI& sourceRect) const;
    void ScaleInBands(const CRectI& bounds);
    void ResampleRect(const CRectI& rect);

    const SampleKind m_sampleKind;
    CPixmap* m_destination = nullptr;
    const CPixmap* m_source = nullptr;
    PlaneRange m_destinationPlanes;
    PlaneRange m_sourcePlanes;
    ScaleAxis m_columns;
    ScaleAxis m_rows;
    int32_t m_xSubdivision = 0;  // a step does one of so many parts of a cell, so that it never reads much
    int32_t m_ySubdivision = 0;
    ResampleSpace m_space;
};

void PixScaleRect(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                  const CRectI& sourceRect, SampleKind sampleKind, PlaneRange destinationPlanes = {},
                  PlaneRange sourcePlanes = {});
void PixScalePixmap(CPixmap& destination, const CPixmap& source, SampleKind sampleKind,
                    PlaneRange destinationPlanes = {}, PlaneRange sourcePlanes = {});

}  // namespace Velmar
