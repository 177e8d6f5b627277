// A device without a net: nobody is signed in, no function answers, and no value has ever come from afar.
#pragma once

#include "service/backend/Accounts.h"
#include "service/backend/EventSink.h"
#include "service/backend/Functions.h"
#include "service/backend/RemoteValues.h"

// Each request ends at once with the failure a lost net would bring, so callers need no separate
// path for playing offline. Signing out has nothing to do.
class OfflineAccounts : public Accounts {
public:
    // A reference to a member that stays empty; it holds as long as this object.
    const std::optional<AccountUser>& currentUser() const override { return nobody; }
    Task<void> signInWithCustomToken(std::string) override { return noNet(); }
    Task<void> signInWithPassword(std::string, std::string) override { return noNet(); }
    Task<void> signInWithLink(std::string, std::string) override { return noNet(); }
    Task<void> createUser(std::string, std::string) override { return noNet(); }
    void signOut() override {}
    Task<void> reload() override { return noNet(); }
    // Takes over code and message from noNet(), since a failed task for nothing cannot serve as
    // one for a text.
    Task<std::string> idToken() override { return failed<std::string>(noNet().failure()); }

private:
    static Task<void> noNet() { return failed<void>({static_cast<int>(AuthError::NetworkRequestFailed), "no net"}); }

    std::optional<AccountUser> nobody;
};

class OfflineFunctions : public Functions {
public:
    // Only a message and no AuthError, unlike the accounts above.
    Task<Json> call(std::string_view, Json::Map) override { return failed<Json>({.message = "no net"}); }
    std::string address(std::string_view) const override { return {}; }
};

class OfflineValues : public RemoteValues {
public:
    // Moves the status from Pending to Failure, so that lastFetch() shows an ended attempt. The
    // time stays 0, as there never was a success.
    Task<void> fetch() override {
        last.status = RemoteFetch::Status::Failure;
        return failed<void>({.message = "no net"});
    }
    RemoteFetch lastFetch() const override { return last; }
    // Succeeds although there is nothing to activate: value() goes on giving empty texts with the
    // source Static.
    Task<void> activate() override { return succeeded(); }
    RemoteValue value(std::string_view) const override { return {}; }

private:
    RemoteFetch last;
};

// Nobody listens; in development, the log does.
class SilentEvents : public EventSink {
public:
    void logEvent(std::string_view name, const Json::Map& parameters) override;
    void setUserProperty(std::string_view, std::string_view) override {}
    void setUserId(std::string_view) override {}
};

// Takes every call and drops it, so callers need not ask whether reports are wanted.
class NoCrashReports : public CrashReports {
public:
    void reportUncaughtAsFatal(bool) override {}
    void setKey(std::string_view, std::string_view) override {}
    void setUserId(std::string_view) override {}
    void report(std::string_view, std::string_view) override {}
};
