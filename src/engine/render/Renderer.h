// Draws what the cameras see.
#pragma once

#include "engine/render/Image.h"

class Camera;
class SceneObject;
class Texture;

namespace Renderer {

struct FrameCounts {  // of the last frame
    int drawCalls = 0;
    int quads = 0;  // sprites, letters, particles: pairs of triangles that were moved to their place here
};

bool start();               // with a current OpenGL ES context; false: too old, said why
bool startWithoutWindow();  // with a context of its own, for tools and tests
void stop();                // before the context goes
bool hasDevice();

// Before anybody sees them; else the first frame that shows one waits for it.
void prepareShaders();                          // all there are
void prepareModels(const SceneObject& object);  // all that hang on it, hidden ones as well

void letGo(Texture& picture);  // of its pixels in memory; they are read again when somebody draws it

void setScreenSize(int width, int height);  // in pixels
int screenWidth();
int screenHeight();

// Lights by quality: 0 daylight only, 1 the directional light and two point lights, 2 its shadow and four, 3 a
// finer shadow and eight.
void setQuality(int level);
int quality();

// Every awake camera, in order. False: it would be the same picture again, and nothing was drawn. Without a device
// everything is still measured and sorted, for benchmarks; only the calls to the device are missing.
bool drawFrame(bool evenIfNothingChanged = false);
void draw(const Camera& camera);  // one now; see Camera::render
Image capture();                  // the screen as it was drawn last
const FrameCounts& counts();

}  // namespace Renderer
