#include "filters/crystallize/globals.h"

namespace Project {

CrystallizeGlobals* crystallizeGlobals;

namespace {

const FilterScript script("EntryCrystallize", kCellScriptParameters);

// The points keep off the last rows and columns of large cells, which sets the polygons apart.
int32_t Spread(int32_t cellSize)
{
    if (cellSize < 6)
        return cellSize;
    if (cellSize < 10)
        return cellSize - 1;
    return cellSize < 20 ? cellSize - 2 : cellSize - 4;
}

const CellStyle crystallizeStyle = {
    .script = script,
    .usualCellSize = 10,
    .tileEdge = 256,
    .reach = 64,  // beyond all neighbours: every place has a colour
    .spread = Spread,
    .finishColours = nullptr,
    .runDialog = RunCrystallizeDialog,
    .asksWithoutParameters = false,
};

}  // namespace

CrystallizeGlobals::CrystallizeGlobals()
    : CellGlobals(crystallizeStyle)
{
}

int32_t CrystallizeMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result)
{
    RunFilterMain(crystallizeGlobals, kCellSteps, selector, record, data, result);
    return 0;
}

}  // namespace Project
