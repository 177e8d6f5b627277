// The country that the player is in, as the back end sees him. It is asked for once, and kept from then on.
#pragma once

#include <optional>
#include <string>

#include "engine/routines/Routine.h"

class Country {
public:
    const std::optional<std::string>& GetCountryCode() const { return countryCode; }  // "DE"; none until it is known

protected:
    void findCountry();  // at the start

private:
    Routine GetCountryCodeCloud();

    std::optional<std::string> countryCode;
};
