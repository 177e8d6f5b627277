// Pictures that are a texture of their own: for particles, domes and surfaces.
#include "Bake.h"
#include "Drawing.h"

namespace bake {

void planTextures(Plan& plan) {
    for (const Path& file : filesBelow(plan.sourceDir / "textures", {".svg"})) {
        Path output = plan.outputDir / file.lexically_relative(plan.sourceDir);
        output.replace_extension(".png");
        plan.add({.name = file.lexically_relative(plan.sourceDir).string(),
                  .inputs = {file},
                  .outputs = {output},
                  .run = [=] {
                      Picture picture = Drawing(file).picture(1);
                      picture.spreadColour();
                      writeFile(output, picture.png());
                  }});
    }
}

}  // namespace bake
