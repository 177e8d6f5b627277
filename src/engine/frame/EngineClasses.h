// The engine's own component classes, for templates.
#pragma once

void registerEngineClasses();
