// Documents that the game reads as they are: checked to be well-formed, then copied.
#include "XmlSource.h"

namespace bake {
namespace {

// Folders of content/ whose files keep their path in the resource folder.
constexpr std::string_view copiedFolders[] = {"scenes",  "templates", "Levels",     "data",      "materials",
                                              "shaders", "models",    "animations", "particles", "Encyclopedia"};

}  // namespace

void planDocuments(Plan& plan) {
    for (const std::string_view folder : copiedFolders) {
        for (const Path& file : filesBelow(plan.sourceDir / folder, {".xml", ".txt", ".json"})) {
            const Path name = file.lexically_relative(plan.sourceDir);
            const Path output = plan.outputDir / name;
            plan.add({.name = name.string(), .inputs = {file}, .outputs = {output}, .run = [=] {
                          const std::string text = readFile(file);
                          if (file.extension() == ".xml") parseXml(file, text);
                          writeFile(output, text);
                      }});
        }
    }
}

}  // namespace bake
