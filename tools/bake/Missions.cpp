#include "Bake.h"

namespace bake {

void planMissions(Plan&) {}

}  // namespace bake
