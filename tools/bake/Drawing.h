// An SVG file, checked for what would not come out the same on every machine, and turned into pixels.
#pragma once

#include "Bake.h"
#include "Picture.h"

namespace bake {

class Drawing {
public:
    explicit Drawing(const Path& file);  // throws SourceError, naming the line

    // As the file states them: the size on the screen in layout units.
    int width() const { return unitsWide; }
    int height() const { return unitsHigh; }

    Picture picture(int pixelsPerUnit) const;

private:
    Path file;
    std::string text;
    int unitsWide = 0, unitsHigh = 0;
};

}  // namespace bake
