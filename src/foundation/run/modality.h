#pragma once

namespace Velmar {

// While one of these exists the application is modal: a system dialog or an alert is up.
class CModalScope {
public:
    CModalScope();
    ~CModalScope();
    CModalScope(const CModalScope&) = delete;
    CModalScope& operator=(const CModalScope&) = delete;
};

// The levels may also be entered and left without a scope. Leaving when there is none does nothing.
void BeginModal();
void EndModal();
bool IsModal();

}  // namespace Velmar
