#pragma once

namespace Velmar {

// Begins a run: whoever makes the first plug-in object of a series of host calls calls this before. The
// calling thread becomes the interface thread. CService::ShutDown ends the run.
void StartFramework();

// Whether the calling thread is the one that began the last run.
bool IsUiThread();

}  // namespace Velmar
