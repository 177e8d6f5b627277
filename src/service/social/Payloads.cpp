/*
 * Converts between the payload records and their form on the wire: it names enum values as the
 * server spells them, reads scores from texts, and prunes JSON for toPayload in the header, which
 * writes it out.
 */
#include "service/social/Payloads.h"

#include <charconv>
#include <fmt/format.h>
#include <iterator>
#include <stdexcept>

namespace CorvellPlus {

namespace {

// In the order of RpcId, since the enum's value is the index.
constexpr std::string_view procedures[] = {
    "RPC_ID_UNSPECIFIED",       "RPC_ID_ADD_FRIENDS",     "RPC_ID_LIST_FRIENDS",
    "RPC_ID_DELETE_FRIENDS",    "RPC_ID_SET_METADATA",    "RPC_QUERY_NAKAMA_ID",
    "RPC_REGISTER_LEADERBOARD", "RPC_DELETE_LEADERBOARD", "RPC_REGISTER_LEADERBOARD_RECORD",
    "RPC_SEND_NOTIFICATION",    "RPC_ID_QUERY_CUSTOM_ID",
};
constexpr std::string_view states[] = {"FRIEND", "INVITE_SENT", "INVITE_RECEIVED", "BLOCKED"};

template <size_t count, class Enum>
std::string_view nameIn(const std::string_view (&names)[count], Enum value) {
    const auto index = static_cast<size_t>(value);
    return index < count ? names[index] : "???";
}

}  // namespace

std::string_view ToProtoString(RpcId id) { return nameIn(procedures, id); }
std::string_view ToProtoString(State state) { return nameIn(states, state); }

int64_t toScore(const Text& text) {
    if (!text || text->empty()) return 0;
    int64_t score = 0;
    const char* end = text->data() + text->size();
    const auto [rest, error] = std::from_chars(text->data(), end, score);
    // The whole text must be a number: "12" gives 12, while "12.5" stops at the point and throws.
    if (error != std::errc() || rest != end) throw std::runtime_error(fmt::format("'{}' is no score", *text));
    return score;
}

Json withoutAbsent(const Json& value) {
    if (value.isList()) {
        Json::List list;
        for (const Json& entry : value.list()) list.push_back(withoutAbsent(entry));
        return list;
    }
    // 3.0 is written as 3, while 2.5 stays as it is.
    if (value.isNumber() && value.number() == static_cast<double>(value.longInteger())) return value.longInteger();
    if (!value.isMap()) return value;
    Json::Map map;
    // Only members are dropped; a null in a list stays, so the places after it do not shift.
    for (const auto& [key, member] : value.map())
        if (!member.isNull()) map.emplace_back(key, withoutAbsent(member));
    return map;
}

}  // namespace CorvellPlus
