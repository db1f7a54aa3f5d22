#include "formats/paths/globals.h"
#include "foundation/error/system_alert.h"
#include "foundation/files/navigator.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/process.h"
#include "host/selectors.h"

#include <cmath>

namespace Project {

PathsExportGlobals* pathsExportGlobals;

namespace {

using Velmar::CFile;
using Velmar::CString;

// The globals last as long as the call.
struct CurrentCall {
    explicit CurrentCall(ExportRecord* record)
    {
        globals.record = record;
        pathsExportGlobals = &globals;
    }
    ~CurrentCall() { pathsExportGlobals = nullptr; }

    PathsExportGlobals globals;
};

CString ProposedName(const PathsExportGlobals& globals)
{
    CString name = PathsExportGetDocumentName(globals);
    if (name.IsEmpty())
        return CString("$$$/TarvikPlugin/DraftelExport/DefaultName=paths.qz").Localize();
    return name += CString("$$$/TarvikPlugin/Shared/qzExtension=.qz").Localize();
}

bool PathsExportChooseFile(PathsExportGlobals& globals)
{
    return RunPathsExportDialog() && PathsExportChooseOutputFile(globals);
}

void PathsExportRun(PathsExportGlobals& globals)
{
    ExportRecord& record = *globals.record;
    record.rect = {};
    record.loPlane = record.hiPlane = 0;
    if (!record.propertyProcs || !record.propertyProcs->get) {
        globals.result = kHostLacksCapability;
        return;
    }
    const bool isScripted = PathsExportReadScriptParameters(globals);
    if (!PathsExportCheckSize(record.imageHeight, record.vRes, globals.height) ||
        !PathsExportCheckSize(record.imageWidth, record.hRes, globals.width))
        return;

    const DescriptorParameters* parameters = record.descriptorParameters;
    const int16_t playInfo = parameters ? parameters->playInfo : int16_t{kPlay_ShowDialog};
    const bool isComplete = isScripted && !globals.outputFile.IsEmpty();
    if (playInfo == kPlay_Silent && !isComplete) {
        globals.result = kFileNotFound;
        return;
    }
    if ((playInfo == kPlay_ShowDialog || !isComplete) && !PathsExportChooseFile(globals))
        return;
    PathsExportWriteFile(globals);
    PathsExportWriteScriptParameters(globals);
}

}  // namespace

bool PathsExportChooseOutputFile(PathsExportGlobals& globals)
{
    const Velmar::CFileTypeList type("$$$/TarvikPlugin/DraftelExport/SaveAsDestination=Tarvik Draftel (.qz)",
                                     "TEXT"_4cc, Velmar::kAnyFileType, "qz  "_4cc);
    Velmar::CSaveFile chooser(Velmar::CProcess::Current());
    chooser.AddFileType(type);
    chooser.SetTitle(
        "$$$/TarvikPlugin/DraftelExport/ChooseDisplacementMap=Choose a file name to save paths to");
    Velmar::CDirectory folder;
    CString name = ProposedName(globals);
    if (!chooser.Run(type, folder, name))
        return false;
    globals.outputFile = CFile(folder, name, true);
    return true;
}

bool PathsExportCheckSize(int16_t pixels, Fixed resolution, Fixed& points)
{
    using namespace Velmar;
    constexpr double kPointsPerInch = 72;
    constexpr double kMostPoints = 32767;
    const double pixelsPerInch = static_cast<double>(resolution) / kFixedOne;
    if (const double length = pixels * kPointsPerInch / pixelsPerInch; !(length <= kMostPoints)) {
        CSystemAlert::Run(kAlertKind_Ok, kAlertIcon_Warning, kAlertModality_Task,
                          "$$$/TarvikPlugin/DraftelExport/DocumentTooBigError=The document is too big for "
                          "the coordinate space of Draftel.",
                          CString(), CString(), kAlert_Ok);
        return false;
    }
    points = static_cast<Fixed>(std::floor(kPointsPerInch / pixelsPerInch * pixels * kFixedOne + 0.5));
    return true;
}

int32_t PathsExportMain(int16_t selector, ExportRecord* record, intptr_t*, ResultCode* result)
{
    CurrentCall call(record);
    PathsExportGlobals& globals = call.globals;
    switch (selector) {
    case kExport_Start:
        PathsExportRun(globals);
        break;
    case kExport_Prepare:
        record->maxData = 0;
        break;
    case kExport_About:
    case kExport_Continue:
    case kExport_Finish:
        break;
    default:
        globals.result = kExportBadParameters;
    }
    *result = globals.result;
    return 0;
}

}  // namespace Project
