// The component classes of this room, for templates.
#pragma once

void registerServiceSoundClasses();
