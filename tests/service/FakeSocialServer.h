// A social server in memory: whoever asks is told at the next frame, and a test says what others do.
#pragma once

#include <algorithm>
#include <chrono>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/time/Time.h"
#include "service/social/SocialServer.h"

class FakeSocialServer : public SocialServer {
public:
    static SocialFriend player(const std::string& id, FriendType state = FriendType::FRIENDS) {
        return {.user = {.id = id, .username = id, .displayName = "Player " + id}, .state = state};
    }

    std::vector<std::string> log;         // what was asked, in short
    std::vector<SocialFriend> relations;  // with the player who is connected
    std::string failing;                  // this request fails
    std::string silent;                   // this one is never answered
    bool isSlow = false;                  // its answers come later, and are written down as well
    std::string metadata;
    bool online = false;

    Task<SocialSession> authenticate(const std::string& customId, const Variables& variables) override {
        log.push_back("authenticate " + customId + " anonymous=" + variables.at("anonymous"));
        return answer<SocialSession>(
            "authenticate", {.token = "new", .userId = "me", .username = "me", .expires = Time::now() + 604800});
    }
    std::optional<SocialSession> restore(const std::string& token) override {
        if (token.empty()) return std::nullopt;
        return SocialSession{.token = token, .expires = token == "old" ? Time::now() + 604800 : 0};
    }
    Task<void> logOut(const SocialSession& session) override { return done("logOut " + session.token); }

    Task<SocialUser> account(const SocialSession&) override {
        return answer<SocialUser>("account", {.id = "me", .username = "abcdefgh", .metadata = metadata});
    }
    Task<void> updateAccount(const SocialSession&, const std::string& name, const std::string&) override {
        return done("updateAccount " + name);
    }
    Task<void> deleteAccount(const SocialSession&) override { return done("deleteAccount"); }

    Task<SocialFriends> friends(const SocialSession&, FriendType state, int) override {
        SocialFriends found;
        std::ranges::copy_if(relations, std::back_inserter(found),
                             [=](const SocialFriend& other) { return other.state == state; });
        return answer("friends", found);
    }
    Task<void> addFriend(const SocialSession&, const std::string& id) override {
        const auto known =
            std::ranges::find_if(relations, [&](const SocialFriend& other) { return other.user.id == id; });
        if (known == relations.end())
            relations.push_back(player(id, FriendType::SENT_REQUESTS));
        else
            known->state = FriendType::FRIENDS;
        return done("addFriend " + id);
    }
    Task<void> deleteFriend(const SocialSession&, const std::string& id) override {
        std::erase_if(relations, [&](const SocialFriend& other) { return other.user.id == id; });
        return done("deleteFriend " + id);
    }
    Task<std::vector<SocialUser>> users(const SocialSession&, const std::vector<std::string>& ids) override {
        std::vector<SocialUser> found;
        for (const std::string& id : ids) found.push_back(player(id).user);
        return answer("users", found);
    }

    Task<LeaderboardRecordData> writeRecord(const SocialSession&, const std::string& board, int64_t score, int64_t,
                                            const std::string&) override {
        return answer<LeaderboardRecordData>("writeRecord", {.leaderboardId = board, .score = std::to_string(score)});
    }
    Task<SocialRecordPage> records(const SocialSession&, const RecordQuery&) override {
        return answer<SocialRecordPage>("records", {});
    }
    Task<std::string> call(const SocialSession&, std::string_view procedure, const std::string& payload) override {
        log.push_back(std::string(procedure) + " " + payload);
        return answer<std::string>("call", "{}");
    }

    Task<void> connect(const SocialSession&, float) override {
        const Task<void> connection = done("connect");
        connection.onEnd([this](const Task<void>& ended) {
            online = ended.hasSucceeded();
            if (online) listener.onConnected();
        });
        return connection;
    }
    Task<void> disconnect() override {
        online = false;
        return done("disconnect");
    }
    bool isConnected() const override { return online; }
    Task<std::vector<SocialPresence>> follow(const std::vector<std::string>&) override {
        return answer<std::vector<SocialPresence>>("follow", {});
    }
    void unfollow(const std::string&) override {}
    Task<void> updateStatus(const std::string& status) override { return done("status " + status); }

private:
    template <class Value>
    Task<Value> answer(const std::string& request, Value value) {
        if (request == silent) return forEver<Value>().task();
        if (request == failing) return failed<Value>({.message = "no " + request});
        return succeeded(std::move(value));
    }
    Task<void> done(const std::string& request) {
        log.push_back(request);
        if (isSlow) {
            const Task<void> answer =
                workInBackground([] { std::this_thread::sleep_for(std::chrono::milliseconds(20)); });
            answer.onEnd([this, request](const Task<void>&) { log.push_back("answered " + request); });
            return answer;
        }
        return request == failing ? failed<void>({.message = "no " + request}) : succeeded();
    }

    // Nobody answers as long as somebody holds the other end.
    template <class Value>
    static TaskSource<Value>& forEver() {
        static std::vector<TaskSource<Value>> kept;
        return kept.emplace_back();
    }
};
