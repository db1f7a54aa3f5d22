#include "dialogs/bmp.h"

#include "dialogs/runner.h"
#include "formats/bmp/globals.h"

namespace Project {

BMPDialogOutcome bmpDialogOutcome;

bool RunBMPFormatDialog(BMPGlobals&)
{
    bool isAccepted = false;
    bmpDialogOutcome = {};
    do {
        BMPSetDialogFlag(bmpDialogOutcome.wantsAdvanced);
        isAccepted = RunFormatDialog();
    } while (!bmpDialogOutcome.isDone);
    return isAccepted;
}

}  // namespace Project
