#include "dialogs/runner.h"
#include "formats/gif/globals.h"
#include "host/frame/format.h"

namespace Project {

// Without a plug-in object there is no dialog, and nothing is chosen.
bool GIFRunOptionsDialog(GIFGlobals&)
{
    return dynamic_cast<PFormat*>(Velmar::CLumenoFormat::Current()) && RunFormatDialog();
}

}  // namespace Project
