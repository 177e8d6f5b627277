#include "service/backend/FirebaseFunctions.h"

#include <cstdlib>

#include "service/backend/FirebaseRequest.h"
#include "service/backend/ServiceSettings.h"

namespace {

// Whole numbers that a double can't hold travel as texts.
constexpr std::string_view longInteger = "type.googleapis.com/google.protobuf.Int64Value";
constexpr int64_t longestPlain = int64_t{1} << 53;

// The value with each number in it changed by the function, at whatever depth.
template <class Change>
Json changed(const Json& value, const Change& change) {
    if (value.isList()) {
        Json::List list;
        for (const Json& element : value.list()) list.push_back(changed(element, change));
        return list;
    }
    if (!value.isMap() || !value["@type"].isNull()) return change(value);
    Json::Map map;
    for (const auto& [key, element] : value.map()) map.emplace_back(key, changed(element, change));
    return map;
}

Json encode(const Json& value) {
    const int64_t number = value.longInteger();
    if (number >= -longestPlain && number <= longestPlain) return value;
    return Json::Map{{"@type", longInteger}, {"value", std::to_string(number)}};
}

Json decode(const Json& value) {
    if (value["@type"].text() != longInteger) return value;
    return static_cast<int64_t>(std::strtoll(value["value"].text().c_str(), nullptr, 10));
}

}  // namespace

Task<Json> FirebaseFunctions::call(std::string_view name, Json::Map request) {
    const TaskSource<Json> answer;
    startRoutine(owner, call(answer, address(name), std::move(request)), WhileHidden::GoOn);
    return answer.task();
}

Routine FirebaseFunctions::call(TaskSource<Json> answer, std::string address, Json::Map request) {
    HttpHeaders headers;
    if (accounts.currentUser()) {
        const Task<std::string> token = accounts.idToken();
        co_await token;
        if (token.hasSucceeded()) headers.emplace_back("Authorization", "Bearer " + token.value());
    }
    const Json question = Json::Map{{"data", changed(Json(std::move(request)), encode)}};
    const Task<HttpReply> asking = askFirebase(std::move(address), question, std::move(headers));
    answer.onCancel([asking] { asking.cancel(); });
    co_await asking;
    const FirebaseAnswer heard(asking);
    if (heard.failure) co_return answer.fail({.message = heard.failure->message});
    const Json& result = heard.body[heard.body["result"].isNull() ? "data" : "result"];  // as older servers have it
    if (!heard.body["error"].isNull() || !result.isMap())
        co_return answer.fail({.message = "the function gave no map of values"});
    answer.succeed(changed(result, decode));
}

std::string FirebaseFunctions::address(std::string_view name) const {
    const ServiceSettings& settings = ServiceSettings::get();
    std::string address = settings.addresses.functions;
    constexpr std::string_view project = "{project}";
    if (const size_t place = address.find(project); place != std::string::npos)
        address.replace(place, project.size(), settings.project.ProjectId());
    return address + "/" + std::string(name);
}
