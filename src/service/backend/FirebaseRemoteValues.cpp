/*
 * Asks Firebase for remote values and keeps what it learns in one JSON record, in memory and in a
 * file. A fetch passes four stations: the wait that an earlier refusal imposed, an installation
 * with a valid token, the request itself, and the record. What it brings lies under "fetched"
 * until activate() copies it to "activated", the one place value() reads from. Whatever has to
 * outlast the game goes through stored and then keep(); the result of the last fetch and the
 * running task live in memory alone.
 */
#include "service/backend/FirebaseRemoteValues.h"

#include <algorithm>
#include <utility>

#include "engine/crypto/Crypto.h"
#include "engine/crypto/Encoding.h"
#include "engine/log/Log.h"
#include "engine/net/WebAddress.h"
#include "engine/platform/Device.h"
#include "engine/resources/Xml.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/backend/FirebaseRequest.h"
#include "service/backend/ServiceSettings.h"

namespace {

constexpr std::time_t secondsInHour = 3600;
constexpr int notModified = 304, badRequest = 400, unauthorized = 401, forbidden = 403, notFound = 404;  // answers
constexpr int longestWait = 256 * 60;  // seconds, by and large

// Empty if the preferences have no folder; keep() then writes nothing and the record lives in
// memory only.
std::filesystem::path file() {
    const std::filesystem::path& folder = Preferences::folder();
    return folder.empty() ? folder : folder / "remote-values.json";
}

// 17 bytes by chance, the upper half of the first one 0111; of what they are written as, the first 22 letters.
std::string newInstallationId() {
    // 17 bytes give 136 bits and so more than 22 letters of six bits each; the cut also drops any
    // padding. A first byte 0xA5 becomes 0x75, whose upper six bits are 29, the letter d. The
    // first letter is thus c, d, e or f.
    std::string bytes = Crypto::randomBytes(17);
    bytes[0] = static_cast<char>(0x70 | (bytes[0] & 0x0F));
    return toBase64Url(bytes).substr(0, 22);
}

Json::Map installationKind() {
    return {{"appId", ServiceSettings::get().project.AppId()}, {"sdkVersion", serviceVersion}};
}

std::string projectAddress(const std::string& server) {
    return server + "/projects/" + escapeForWeb(ServiceSettings::get().project.ProjectId());
}

// "604800s"
std::time_t endOf(const Json& lifetime) {
    // "604800s" gives a moment seven days from now. Text without a number gives 0, so the token
    // counts as ended and the next install() replaces it.
    std::string_view seconds = lifetime.text();
    return Time::now() + parseInt(takeUpTo('s', seconds)).value_or(0);
}

// Without any answer the status is 0, which is no refusal: a lost net must not cost the
// installation.
bool refusesInstallation(const Task<HttpReply>& asked) {
    const int status = asked.hasSucceeded() ? asked.value().status : 0;
    return status == badRequest || status == unauthorized || status == forbidden || status == notFound;
}

bool wantsToBeLeftAlone(int status) { return status == 429 || (status >= 502 && status <= 504); }

}  // namespace

// A missing file or broken JSON gives an empty record. Otherwise the activated values are there
// before the first fetch.
FirebaseRemoteValues::FirebaseRemoteValues(Component& component)
    : owner(component), stored(Json::parse(readFile(file()).value_or("{}")).value_or(Json())) {}

Task<void> FirebaseRemoteValues::fetch() {
    // Whoever asks during a fetch gets the same task, so two routines never change the record at
    // once.
    if (running.isRunning()) return running;
    const TaskSource<void> answer;
    running = answer.task();
    startRoutine(owner, fetch(answer), WhileHidden::GoOn);
    return running;
}

Routine FirebaseRemoteValues::fetch(TaskSource<void> answer) {
    // Only the status changes: last.time still tells when the last success was.
    const auto fail = [this, &answer](Failure why) {
        last.status = RemoteFetch::Status::Failure;
        answer.fail(std::move(why));
    };
    const std::time_t wait = stored["askAgain"].longInteger() - Time::now();
    // waitLonger() plans at most one and a half times longestWait, 23040 seconds. More than 30720
    // can only come from a clock that was set back, and must not block fetching.
    const bool isClockWrong = wait > 2 * longestWait;
    if (wait > 0 && !isClockWrong) co_return fail({.message = "the server wants to be left alone for a while"});

    co_await install();
    // install() reports no failure of its own, so its success is read from the record.
    if (!isInstalled()) co_return fail({.message = "the server does not know this installation"});
    Task<HttpReply> asking = askForValues();
    co_await asking;
    if (refusesInstallation(asking)) {  // its token's end may have been written down with a wrong clock
        // Without the old entry there is no refresh token either, so install() registers anew
        // instead of renewing. This happens once per fetch; a second refusal ends as a failure
        // below.
        stored.set("installation", nullptr);
        co_await install();
        asking = askForValues();
        co_await asking;
    }
    const int status = asking.hasSucceeded() ? asking.value().status : 0;
    // A 304 has no body, which FirebaseAnswer would take for a failure. The fetched values simply
    // stay.
    if (status != notModified) {
        const FirebaseAnswer heard(asking);
        // Must come before the return below, since these statuses are failures too.
        if (wantsToBeLeftAlone(status)) waitLonger();
        if (heard.failure) co_return fail(*heard.failure);
        if (heard.body["state"].text() != "NO_CHANGE") {
            // Values and ETag change together: the ETag goes out with the next request and has to
            // describe the values kept here.
            stored.set("fetched", heard.body["entries"].map());  // none where nothing is published
            stored.set("etag", asking.value().header("ETag"));
        }
    }
    // An answer without failure, 304 included, ends the waiting; the next refusal starts again at
    // two minutes.
    stored.set("refusals", nullptr);
    stored.set("askAgain", nullptr);
    keep();
    last = {.status = RemoteFetch::Status::Success, .time = Time::now()};
    answer.succeed();
}

