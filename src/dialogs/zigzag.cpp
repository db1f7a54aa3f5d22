#include "dialogs/runner.h"
#include "filters/zigzag/globals.h"

namespace Project {

ResultCode RunZigzagDialog()
{
    return RunFilterDialog({}, ZigzagStoreParameters);
}

}  // namespace Project
