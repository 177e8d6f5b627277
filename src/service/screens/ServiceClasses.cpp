/*
 * Registers the service's component classes under their string names, then has the sound classes
 * registered as well.
 */
#include "service/screens/ServiceClasses.h"

#include "engine/scene/Classes.h"
#include "service/screens/mainMenu.h"
#include "service/sounds/ServiceSoundClasses.h"

void registerServiceClasses() {
    Classes::add<corvellPlusSystem>("corvellPlusSystem");
    Classes::add<ServiceOverlay>("ServiceOverlay");
    Classes::add<mainMenu>("mainMenu");
    registerServiceSoundClasses();
}
