#pragma once
// Files among the values of a descriptor. The plug-ins know them by their paths, the host by handles of its
// own. Answers are the suites' codes.

#include "host/suites.h"

#include <string>

namespace Velmar {
class CString;
}

int32_t GetDescriptorFile(const HandleProcs* handles, const UtilitiesSuite& utilities,
                          const HeldDescriptor& descriptor, FourCharCode key, Velmar::CString& path);
int32_t PutDescriptorFile(const HandleProcs* handles, const UtilitiesSuite& utilities,
                          const HeldDescriptor& descriptor, FourCharCode key, const std::wstring& path);
