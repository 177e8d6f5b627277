// Lets a finger turn a model about its upright axis, by sliding over an area of the screen.
#pragma once

#include "framework/sprites/RVBaseObject.h"

void turnWithFinger(RVBaseObject& area, SceneObject& model);
