#include "dialogs/runner.h"
#include "formats/electricimage/globals.h"

namespace Project {

ResultCode RunElectricImageFormatDialog(ElectricImageGlobals&, uint32_t, int32_t&)
{
    return RunFormatDialog() ? kNoError : kUserCancelled;
}

}  // namespace Project
