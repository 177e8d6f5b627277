// Where tools take pictures of content: the game's templates and components, and no game around them.
#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Image.h"
#include "engine/scene/Template.h"

namespace studio {

// Prepares everything. Nothing, with a message, if there is no such template or nothing to draw with.
const Template* open(const char* templatePath);
void addSun();
Image takePicture(const Camera& camera, int width, int height);  // the camera goes away afterwards
int close(const char* file, const Image& picture);               // writes the picture; the program's result

}  // namespace studio