Task<HttpReply> FirebaseRemoteValues::askForValues() const {
    const FirebaseAppOptions& project = ServiceSettings::get().project;
    const Json& installation = stored["installation"];
    const std::string& etag = stored["etag"].text();
    return askFirebase(projectAddress(ServiceSettings::get().addresses.remoteValues) +
                           "/namespaces/firebase:fetch?key=" + escapeForWeb(project.ApiKey()),
                       Json::Map{{"app_instance_id", installation["fid"]},
                                 {"app_instance_id_token", installation["token"]},
                                 {"app_id", project.AppId()},
                                 {"app_version", Device::version()},
                                 {"language_code", Device::language()},
                                 {"sdk_version", serviceVersion}},
                       {{"If-None-Match", etag.empty() ? "*" : etag}});
}

// A token in its last hour counts as ended, so that it does not run out during a request. One for
// 604800 seconds is renewed after 601200.
bool FirebaseRemoteValues::isInstalled() const {
    return stored["installation"]["end"].longInteger() - Time::now() > secondsInHour;
}

Routine FirebaseRemoteValues::install() {
    if (isInstalled()) co_return;
    const std::string place = projectAddress(ServiceSettings::get().addresses.installations) + "/installations";
    const std::string key = ServiceSettings::get().project.ApiKey();
    // A copy, because refreshToken points into it across the wait and while keepInstallation()
    // replaces the original.
    const Json installation = stored["installation"];
    if (const std::string& refreshToken = installation["refreshToken"].text(); !refreshToken.empty()) {
        const Task<HttpReply> renewing =
            askFirebase(place + "/" + escapeForWeb(installation["fid"].text()) + "/authTokens:generate",
                        Json::Map{{"installation", installationKind()}},
                        {{"x-goog-api-key", key}, {"Authorization", "FIS_v2 " + refreshToken}});
        co_await renewing;
        const FirebaseAnswer renewed(renewing);
        if (!renewed.failure) co_return keepInstallation(installation["fid"].text(), refreshToken, renewed.body);
        const int status = renewing.hasSucceeded() ? renewing.value().status : 0;
        // After other failures, such as a lost net, the old installation stays for the next try.
        if (status != unauthorized && status != notFound) co_return;  // another time; else it is forgotten there
    }
    Json::Map request = installationKind();
    request.emplace_back("fid", newInstallationId());
    request.emplace_back("authVersion", "FIS_v2");
    const Task<HttpReply> registering = askFirebase(place, std::move(request), {{"x-goog-api-key", key}});
    co_await registering;
    const FirebaseAnswer registered(registering);
    if (registered.failure) co_return;
    // The id in the answer counts, not the one proposed. Here the token lies under "authToken"; a
    // renewal has it at the top.
    keepInstallation(registered.body["fid"].text(), registered.body["refreshToken"].text(),
                     registered.body["authToken"]);
}

void FirebaseRemoteValues::keepInstallation(const std::string& fid, const std::string& refreshToken,
                                            const Json& token) {
    stored.set("installation", Json::Map{{"fid", fid},
                                         {"refreshToken", refreshToken},
                                         {"token", token["token"]},
                                         {"end", static_cast<int64_t>(endOf(token["expiresIn"]))}});
    keep();
}

// Two minutes after the first refusal, then twice as long after each one, and not all players at once.
void FirebaseRemoteValues::waitLonger() {
    const int refusals = stored["refusals"].integer() + 1;
    // 1 refusal gives 120 seconds, 2 give 240, and from 8 on it stays at 15360. The inner limit
    // also keeps the shift from overflowing.
    const int seconds = std::min(longestWait, 60 << std::min(refusals, 8));
    const int chance = static_cast<unsigned char>(Crypto::randomBytes(1)[0]);  // 0 to 255
    stored.set("refusals", refusals);
    // Between half and one and a half times the step: 60 to 180 seconds for a step of 120.
    stored.set("askAgain", static_cast<int64_t>(Time::now()) + seconds / 2 + seconds * chance / 255);
    keep();
}

Task<void> FirebaseRemoteValues::activate() {
    stored.set("activated", stored["fetched"]);
    keep();
    return succeeded();
}

// Unknown keys and values that are no text give an empty text with the source Static.
RemoteValue FirebaseRemoteValues::value(std::string_view key) const {
    const Json& found = stored["activated"][key];
    if (!found.isText()) return {};
    return {.text = found.text(), .source = RemoteValue::Source::Remote};
}

void FirebaseRemoteValues::keep() const {
    if (file().empty() || writeFile(file(), stored.write())) return;
    logError("{} cannot be written, so the next start begins without remote values", file().string());
}
