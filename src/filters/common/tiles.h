#pragma once
// How a filter goes through the image: it asks for rectangles, the host delivers their pixels and takes back
// the last ones. The end is reached when all rectangles are empty.

#include "host/callbacks/run.h"
#include "host/records.h"

namespace Project {

bool HasRectangles(const FilterRecord& record);
void ClearRectangles(FilterRecord& record);

// Whether the host has delivered what was asked for.
bool HasPixels(const FilterRecord& record);

// The out rectangle becomes the top left tile of the filter's rectangle, cut at the edges.
void AskForFirstTile(FilterRecord& record, int32_t tileWidth, int32_t tileHeight);

// The in and out rectangles become so many whole rows of the filter's rectangle, from `top` on. Below the
// last one all rectangles are cleared.
void AskForRows(FilterRecord& record, int32_t top, int32_t rows);

// For the in and out rectangles now set.
void AskForMask(FilterRecord& record);

// All planes of the image, or of the layer with its transparency and masks.
void AskForPlanes(FilterRecord& record);
// Only those that the filter may write.
void AskForWritablePlanes(FilterRecord& record);

// Moves the out rectangle to the next tile of the filter's rectangle: to the right, then down, cut at the
// edges. After the last one it clears all rectangles.
void MoveToNextTile(FilterRecord& record, int32_t tileWidth, int32_t tileHeight);

// Tells the host how far the run is and asks whether the user wants to stop it, which is kGeneralFailure.
ResultCode ReportProgress(const FilterRecord& record, int32_t done, int32_t total);
ResultCode AskAbort(const FilterRecord& record);

// Tiles of which the host has delivered the first. processTile() works on the delivered buffers and sets the
// next rectangles; a failure ends the loop.
template <typename Process>
ResultCode RunTiles(const FilterRecord& record, const Process& processTile)
{
    while (HasRectangles(record)) {
        if (const ResultCode error = processTile())
            return error;
        if (!HasRectangles(record))
            break;
        if (const ResultCode error = AdvanceState(record))
            return error;
    }
    return kNoError;
}

// The same where the rectangles have changed since the host's last delivery.
template <typename Process>
ResultCode AdvanceAndRunTiles(const FilterRecord& record, const Process& processTile)
{
    if (HasRectangles(record)) {
        if (const ResultCode error = AdvanceState(record))
            return error;
    }
    return RunTiles(record, processTile);
}

}  // namespace Project
