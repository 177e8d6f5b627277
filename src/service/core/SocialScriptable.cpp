/*
 * Reads the avatars from the content once and finds them by id, with the first in the file
 * standing in for an unknown one.
 */
#include "service/core/SocialScriptable.h"

#include <algorithm>

#include "engine/resources/Resources.h"
#include "framework/tools/TableRows.h"

const SocialScriptable& SocialScriptable::get() {
    // Read on the first call and kept until the program ends, even when the file was missing, so
    // pointers from GetAvatarById on this object stay valid.
    static const SocialScriptable all = [] {
        SocialScriptable read;
        const std::optional<XmlElement> file = Resources::xml("data/avatars");
        if (!file) return read;  // they have none
        checkRows(*file, "data/avatars", {{"avatar", {"id", "sprite"}}});
        for (const XmlElement& avatar : file->children)
            read.avatars.push_back(
                {std::string(avatar.attribute("id", "")), std::string(avatar.attribute("sprite", ""))});
        return read;
    }();
    return all;
}

const SocialScriptable::Avatar* SocialScriptable::GetAvatarById(std::string_view id) const {
    if (avatars.empty()) return nullptr;
    const auto found = std::ranges::find(avatars, id, &Avatar::id);
    return found == avatars.end() ? &avatars.front() : &*found;
}
