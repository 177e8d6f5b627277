// The service without a net and without screens: its back end is made of fakes that remember what they were asked.
//
//     ServiceStage stage;
//     stage.functions().answers["getLinkCode"] = Json::Map{{"response", "error"}};
//     const Task<std::string> link = stage.service.GetLinkCode("ann@example.com", "ABCD");
//     stage.finish(link);
//     EXPECT_EQ(stage.service.GetLastErrorCode(), AuthError::WrongPassword);
#pragma once

#include <gtest/gtest.h>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/frame/Engine.h"
#include "engine/scene/SceneObject.h"
#include "framework/FingerTap.h"
#include "service/backend/OfflineBackend.h"
#include "service/core/corvellPlusSystem.h"

// Answers at once from a table and keeps each request, so a test can set the replies beforehand
// and look at the calls afterwards.
struct FakeFunctions : Functions {
    Task<Json> call(std::string_view name, Json::Map request) override {
        // Noted before the answer is looked up, so calls that fail are in the list too.
        calls.emplace_back(name, Json(std::move(request)));
        const auto answer = answers.find(name);
        return answer == answers.end() ? failed<Json>({.message = "no net"}) : succeeded(answer->second);
    }
    std::string address(std::string_view name) const override { return "http://127.0.0.1:1/" + std::string(name); }

    std::map<std::string, Json, std::less<>> answers;  // by function; without one, the call fails
    std::vector<std::pair<std::string, Json>> calls;
};

// Accounts without a server: whoever asks to enter becomes the current user at once, unless a
// refusal is set. Passwords and links are not looked at, and a custom token becomes the user's id
// as it is.
struct FakeAccounts : OfflineAccounts {
    const std::optional<AccountUser>& currentUser() const override { return user; }
    Task<void> signInWithCustomToken(std::string token) override { return enter({.id = std::move(token)}); }
    Task<void> signInWithPassword(std::string email, std::string) override {
        return enter({.id = "1", .email = email});
    }
    Task<void> signInWithLink(std::string email, std::string) override { return enter({.id = "1", .email = email}); }
    void signOut() override { change(std::nullopt); }

    void change(std::optional<AccountUser> now) {
        // The user is replaced before onChange runs, so a listener that asks for currentUser()
        // already sees the new one, or nobody after signOut().
        user = std::move(now);
        onChange();
    }

    std::optional<AccountUser> user;
    AuthError refusal = AuthError::None;  // of the next who wants to enter

private:
    Task<void> enter(AccountUser newcomer) {
        // A refusal leaves the current user alone and doesn't call onChange. It isn't used up:
        // later attempts fail as well until the test sets it back to None.
        if (refusal != AuthError::None) return failed<void>({static_cast<int>(refusal), std::string(nameOf(refusal))});
        change(std::move(newcomer));
        return succeeded();
    }
};

// Remote values straight from a map. A fetch always succeeds and changes nothing, so what a test
// puts into the map counts immediately, without activating it. A key that isn't there gives a
// default RemoteValue.
struct FakeValues : OfflineValues {
    Task<void> fetch() override { return succeeded(); }
    RemoteFetch lastFetch() const override { return {.status = RemoteFetch::Status::Success}; }
    RemoteValue value(std::string_view key) const override {
        const auto known = values.find(key);
        if (known == values.end()) return {};
        return {.text = known->second, .source = RemoteValue::Source::Remote};
    }
    std::map<std::string, std::string, std::less<>> values;
};

// Keeps the events in the order they were logged; named() picks out the parameters of one kind,
// and gives an empty list if there were none.
struct HeardEvents : SilentEvents {
    void logEvent(std::string_view name, const Json::Map& parameters) override {
        all.emplace_back(name, Json(parameters));
    }
    std::vector<Json> named(std::string_view name) const {
        std::vector<Json> found;
        for (const auto& [heard, parameters] : all)
            if (heard == name) found.push_back(parameters);
        return found;
    }
    std::vector<std::pair<std::string, Json>> all;
};

// Puts the whole service on an engine and swaps four parts of its back end for fakes before the
// first frame runs. A test sets up the fakes, calls start() if it needs an initialised service,
// and then drives time itself with run() or finish().
class ServiceStage {
public:
    explicit ServiceStage(EngineOptions options = {}) : engine(prepared(std::move(options))) {
        service.backend().functions = std::make_unique<FakeFunctions>();
        service.backend().accounts = std::make_unique<FakeAccounts>();
        service.backend().remoteValues = std::make_unique<FakeValues>();
        service.backend().events = std::make_unique<HeardEvents>();
    }

    // These four casts are unchecked. They hold as long as a test doesn't put another kind of
    // object in place of the fakes from the constructor.
    FakeFunctions& functions() const { return static_cast<FakeFunctions&>(*service.backend().functions); }
    FakeAccounts& accounts() const { return static_cast<FakeAccounts&>(*service.backend().accounts); }
    FakeValues& values() const { return static_cast<FakeValues&>(*service.backend().remoteValues); }
    HeardEvents& events() const { return static_cast<HeardEvents&>(*service.backend().events); }

    // Zero or a negative number runs no frame.
    void run(int frames) {
        while (frames-- > 0) engine.runFrame();
    }
    void start() {  // until everything is initialised
        // Gives up after 100 frames. ASSERT_TRUE leaves just this function, so after a failure the
        // calling test still goes on; the same is true of finish() and its 1000 frames.
        for (int frame = 0; frame < 100 && !(service.IsInit() && service.IsRemoteConfigCompleted()); ++frame) run(1);
        ASSERT_TRUE(service.IsInit() && service.IsRemoteConfigCompleted());
    }
    void finish(const auto& task) {
        for (int frame = 0; frame < 1000 && task.isRunning(); ++frame) run(1);
        ASSERT_FALSE(task.isRunning());
    }

    // The engine has to be declared before the service, since the service's object is created in
    // the running engine's scene.
    Engine engine;
    corvellPlusSystem& service = SceneObject::create("service").add<corvellPlusSystem>();

private:
    // Static, because it runs while the engine, the first member, is still being made. These five
    // options replace whatever the caller passed; the others, such as the data folder, are kept.
    static EngineOptions prepared(EngineOptions options) {
        options.density = phoneDensity;
        options.contentFolder = CONTENT_DIR;
        options.fixedStep = true;
        options.version = "1.9.5";
        options.title = "Bruntkeep";
        return options;
    }
};
