#include "filters/common/main.h"

namespace Project {

ResultCode EndDialog(FilterGlobals& globals, ResultCode dialogResult)
{
    FilterRecord& record = *globals.record;
    if (dialogResult) {
        record.inRect.bottom = record.inRect.top;
        record.outRect.bottom = record.outRect.top;
        record.maskRect = record.inRect;
        return dialogResult;
    }
    globals.showDialog = false;
    globals.previewMode = false;
    record.inputRate = kFixedOne;
    record.maskRate = kFixedOne;
    return kNoError;
}

}  // namespace Project
