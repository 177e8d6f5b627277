#include "Bake.h"

namespace bake {

void planFonts(Plan&) {}

}  // namespace bake
