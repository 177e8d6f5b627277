#include "Stage.h"

namespace {

using Drawing = Stage;
using Pixel = std::array<int, 4>;

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
constexpr Pixel redSeen{255, 0, 0, 255}, greenSeen{0, 255, 0, 255}, blueSeen{0, 0, 255, 255}, blackSeen{0, 0, 0, 255};

TEST_F(Drawing, TransparentThingsGoByQueueThenFarToNearThenAsCreated) {
    addCamera();
    MeshRenderer& first = addSquare(red, {0, 0, 0});
    MeshRenderer& second = addSquare(green, {0, 0, 0});
    EXPECT_EQ(seenAt(0, 0), greenSeen);
    first.object().setPosition({0, 0, -1});
    EXPECT_EQ(seenAt(0, 0), redSeen) << "the nearer one covers the other";
    second.material->setQueue(4000);
    EXPECT_EQ(seenAt(0, 0), greenSeen) << "text covers sprites that are nearer";
}

TEST_F(Drawing, CaptureIsTheRightWayUp) {
    addCamera();
    addSquare(red, {0, 16, 0});
    addSquare(blue, {24, 0, 0});
    const Image image = Renderer::capture();
    EXPECT_EQ(at(image, 0, 16), redSeen);
    EXPECT_EQ(at(image, 24, 0), blueSeen);
    EXPECT_EQ(at(image, 0, -16), blackSeen);
}

}  // namespace
