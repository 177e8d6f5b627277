#include "Bake.h"

namespace bake {

void planSprites(Plan&) {}

}  // namespace bake
