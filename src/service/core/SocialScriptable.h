// The pictures that players can choose for themselves: content/data/avatars.xml.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct SocialScriptable {
    struct Avatar {
        std::string id, sprite;
    };
    std::vector<Avatar> avatars;

    static const SocialScriptable& get();
    const Avatar* GetAvatarById(std::string_view id) const;  // the first one for an unknown id; none if there are none
};
