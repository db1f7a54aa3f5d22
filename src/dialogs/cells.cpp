#include "dialogs/runner.h"
#include "filters/crystallize/globals.h"
#include "filters/pointillize/globals.h"

namespace Project {

namespace {

ResultCode RunCellDialog(CellGlobals& globals)
{
    globals.chosenCellSize = globals.cellSize;
    const bool accepted = RunFilterDialog();
    globals.cellSize = globals.chosenCellSize;
    if (!accepted)
        return kUserCancelled;
    StoreCellSize(globals, false);
    return kNoError;
}

}  // namespace

ResultCode RunCrystallizeDialog()
{
    return RunCellDialog(*crystallizeGlobals);
}

ResultCode RunPointillizeDialog()
{
    return RunCellDialog(*pointillizeGlobals);
}

}  // namespace Project
