#include "formats/common/warning.h"

#include "foundation/error/system_alert.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/text/string.h"

namespace Project {

void WarnUser(const char* text)
{
    using namespace Velmar;
    CSystemAlert::Run(kAlertKind_Ok, kAlertIcon_Warning, kAlertModality_Task, text, CString(), CString(),
                      kAlert_Ok);
}

}  // namespace Project
