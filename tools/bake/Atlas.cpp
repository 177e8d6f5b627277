/*
 * Packs pictures into one texture by trying out widths. bestLayout() sorts the pictures by height
 * and has layOut() place them all for each width; layOut() feeds them to a Strip, which puts each
 * into the topmost free spot and cuts that spot out of its free rectangles. The layout with the
 * smallest area that fits wins, and only then does packAtlas() copy pixels. Sizes inside Strip
 * include the border, whereas a Place points at the picture itself.
 */
#include "Atlas.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

namespace bake {
namespace {

constexpr int border = 2;  // pixels around each picture

struct Box {
    int x, y, width, height;

    int right() const { return x + width; }
    int bottom() const { return y + height; }
    // In 64 bits, because a free rectangle reaches down to openEnd: 1024 by 2^24 is already 2^34.
    int64_t area() const { return int64_t{width} * height; }
    // Boxes that merely share an edge do not meet, so neighbours may touch.
    bool meets(const Box& other) const {
        return x < other.right() && other.x < right() && y < other.bottom() && other.y < bottom();
    }
    // Equal boxes hold each other, which is how takeAway() gets rid of duplicates.
    bool holds(const Box& other) const {
        return x <= other.x && y <= other.y && right() >= other.right() && bottom() >= other.bottom();
    }
};

// To the next multiple of 4: 13 becomes 16, and 16 stays.
int roundedUp(int size) { return (size + 3) / 4 * 4; }

// Fills a strip of fixed width from the top. Keeps every largest free rectangle, so that small pictures find the
// holes between large ones.
class Strip {
public:
    explicit Strip(int width) : free{{0, 0, width, openEnd}} {}

    // Takes the highest spot, and the leftmost among equally high ones. The width must not exceed
    // that of the strip, or no room is found and `best` stays null; bestLayout() sees to that by
    // starting from the widest picture. Height never runs short in practice, since the space below
    // everything placed stays free over the full width.
    Place put(int width, int height) {
        const Box* best = nullptr;
        for (const Box& room : free)
            if (room.width >= width && room.height >= height &&
                (!best || std::pair(room.y, room.x) < std::pair(best->y, best->x)))
                best = &room;
        // A copy, because `best` points into `free`, which takeAway() replaces.
        const Box taken{best->x, best->y, width, height};
        takeAway(taken);
        usedHeight = std::max(usedHeight, taken.bottom());
        return {taken.x, taken.y};
    }

    int height() const { return usedHeight; }

private:
    // Replaces each free rectangle that the taken box touches by what is left of it on up to four
    // sides. The pieces run the full height or width of the old rectangle and so overlap. For
    // example, taking 30 by 20 from the top left of a strip 100 wide leaves one piece 70 wide from
    // x = 30 at full height, and one 100 wide from y = 20 down.
    void takeAway(const Box& taken) {
        std::vector<Box> kept, cut;
        for (const Box& room : free) {
            if (!room.meets(taken)) {
                kept.push_back(room);
                continue;
            }
            if (room.x < taken.x) cut.push_back({room.x, room.y, taken.x - room.x, room.height});
            if (taken.right() < room.right())
                cut.push_back({taken.right(), room.y, room.right() - taken.right(), room.height});
            if (room.y < taken.y) cut.push_back({room.x, room.y, room.width, taken.y - room.y});
            if (taken.bottom() < room.bottom())
                cut.push_back({room.x, taken.bottom(), room.width, room.bottom() - taken.bottom()});
        }
        // The largest pieces first: a piece can only lie inside one that is kept already.
        std::ranges::stable_sort(cut, std::greater{}, &Box::area);
        for (const Box& piece : cut)
            if (std::ranges::none_of(kept, [&](const Box& other) { return other.holds(piece); })) kept.push_back(piece);
        free = std::move(kept);
    }

    // Stands for a strip without a bottom. Layouts that get too high are turned down later, in
    // bestLayout().
    static constexpr int openEnd = 1 << 24;
    std::vector<Box> free;
    int usedHeight = 0;
};

struct Layout {
    int width = 0, height = 0;
    std::vector<Place> places;

    int64_t area() const { return int64_t{width} * height; }
};

// `order` says which picture is placed when, but places are stored under the picture's own index,
// so that they match `pictures`.
Layout layOut(const std::vector<Picture>& pictures, const std::vector<size_t>& order, int width) {
    Strip strip(width);
    Layout layout{width, 0, std::vector<Place>(pictures.size())};
    for (const size_t index : order) {
        const Place corner = strip.put(pictures[index].width() + 2 * border, pictures[index].height() + 2 * border);
        layout.places[index] = {corner.x + border, corner.y + border};
    }
    layout.height = roundedUp(strip.height());
    return layout;
}

// The smallest of a few dozen layouts of different widths.
std::optional<Layout> bestLayout(const std::vector<Picture>& pictures, int largestSide) {
    int widest = 0;
    double area = 0;
    for (const Picture& picture : pictures) {
        widest = std::max(widest, picture.width() + 2 * border);
        area += double(picture.width() + 2 * border) * (picture.height() + 2 * border);
    }
    std::vector<size_t> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    // Tallest first, then widest, so that the small ones come last and can fill holes. The sort is
    // stable: pictures of equal size keep their order, and the same input gives the same atlas.
    std::ranges::stable_sort(order, [&](size_t left, size_t right) {
        return std::pair(pictures[left].height(), pictures[left].width()) >
               std::pair(pictures[right].height(), pictures[right].width());
    });

    // Widths are tried from 0.7 to 1.5 times the side of a square with the total area. For
    // 1,000,000 pixels that is 700 to 1500, and the second try, 700 + 800 / 24, is rounded from
    // 733 to 736. A wide picture can push the lower end up.
    const double side = std::sqrt(area);
    const int narrowest = roundedUp(std::max(widest, static_cast<int>(side * 0.7)));
    const int broadest = std::min(largestSide, std::max(narrowest, roundedUp(static_cast<int>(side * 1.5))));
    std::optional<Layout> best;
    constexpr int tries = 24;
    // When even the narrowest width is above the limit, no layout is tried and the result is
    // empty.
    for (int i = 0; i <= tries && narrowest <= largestSide; ++i) {
        Layout layout = layOut(pictures, order, roundedUp(narrowest + (broadest - narrowest) * i / tries));
        // Only a smaller area replaces the best, so of equal ones the narrower stays.
        if (layout.height <= largestSide && (!best || layout.area() < best->area())) best = std::move(layout);
    }
    return best;
}

// Also walks over the border, where clamping picks the nearest pixel of the picture: columns -2
// and -1 repeat column 0, and the corners repeat the corner pixel. The picture needs at least one
// pixel.
void paste(Picture& texture, const Picture& picture, Place place) {
    for (int y = -border; y < picture.height() + border; ++y)
        for (int x = -border; x < picture.width() + border; ++x)
            texture.at(place.x + x, place.y + y) =
                picture.at(std::clamp(x, 0, picture.width() - 1), std::clamp(y, 0, picture.height() - 1));
}

}  // namespace

std::optional<Atlas> packAtlas(const std::vector<Picture>& pictures, int largestSide) {
    const std::optional<Layout> layout = bestLayout(pictures, largestSide);
    if (!layout) return std::nullopt;
    Atlas atlas{Picture(layout->width, layout->height), layout->places};
    // Pasting stays within the texture and off the neighbours because layOut() reserved the same
    // border that paste() fills.
    for (size_t i = 0; i < pictures.size(); ++i) paste(atlas.texture, pictures[i], atlas.places[i]);
    return atlas;
}

}  // namespace bake
