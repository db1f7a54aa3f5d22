#include "dialogs/runner.h"
#include "filters/shear/globals.h"

namespace Project {

bool RunShearDialog()
{
    return RunFilterDialog();
}

}  // namespace Project
