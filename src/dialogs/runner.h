#pragma once

#include "host/records.h"

namespace Project {

// Shows the dialog of the filter that the host is running. True when the user has closed it with OK.
bool RunFilterDialog();

// The same for a format.
bool RunFormatDialog();

// The same for an export.
bool RunExportDialog();

// The same for a filter whose edited values count only then: storeParameters(false) keeps them. Otherwise
// kUserCancelled.
ResultCode RunFilterDialog(void (*storeParameters)(bool reset));

}  // namespace Project
