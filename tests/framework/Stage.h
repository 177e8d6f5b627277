// A headless engine with one root system and one screen, on content that the test writes itself.
#pragma once

#include <cmath>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <string_view>

#include "engine/frame/Engine.h"
#include "engine/render/Image.h"
#include "engine/scene/Scene.h"
#include "framework/ResetFramework.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/tools/RVDeviceData.h"

// Files in a folder of their own, gone with it.
class TestContent {
public:
    // Only the sprite shader comes from the source tree, as a link. Whatever else a test needs it
    // has to write itself.
    TestContent() : ownFolder(makeFolder()) {
        std::filesystem::create_directory(ownFolder / "shaders");
        std::filesystem::create_symlink(SOURCE_DIR "/content/shaders/sprites.xml", ownFolder / "shaders/sprites.xml");
    }
    // Removes the link to the shader and not the file it points to, since remove_all doesn't
    // follow links.
    ~TestContent() { std::filesystem::remove_all(ownFolder); }
    // A copy would remove the folder at its end while the first one still uses it.
    TestContent(const TestContent&) = delete;
    TestContent& operator=(const TestContent&) = delete;

    const std::filesystem::path& folder() const { return ownFolder; }

    // Makes the folders on the way and replaces a file that is already there. It can be const as
    // only the disk changes.
    void write(std::string_view path, std::string_view text) const {
        std::filesystem::create_directories((ownFolder / path).parent_path());
        std::ofstream(ownFolder / path) << text;
    }
    void writePicture(std::string_view path, int width, int height) const {
        std::filesystem::create_directories((ownFolder / path).parent_path());
        // All bytes are 255, so the picture is opaque white. The width is widened first, so the
        // product isn't reckoned as an int.
        writePng(ownFolder / path, {width, height, std::vector<uint8_t>(static_cast<size_t>(width) * height * 4, 255)});
    }

    // spritesheets/NAME with these <SubTexture> elements, on a texture of 256 x 256 pixels.
    void writeSheet(std::string_view name, std::string_view sprites) const {
        write(fmt::format("spritesheets/{}.xml", name),
              fmt::format("<TextureAtlas imagePath=\"{}.png\">{}</TextureAtlas>", name, sprites));
        writePicture(fmt::format("spritesheets/{}.png", name), 256, 256);
    }

    // bitmapFonts/NAME: every letter is 10 units wide and 16 high, lines are 20 units apart.
    void writeFont(std::string_view name, std::u32string_view letters = U"abcdefgh 0123456789-\U0001F600") const {
        // The file counts two pixels to a unit: a width of 20 becomes 10, a height of 32 becomes
        // 16 and a line height of 40 becomes 20.
        std::string chars;
        for (const char32_t letter : letters)
            chars += fmt::format(
                "<char id=\"{}\" x=\"0\" y=\"0\" width=\"20\" height=\"32\" xoffset=\"0\" yoffset=\"8\" "
                "xadvance=\"20\"/>",
                static_cast<int>(letter));
        write(fmt::format("bitmapFonts/{}.xml", name),
              fmt::format("<font><common lineHeight=\"40\" scaleW=\"64\" scaleH=\"64\"/><pages><page id=\"0\" "
                          "file=\"{}.png\"/></pages><chars>{}</chars></font>",
                          name, chars));
        writePicture(fmt::format("bitmapFonts/{}.png", name), 64, 64);
    }

private:
    static std::filesystem::path makeFolder() {
        // mkdtemp writes the final name over the six X, so it needs a string of our own. The path
        // copies the result before that string goes.
        std::string name = (std::filesystem::temp_directory_path() / "contentXXXXXX").string();
        return mkdtemp(name.data());
    }

    std::filesystem::path ownFolder;
};

// The engine is declared first, so that it exists when the root is created in its scene. The
// screen has to wait for the constructor's body, because the root must be initialised before it
// adds one.
struct Stage {
    explicit Stage(const std::filesystem::path& contentFolder, float density = 0.0f)
        : engine(
              {.width = 1024, .height = 768, .density = density, .contentFolder = contentFolder, .fixedStep = true}) {
        resetFramework();
        RVDeviceData::init();
        RVAtlasLoader::reset();
        RVBitmapFontLoader::reset();
        root.init();
        screen = root.addUIScreen<RVUIScreenBase>("test");
        // No menu system opens this screen, so it is switched on by hand.
        screen->object().setActive(true);
    }

    Engine engine;
    RVCoreSystem& root = SceneObject::create("root").add<RVCoreSystem>();
    Ref<RVUIScreenBase> screen;
};
