// Tells templates the service's component classes; scene 0 is made of them.
#pragma once

void registerServiceClasses();
