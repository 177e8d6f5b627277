// Values under keys in the cloud. They travel as one text: key, "~", value, "~", and so on.
//
// No platform of ours has a cloud yet. One that does sets "upload" and "download", and answers a download with one of
// the load... events.
#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/routines/Routine.h"

struct TRV_Cloud_Item {
    std::string id;
    std::string val;
};

template <class Value>
concept CloudValue = std::same_as<Value, bool> || std::same_as<Value, int> || std::same_as<Value, float> ||
    std::same_as<Value, std::string>;

class TRV_Cloud {
public:
    static constexpr char splitCharacter = '~';

    inline static std::function<bool(const std::string& packed)> upload;  // false: the cloud has not got it
    inline static std::function<void()> download;
    static bool IsAvailable() { return upload != nullptr; }
    static void Initialize();  // once; whoever waited for a copy by then is forgotten

    // The next copy: without a cloud, nothing is kept. Texts lose what is not ASCII, and every "~".
    template <CloudValue Value>
    static void Set(std::string_view id, const Value& value) {
        if (IsAvailable()) setText(id, toText(value));
    }
    static bool Save() { return IsAvailable() && upload(Encode(toSend)); }

    // Asks for the copy in the cloud. The call comes once, when it is there or cannot be had, in which case it is
    // empty; without a cloud it never comes.
    static void Load(std::function<void()> onComplete);
    static void stopWaiting() { OnLoadCompleteCall = nullptr; }
    static Routine eDelayedLoadCall();  // makes the call after three seconds, whatever is there by then
    static void NewLoad() {}            // no platform of ours tells of new copies by itself
    static void loadCloudDataForKeySucceededEvent(std::string_view packed);
    static void loadCloudDataForKeyFailedEvent(std::string_view reason);
    static void loadSnapshotFailedEvent(std::string_view reason) { loadCloudDataForKeyFailedEvent(reason); }

    // What else a platform may tell; the log keeps it.
    static void updateCloudDataForKeySucceededEvent(int key, std::string_view packed);
    static void authenticationSucceededEvent(std::string_view player);
    static void authenticationFailedEvent(std::string_view reason);

    // the last copy loaded
    template <CloudValue Value>
    static std::optional<Value> Find(std::string_view id) {  // none if it is missing, or of another kind
        const std::string* text = findText(id);
        return text ? Convert<Value>(*text) : std::nullopt;
    }
    template <CloudValue Value>
    static Value Get(std::string_view id, const Value& otherwise) {
        return Find<Value>(id).value_or(otherwise);
    }

    template <CloudValue Value>
    static std::optional<Value> Convert(const std::string& text);
    static std::string Encode(const std::vector<TRV_Cloud_Item>& items);
    static std::vector<TRV_Cloud_Item> Decode(std::string_view packed);
    static std::string ConvertUTF8toASCII(std::string_view text);  // with "?" for what cannot be said

private:
    static std::string toText(bool value) { return value ? "True" : "False"; }
    static std::string toText(int value);
    static std::string toText(float value);
    static std::string toText(const std::string& value);
    static void setText(std::string_view id, std::string text);
    static const std::string* findText(std::string_view id);

    static void finishLoading(std::vector<TRV_Cloud_Item> items);
    static void callWhoWaits();

    inline static std::vector<TRV_Cloud_Item> toSend, loaded;
    inline static std::function<void()> OnLoadCompleteCall;
    inline static bool hasInit = false;
};
