#include "Bake.h"

namespace bake {

void planVoices(Plan&) {}

}  // namespace bake
