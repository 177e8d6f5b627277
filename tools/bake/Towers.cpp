#include "Bake.h"

namespace bake {

void planTowers(Plan&) {}

}  // namespace bake
