#pragma once

namespace Project {

// What the BMP dialog leaves behind when it closes. It opens again in its other layout until the user is
// done.
struct BMPDialogOutcome {
    bool wantsAdvanced = false;
    bool isDone = true;
};
extern BMPDialogOutcome bmpDialogOutcome;

}  // namespace Project
