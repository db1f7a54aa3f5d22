#include "dialogs/runner.h"
#include "filters/wave/globals.h"

namespace Project {

bool RunWaveDialog()
{
    return RunFilterDialog();
}

}  // namespace Project
