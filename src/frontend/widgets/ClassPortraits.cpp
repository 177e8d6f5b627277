/*
 * Both functions look the class up and build their text from its name; for no class one logs an
 * error and names a fallback sprite, the other gives an empty text.
 */
#include "frontend/widgets/ClassPortraits.h"

#include "engine/log/Log.h"
#include "framework/tools/RVTools.h"

std::string cellPortraitOf(ENUM_HeroClass heroClass) {
    if (const HeroClass* own = heroClassOf(heroClass)) return "gHeroCellPortrait" + RVTools::ToCapitalCase(own->name);
    logError("#### ERROR: bad hero class type");
    return "gHeroCellPortraitUnknown";
}

std::string classNameInCapitals(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return own ? RVTools::ToUpper(own->name) : "";
}
