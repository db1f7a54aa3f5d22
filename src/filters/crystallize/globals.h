#pragma once
// Crystallize turns the picture into polygons of flat colour. The user chooses the size of the cells that the
// polygons grow in.

#include "filters/common/cell_filter.h"

namespace Project {

struct CrystallizeGlobals : CellGlobals {
    CrystallizeGlobals();
};

extern CrystallizeGlobals* crystallizeGlobals;  // of the current call

int32_t CrystallizeMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result);

// Shows the dialog. kUserCancelled when the user closes it otherwise than with OK.
ResultCode RunCrystallizeDialog();

}  // namespace Project
