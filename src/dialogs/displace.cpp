#include "dialogs/runner.h"
#include "filters/displace/globals.h"
#include "foundation/files/navigator.h"
#include "host/bridge/lumeno_plugin.h"

namespace Project {

using namespace Velmar;

ResultCode RunDisplaceDialog()
{
    return RunFilterDialog() ? kNoError : kGeneralFailure;
}

bool ChooseDisplacementMap(CFile& file)
{
    COpenFile chooser(CLumenoPlugin::Current());
    chooser.AddFileType(
        CFileTypeList("$$$/TarvikPlugin/Displace/UI/DisplacementFileDesc=Displacement File (.qxd)",
                      "QVLX"_4cc, "QVDM"_4cc, "qxd "_4cc));
    chooser.SetTitle("$$$/Displace/128/ChooseDisplacementMap=Choose a displacement map");
    return chooser.Run(file);
}

}  // namespace Project
