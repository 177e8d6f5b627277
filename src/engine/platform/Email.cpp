/*
 * Puts a "mailto:" address together and lets SDL open it; without a window it only logs the
 * receiver.
 */
#include "engine/platform/Email.h"

#include <SDL.h>
#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/platform/Shared.h"

void writeEmail(std::string_view address, std::string_view escapedSubject, std::string_view escapedBody) {
    if (!platform.window) return logInfo("an e-mail to {} would be written", address);
    // Nothing is escaped here: a bare "&" in the subject would end it there.
    const std::string link = fmt::format("mailto:{}?subject={}&body={}", address, escapedSubject, escapedBody);
    if (SDL_OpenURL(link.c_str()) != 0) logWarning("no e-mail can be written: {}", SDL_GetError());
}
