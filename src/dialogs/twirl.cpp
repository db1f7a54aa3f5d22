#include "filters/twirl/globals.h"

namespace Project {

ResultCode RunTwirlDialog()
{
    return kDialogUnavailable;
}

}  // namespace Project
