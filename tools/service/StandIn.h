// A stand-in for the games service on this machine, which speaks to the game as the real one does. README.md tells what
// its folder holds.
//
//     StandIn service(SOURCE_DIR "/tools/service/sample");
//     ServiceSettings::useFile(service.settings());
//     ... the game signs in with service.lastMail("ann@example.org").code ...
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/resources/Json.h"
#include "service/AccountBook.h"
#include "service/WebServer.h"

class StandIn {
public:
    // Tells in one line what a person at the service would see: mails and calls.
    using Tell = std::function<void(const std::string& line)>;

    explicit StandIn(
        std::filesystem::path folder, int port = 0, Tell tell = [](const std::string&) {});
    ~StandIn();

    std::string address() const { return server.address(); }
    const std::filesystem::path& settings() const { return settingsFile; }  // for --service; it goes with this object
    std::optional<Json> json(const std::string& name) const;  // of a file; none: there is none, or it is broken
    void setManners(WebServer::Manners manners) { server.setManners(manners); }

    // Whatever the folder says. Functions get their data and give what they answer, also from another thread.
    using Function = std::function<Json(const Json& data)>;
    void setFunction(const std::string& name, Function function);
    void setValue(std::string_view key, Json value);  // a remote one

    // What back ends say to addresses that they don't write to; each has its own words.
    struct Refusals {
        std::string unknown = "Error: There is no user record corresponding to the provided email.";  // to log in
        std::string known = {};  // to sign up; empty: it writes to them as well
    };
    void setRefusals(Refusals refusals);
    void setTellsWhoIsNew(bool tells);  // to whoever signs in; not every back end does

    // What the game has done so far.
    std::vector<WebServer::Request> requests() const { return server.requests(); }
    std::vector<Json> calls(std::string_view function) const;  // the data of each
    AccountBook::Mail lastMail(std::string_view email) const;  // empty: none

private:
    std::optional<std::string> text(const std::filesystem::path& name) const;  // of a file; none: there is no such
    std::optional<WebServer::Answer> answer(const WebServer::Request& request);
    WebServer::Answer callFunction(const std::string& name, const Json& data);
    std::string accountFunction(std::string_view name, const Json& data);
    static WebServer::Answer install(const Json& question);
    WebServer::Answer giveValues(std::string_view knownTag) const;
    WebServer::Answer file(const std::filesystem::path& name) const;

    std::filesystem::path folder, settingsFile;
    Tell tell;
    mutable std::mutex guard;  // of the next five
    AccountBook accounts;
    Refusals refusals;
    std::map<std::string, Function, std::less<>> functions;
    Json ownValues;
    std::vector<std::pair<std::string, Json>> heard;
    WebServer server;  // last: its threads use all of these
};
