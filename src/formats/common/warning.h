#pragma once

namespace Project {

// Tells the user what is wrong with a file. The text is a localisation key.
void WarnUser(const char* text);

}  // namespace Project
