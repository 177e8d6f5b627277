// Makes what lies over the battle known to templates.
#pragma once

void registerHudClasses();
