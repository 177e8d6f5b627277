/*
 * Converts between places in the world and pixels of the screen, and shares out how much picture
 * data may be sent per frame. The conversions all rest on the camera that shows the object, so
 * they agree with one another.
 */
#include "framework/widgets/PixelGrid.h"

#include "engine/platform/Device.h"
#include "engine/time/Time.h"
#include "framework/screens/RVCoreSystem.h"
#include "framework/screens/RVUIScreenBase.h"

namespace {

const Camera* cameraOf(const RVBaseObject& shown) {
    if (shown.uiScreen()) return shown.uiScreen()->screenCamera();
    return shown.parentSystem() ? shown.parentSystem()->currentCam() : nullptr;
}

}  // namespace

float pixelsPerUnit(const RVBaseObject& shown) {
    const Camera* camera = cameraOf(shown);
    // The orthographic size is half the visible height: with 540 on a screen 1080 pixels high, a
    // unit is one pixel. Without a camera it is taken as one too.
    return camera ? static_cast<float>(Device::height()) / (2.0f * camera->orthographicSize) : 1.0f;
}

Vec2 toPixels(const RVBaseObject& shown, Vec2 place) {
    const Camera* camera = cameraOf(shown);
    const Vec2 middle = camera ? Vec2(camera->object().position()) : Vec2(0.0f);
    return (place - middle) * pixelsPerUnit(shown) + Vec2(Device::width(), Device::height()) * 0.5f;
}

Vec2 toWholePixel(const RVBaseObject& shown, Vec2 place) {
    const Vec2 pixel = toPixels(shown, place);
    // At 2 pixels per unit, a place at pixel 10.4 moves by -0.4 / 2 = -0.2 units.
    return place + (glm::round(pixel) - pixel) / pixelsPerUnit(shown);
}

bool isNearScreen(const RVBaseObject& shown) {
    const Vec2 screen(Device::width(), Device::height());
    const Vec2 low = toPixels(shown, {shown.borderLeft(), shown.borderBottom()});
    const Vec2 high = toPixels(shown, {shown.borderRight(), shown.borderTop()});
    const Vec2 beyond = screen * 0.5f;
    return high.x > -beyond.x && high.y > -beyond.y && low.x < screen.x + beyond.x && low.y < screen.y + beyond.y;
}

bool maySend(const Image& image) {
    constexpr size_t mostBytes = 2 << 20;  // what a phone takes in a millisecond or two
    static int64_t frame = -1;
    static size_t sent = 0;
    if (frame != Time::frame()) {
        frame = Time::frame();
        sent = 0;
    }
    // The first picture of a frame passes whatever its size, or one above the limit would never
    // get its turn. After 1.5 MB another 0.4 passes, then 0.2 is refused; a refusal is not
    // counted, and the caller has to ask again.
    if (sent > 0 && sent + image.pixels.size() > mostBytes) return false;
    sent += image.pixels.size();
    return true;
}
