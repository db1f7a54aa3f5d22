#pragma once

namespace Velmar {

class CViewProxy;

// Gives every view of the tree its size and its place in its parent. Containers grow around what is in them;
// room beyond that is shared out among the subviews that aren't bound to one side.
void LayOut(CViewProxy& root);

}  // namespace Velmar
