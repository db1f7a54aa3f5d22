#include "imaging/kernels/random.h"

namespace Velmar {

uint32_t PixRandomSeed = 1;

}  // namespace Velmar
