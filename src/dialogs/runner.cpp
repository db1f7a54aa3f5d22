#include "dialogs/runner.h"

#include "host/frame/filter.h"

namespace Project {

bool RunFilterDialog()
{
    return static_cast<PFilter*>(Velmar::CLumenoFilter::Current())->RunDialog();
}

}  // namespace Project
