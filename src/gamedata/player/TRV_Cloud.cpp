#include "gamedata/player/TRV_Cloud.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"
#include "engine/resources/Xml.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/tools/Utf8.h"

template <>
std::optional<bool> TRV_Cloud::Convert<bool>(const std::string& text) {
    if (text == "True") return true;
    return text == "False" ? std::optional(false) : std::nullopt;
}
template <>
std::optional<int> TRV_Cloud::Convert<int>(const std::string& text) {
    return parseInt(text);
}
template <>
std::optional<float> TRV_Cloud::Convert<float>(const std::string& text) {
    return parseFloat(text);
}
template <>
std::optional<std::string> TRV_Cloud::Convert<std::string>(const std::string& text) {
    return text;
}

std::string TRV_Cloud::toText(int value) { return std::to_string(value); }
std::string TRV_Cloud::toText(float value) { return fmt::format("{}", value); }  // reads back as the same number
std::string TRV_Cloud::toText(const std::string& value) {
    std::string ascii = ConvertUTF8toASCII(value);
    std::erase(ascii, splitCharacter);
    return ascii;
}

std::string TRV_Cloud::ConvertUTF8toASCII(std::string_view text) {
    std::string ascii;
    while (!text.empty()) {
        const int letter = takeCodePoint(text);
        ascii += letter < 128 ? static_cast<char>(letter) : '?';
    }
    return ascii;
}

void TRV_Cloud::setText(std::string_view id, std::string text) {
    const auto item = std::ranges::find(toSend, id, &TRV_Cloud_Item::id);
    if (item == toSend.end())
        toSend.push_back({std::string(id), std::move(text)});
    else
        item->val = std::move(text);
}

void TRV_Cloud::Initialize() {
    if (std::exchange(hasInit, true)) return;
    logInfo("## TRV_Cloud.data.Initialize()");
    stopWaiting();
}

void TRV_Cloud::Load(std::function<void()> onComplete) {
    OnLoadCompleteCall = std::move(onComplete);
    if (download) download();
}

void TRV_Cloud::loadCloudDataForKeySucceededEvent(std::string_view packed) { finishLoading(Decode(packed)); }

void TRV_Cloud::loadCloudDataForKeyFailedEvent(std::string_view reason) {
    logError("nothing came from the cloud: {}", reason);
    finishLoading({});
}

void TRV_Cloud::updateCloudDataForKeySucceededEvent(int key, std::string_view packed) {
    logInfo("the cloud has a new copy under key {}, of {} characters", key, packed.size());
}

void TRV_Cloud::authenticationSucceededEvent(std::string_view player) {
    logInfo("signed in to the cloud as {}", player);
}

void TRV_Cloud::authenticationFailedEvent(std::string_view reason) {
    logError("could not sign in to the cloud: {}", reason);
}

void TRV_Cloud::finishLoading(std::vector<TRV_Cloud_Item> items) {
    loaded = std::move(items);
    callWhoWaits();
}

void TRV_Cloud::callWhoWaits() {
    // Forgotten first: the call may load again.
    if (const auto call = std::exchange(OnLoadCompleteCall, nullptr)) call();
}

Routine TRV_Cloud::eDelayedLoadCall() {
    co_await realSeconds(3.0f);
    callWhoWaits();
}

const std::string* TRV_Cloud::findText(std::string_view id) {
    if (!IsAvailable()) return nullptr;
    const auto item = std::ranges::find(loaded, id, &TRV_Cloud_Item::id);
    return item == loaded.end() ? nullptr : &item->val;
}

std::string TRV_Cloud::Encode(const std::vector<TRV_Cloud_Item>& items) {
    std::string packed;
    for (const TRV_Cloud_Item& item : items) packed += item.id + splitCharacter + item.val + splitCharacter;
    return packed;
}

std::vector<TRV_Cloud_Item> TRV_Cloud::Decode(std::string_view packed) {
    const std::vector<std::string> pieces = splitText(packed, splitCharacter);
    std::vector<TRV_Cloud_Item> items;
    for (size_t place = 0; place + 1 < pieces.size(); place += 2) items.push_back({pieces[place], pieces[place + 1]});
    return items;
}
