#pragma once

namespace Project {

// Shows the dialog of the filter that the host is running. True when the user has closed it with OK.
bool RunFilterDialog();

}  // namespace Project
