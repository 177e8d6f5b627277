// A baked texture with its list of places, read back from the files as the game reads them.
#pragma once

#include <png.h>
#include <pugixml.hpp>

#include "Workshop.h"
#include "bake/Picture.h"

struct Sheet {
    pugi::xml_document list;
    bake::Picture texture{0, 0};

    // `name` without an ending
    explicit Sheet(const bake::Path& name) {
        EXPECT_TRUE(list.load_file((name.string() + ".xml").c_str()));
        png_image image{};
        image.version = PNG_IMAGE_VERSION;
        if (!png_image_begin_read_from_file(&image, (name.string() + ".png").c_str())) {
            ADD_FAILURE() << image.message;
            return;
        }
        image.format = PNG_FORMAT_RGBA;
        texture = bake::Picture(static_cast<int>(image.width), static_cast<int>(image.height));
        png_image_finish_read(&image, nullptr, &texture.at(0, 0), 0, nullptr);
    }
};

// The clear line right around a rectangle shows whether anything was cut off, or a neighbour comes too near.
inline int inkAround(const bake::Picture& texture, int x, int y, int width, int height) {
    int ink = 0;
    for (int row = y - 1; row <= y + height; ++row)
        for (int column = x - 1; column <= x + width; ++column)
            if (row < y || row == y + height || column < x || column == x + width) ink += texture.at(column, row).alpha;
    return ink;
}
