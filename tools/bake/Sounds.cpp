#include "Bake.h"

namespace bake {

void planSounds(Plan&) {}

}  // namespace bake
