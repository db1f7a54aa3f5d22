#include "imaging/kernels/random.h"

namespace Velmar {

uint32_t PixRandomSeed = 0;

}  // namespace Velmar
