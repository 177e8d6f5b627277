/*
 * Plays a web service on this machine, out of a folder of prepared files and whatever is set while
 * it runs. Each request enters through answer, which holds the guard until the reply is ready and
 * picks the helper by the path. The public setters, calls and lastMail take the same guard, while
 * the private helpers count on their caller to hold it. Accounts and mails are left to the account
 * book, and function calls are remembered for calls to look up.
 */
#include "service/StandIn.h"

#include <algorithm>
#include <chrono>
#include <fmt/format.h>
#include <utility>

#include "engine/crypto/Crypto.h"
#include "engine/crypto/Encoding.h"
#include "engine/storage/Files.h"

namespace {

constexpr std::string_view installationToken = "stand-in";

WebServer::Answer say(const Json& answer) { return {.body = answer.write()}; }

std::string kindOf(const std::filesystem::path& file) {
    const std::string ending = file.extension();
    if (ending == ".html") return "text/html; charset=utf-8";
    if (ending == ".json") return "application/json";
    // An ending such as ".png" loses its dot and gives "image/png". The minimum matters for a name
    // without an ending, where substr(1) would throw.
    return ending == ".jpg" ? "image/jpeg" : "image/" + ending.substr(std::min<size_t>(1, ending.size()));
}

// Functions answer with their value wrapped in "result", unlike the other operations, which use
// say directly.
WebServer::Answer result(const Json& answer) { return say(Json::Map{{"result", answer}}); }

std::string withServer(std::string text, const std::string& address) {
    constexpr std::string_view place = "{server}";
    // The search goes on behind the inserted address, so the address itself is not searched again.
    for (size_t found = 0; (found = text.find(place, found)) != std::string::npos; found += address.size())
        text.replace(found, place.size(), address);
    return text;
}

std::string millisecondsSince1970() {
    using namespace std::chrono;
    return std::to_string(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

}  // namespace

StandIn::StandIn(std::filesystem::path place, int port, Tell telling)
    : folder(std::move(place)),
      settingsFile(std::filesystem::temp_directory_path() /
                   fmt::format("stand-in-{}.xml", toHex(Crypto::randomBytes(8)))),
      tell(std::move(telling)),
      server([this](const WebServer::Request& request) { return answer(request); }, port) {
    // The settings can contain {server}, so they are written when the server's address is known.
    // Without a settings.xml an empty list of services takes its place.
    writeFile(settingsFile, text("settings.xml").value_or("<services/>"));
    const std::scoped_lock lock(guard);  // the server answers already
    // A plain list of addresses, which get accounts without passwords. If the file is missing or
    // is no JSON, the book starts empty.
    const Json emails = json("accounts.json").value_or(Json());
    for (const Json& email : emails.list()) accounts.add(email.text());
}

StandIn::~StandIn() {
    // With an error code, remove reports a failure there and does not throw out of the destructor.
    std::error_code ignored;
    std::filesystem::remove(settingsFile, ignored);
}

std::optional<std::string> StandIn::text(const std::filesystem::path& name) const {
    std::optional<std::string> found = readFile(folder / name);
    return found ? std::optional(withServer(std::move(*found), server.address())) : std::nullopt;
}

// A missing file and a malformed one both give nothing, but just the malformed one is told, since
// many files are optional.
std::optional<Json> StandIn::json(const std::string& name) const {
    const std::optional<std::string> written = text(name);
    if (!written) return std::nullopt;
    std::optional<Json> read = Json::parse(*written);
    if (!read) tell(name + " is no JSON");
    return read;
}

// The last part of a path tells what is asked for, whatever the settings have put before it.
std::optional<WebServer::Answer> StandIn::answer(const WebServer::Request& request) {
    const std::scoped_lock lock(guard);
    const Json question = Json::parse(request.body).value_or(Json());
    const std::string operation = std::filesystem::path(request.path).filename();
    // Tested before the operations, so that a function may be called "token" or "time" without
    // being taken for one of them. GET sends the prepared file as it is; other methods make a
    // call, which is recorded.
    if (request.path.starts_with("/functions/"))
        return request.method == "GET" ? file("functions/" + operation + ".json")
                                       : callFunction(operation, question["data"]);
    if (operation.starts_with("accounts:") || operation == "token") return accounts.answer(operation, question);
    if (operation == "installations" || operation == "authTokens:generate") return install(question);
    if (operation == "firebase:fetch")
        return question["app_instance_id_token"].text() == installationToken
                   ? giveValues(request.header("If-None-Match"))
                   : WebServer::Answer{.status = 401};
    // A file named "time" stops the clock at what is written in it; without one the real time is
    // told.
    if (operation == "time") return WebServer::Answer{.body = text("time").value_or(millisecondsSince1970())};
    return file("web" + request.path);
}

WebServer::Answer StandIn::callFunction(const std::string& name, const Json& data) {
    // Recorded before anything is looked up, so calls also finds those that end in 404.
    heard.emplace_back(name, data);
    tell(fmt::format("{} {}", name, data.write()));
    // A function set by setFunction comes first, then the ones about accounts, then a prepared
    // file. The first that has an answer wins.
    if (const auto own = functions.find(name); own != functions.end()) return result(own->second(data));
    if (const std::string response = accountFunction(name, data); !response.empty())
        return result(Json::Map{{"response", response}});
    const std::optional<Json> written = json("functions/" + name + ".json");
    return written ? result(*written) : WebServer::Answer{.status = 404, .body = "there is no such function"};
}

// What a function concerned with accounts answers; empty for any other.
std::string StandIn::accountFunction(std::string_view name, const Json& data) {
    const std::string& email = data["email"].text();
    if (name == "customToken2") {
        const std::string& id = data["subscription_uuid"].text();
        // This text is what the account book's signInWithCustomToken reads: the id given here
        // comes back there as "uid".
        return id.empty() ? "error" : Json(Json::Map{{"uid", id}}).write();
    }
    if (name == "deleteUser") return accounts.remove(data["uid"].text()) ? "ok" : "error";
    if (name == "getLinkCode") {
        const AccountBook::Mail* mail = accounts.lastMail(email);
        // Trades the code from the last mail for its link. With no mail to that address, or
        // another code, the answer is "error".
        return mail && mail->code == data["code"].text() ? mail->link : "error";
    }
    if (name.starts_with("sendLinkEmail")) {
        // With checkEmail the address must have an account. Without it, an address that has one is
        // refused only if a text for that refusal is set; with an empty text the mail goes out all
        // the same.
        const bool isKnown = accounts.find(email), logsIn = data["checkEmail"].flag();
        if (logsIn && !isKnown) return refusals.unknown;
        if (!logsIn && isKnown && !refusals.known.empty()) return refusals.known;
        const AccountBook::Mail& mail = accounts.mail(email, data["url"].text(server.address("/action")));
        tell(fmt::format("Mail to {}: the code {}, or {}", email, mail.code, mail.link));
        return "ok";
    }
    if (name.starts_with("sendResetPasswordEmail")) return accounts.find(email) ? "ok" : refusals.unknown;
    return {};
}

WebServer::Answer StandIn::install(const Json& question) {
    const Json token = Json::Map{{"token", installationToken}, {"expiresIn", "604800s"}};
    // Without a "fid" in the question the bare token is the answer; with one, the token comes
    // inside a whole installation that repeats the "fid".
    if (question["fid"].isNull()) return say(token);
    return say(Json::Map{{"fid", question["fid"]}, {"refreshToken", "stand-in"}, {"authToken", token}});
}

WebServer::Answer StandIn::giveValues(std::string_view knownTag) const {
    Json entries = json("values.json").value_or(Json());
    // Values from setValue are laid over those of the file, so they win where both have a key.
    for (const auto& [key, value] : ownValues.map()) entries.set(key, value);
    Json texts = Json::Map{};
    // All values go out as text: the number 5 becomes "5". Texts are passed on untouched, since
    // write would put them in quotes.
    for (const auto& [key, value] : entries.map()) texts.set(key, value.isText() ? value : Json(value.write()));

    // The tag is made from the values themselves, so it changes when one of them does. A client
    // that sends the current tag back is told NO_CHANGE and gets no entries.
    const std::string tag = toHex(Crypto::md5(texts.write()));
    if (tag == knownTag) return say(Json::Map{{"state", "NO_CHANGE"}});
    WebServer::Answer answer = say(Json::Map{{"state", "UPDATE"}, {"entries", texts}});
    answer.headers.emplace_back("ETag", tag);
    return answer;
}

WebServer::Answer StandIn::file(const std::filesystem::path& name) const {
    // Compares whole parts of the path, so "a/../b" is answered with 404 before anything is read,
    // while a name like "a..b" passes.
    const bool leadsOut = std::ranges::find(name, "..") != name.end();
    const bool isText = name.extension() == ".json" || name.extension() == ".html";
    // JSON and HTML get the server's address filled in; other files, such as pictures, go out byte
    // for byte.
    const std::optional<std::string> content = leadsOut ? std::nullopt : isText ? text(name) : readFile(folder / name);
    if (!content) return {.status = 404, .body = "there is no such file"};
    return {.headers = {{"Content-Type", kindOf(name)}}, .body = *content};
}

void StandIn::setFunction(const std::string& name, Function function) {
    const std::scoped_lock lock(guard);
    functions[name] = std::move(function);
}

void StandIn::setValue(std::string_view key, Json value) {
    const std::scoped_lock lock(guard);
    ownValues.set(key, std::move(value));
}

void StandIn::setRefusals(Refusals wanted) {
    const std::scoped_lock lock(guard);
    refusals = std::move(wanted);
}

void StandIn::setTellsWhoIsNew(bool tells) {
    const std::scoped_lock lock(guard);
    accounts.tellsWhoIsNew = tells;
}

// Gives copies of the data in the order in which the calls came, or an empty list if there were
// none.
std::vector<Json> StandIn::calls(std::string_view function) const {
    const std::scoped_lock lock(guard);
    std::vector<Json> found;
    for (const auto& [name, data] : heard)
        if (name == function) found.push_back(data);
    return found;
}

AccountBook::Mail StandIn::lastMail(std::string_view email) const {
    const std::scoped_lock lock(guard);
    const AccountBook::Mail* mail = accounts.lastMail(email);
    // A copy, because the next request may replace the mail as soon as the guard is free. The
    // empty code means that there was no mail, as a real one starts out with a code.
    return mail ? *mail : AccountBook::Mail{.code = ""};
}
