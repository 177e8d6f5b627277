#include "service/backend/FirebaseAccounts.h"

#include <fmt/format.h>
#include <utility>

#include "engine/net/WebAddress.h"
#include "engine/resources/Xml.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "service/backend/FirebaseRequest.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"

namespace {

constexpr int secondsBeforeEnd = 30;  // a token with less left is renewed first

std::string address(const std::string& server, std::string_view operation) {
    return server + "/" + std::string(operation) + "?key=" + escapeForWeb(ServiceSettings::get().project.ApiKey());
}

Task<HttpReply> askAccounts(std::string_view operation, Json::Map question) {
    return askFirebase(address(ServiceSettings::get().addresses.accounts, fmt::format("accounts:{}", operation)),
                       std::move(question));
}

std::time_t endOf(const Json& seconds) { return Time::now() + parseInt(seconds.text()).value_or(0); }

AccountUser readUser(const Json& record) {
    return {.id = record["localId"].text(),
            .email = record["email"].text(),
            .displayName = record["displayName"].text(),
            .isEmailVerified = record["emailVerified"].flag()};
}

// The body is the user's record.
FirebaseAnswer readLookup(const Task<HttpReply>& ended) {
    FirebaseAnswer answer(ended);
    answer.body = Json(answer.body["users"].at(0));
    if (!answer.failure && answer.body["localId"].text().empty())
        answer.failure = {static_cast<int>(AuthError::NetworkRequestFailed), "the answer names nobody"};
    return answer;
}

// The account is gone, or closed to this device: it makes no sense to go on.
bool endsSession(const Failure& failure) {
    const AuthError error{failure.code};
    return error == AuthError::UserDisabled || error == AuthError::UserNotFound ||
           error == AuthError::InvalidUserToken || error == AuthError::UserTokenExpired;
}

bool isForLackOfNet(const Failure& failure) { return AuthError{failure.code} == AuthError::NetworkRequestFailed; }

Failure nobodyIsSignedIn() { return {static_cast<int>(AuthError::InvalidUserToken), "nobody is signed in"}; }
Failure isOutOfDate() { return {static_cast<int>(AuthError::Cancelled), "somebody else signed in or out meanwhile"}; }

// Links come wrapped in others, percent-encoded.
std::optional<std::string> codeOf(std::string_view link, int wrappings = 3) {
    const std::optional<WebAddress> address = WebAddress::parse(link);
    if (!address) return std::nullopt;
    const WebQuery& query = address->query;
    if (query.value("mode") == "signIn" && !query.value("oobCode").empty()) return query.value("oobCode");
    for (const std::string_view wrapped : {"link", "deep_link_id"})
        if (const std::string inner = query.value(wrapped); !inner.empty() && wrappings > 0)
            if (auto code = codeOf(inner, wrappings - 1)) return code;
    return std::nullopt;
}

}  // namespace

bool Accounts::isSignInLink(std::string_view link) { return codeOf(link).has_value(); }

FirebaseAccounts::FirebaseAccounts(Component& component) : owner(component) {
    const std::optional<Json> stored = Json::parse(Preferences::getText(storedKeys.account));
    if (!stored || (*stored)["refreshToken"].text().empty()) return;
    user = readUser(*stored);
    refreshToken = (*stored)["refreshToken"].text();
    startRoutine(owner, reload(TaskSource<void>()), WhileHidden::GoOn);  // the record may have changed meanwhile
}

Task<void> FirebaseAccounts::signInWithCustomToken(std::string token) {
    return signIn("signInWithCustomToken", {{"token", std::move(token)}, {"returnSecureToken", true}});
}

Task<void> FirebaseAccounts::signInWithPassword(std::string email, std::string password) {
    return signIn("signInWithPassword",
                  {{"email", std::move(email)}, {"password", std::move(password)}, {"returnSecureToken", true}});
}

Task<void> FirebaseAccounts::signInWithLink(std::string email, std::string link) {
    const std::optional<std::string> code = codeOf(link);
    if (!code) return failed<void>({static_cast<int>(AuthError::InvalidActionCode), "this link signs nobody in"});
    return signIn("signInWithEmailLink", {{"email", std::move(email)}, {"oobCode", *code}});
}

Task<void> FirebaseAccounts::createUser(std::string email, std::string password) {
    return signIn("signUp",
                  {{"email", std::move(email)}, {"password", std::move(password)}, {"returnSecureToken", true}});
}

Task<void> FirebaseAccounts::signIn(std::string_view operation, Json::Map request) {
    const TaskSource<void> answer;
    startRoutine(owner, signIn(answer, std::string(operation), std::move(request)), WhileHidden::GoOn);
    return answer.task();
}

Routine FirebaseAccounts::signIn(TaskSource<void> answer, std::string operation, Json::Map request) {
    const int sessionBefore = session;
    const Task<HttpReply> asking = askAccounts(operation, std::move(request));
    answer.onCancel([asking] { asking.cancel(); });
    co_await asking;
    const FirebaseAnswer tokens(asking);
    if (tokens.failure) co_return answer.fail(*tokens.failure);

    // Not every way in tells who it was. Where it does, he is in even if the net is gone by now: his code is spent.
    const IdToken fresh{tokens.body["idToken"].text(), endOf(tokens.body["expiresIn"])};
    const Task<HttpReply> looking = askAccounts("lookup", {{"idToken", fresh.text}});
    co_await looking;
    FirebaseAnswer record = readLookup(looking);
    if (record.failure) {
        const bool isKnown = !tokens.body["localId"].text().empty();
        if (!isKnown || !isForLackOfNet(*record.failure)) co_return answer.fail(*record.failure);
        record.body = tokens.body;
    }
    if (session != sessionBefore || answer.isCancelled()) co_return answer.fail(isOutOfDate());

    ++session;
    user = readUser(record.body);
    user->hadAccount = !tokens.body["isNewUser"].flag(true);
    refreshToken = tokens.body["refreshToken"].text();
    current = fresh;
    keep();
    onChange();
    answer.succeed();
}

void FirebaseAccounts::signOut() {
    ++session;  // whoever is still on his way in stays out
    if (!user) return;
    user.reset();
    refreshToken.clear();
    current = {};
    renewal = {};
    keep();
    onChange();
}

Task<void> FirebaseAccounts::reload() {
    const TaskSource<void> answer;
    startRoutine(owner, reload(answer), WhileHidden::GoOn);
    return answer.task();
}

Routine FirebaseAccounts::reload(TaskSource<void> answer) {
    const int sessionBefore = session;
    const Task<std::string> token = idToken();
    co_await token;
    if (!token.hasSucceeded()) co_return answer.fail(token.failure());
    const Task<HttpReply> looking = askAccounts("lookup", {{"idToken", token.value()}});
    co_await looking;
    if (session != sessionBefore) co_return answer.fail(isOutOfDate());
    const FirebaseAnswer record = readLookup(looking);
    if (record.failure) {
        if (endsSession(*record.failure)) signOut();
        co_return answer.fail(*record.failure);
    }
    AccountUser now = readUser(record.body);
    now.hadAccount = user->hadAccount;
    if (now != user) {
        user = now;
        keep();
        onChange();
    }
    answer.succeed();
}

Task<std::string> FirebaseAccounts::idToken() {
    if (!user) return failed<std::string>(nobodyIsSignedIn());
    if (current.end - Time::now() >= secondsBeforeEnd) return succeeded(current.text);
    if (!renewal.isRunning()) {
        const TaskSource<std::string> answer;
        renewal = answer.task();  // for all who ask until it is there
        startRoutine(owner, renew(answer), WhileHidden::GoOn);
    }
    return renewal;
}

Routine FirebaseAccounts::renew(TaskSource<std::string> answer) {
    const int sessionBefore = session;
    const Task<HttpReply> asking =
        askFirebase(address(ServiceSettings::get().addresses.tokens, "token"),
                    Json::Map{{"grantType", "refresh_token"}, {"refreshToken", refreshToken}});
    co_await asking;
    if (session != sessionBefore) co_return answer.fail(isOutOfDate());
    const FirebaseAnswer tokens(asking);
    if (tokens.failure) {
        if (endsSession(*tokens.failure)) signOut();
        co_return answer.fail(*tokens.failure);
    }
    current = {tokens.body["id_token"].text(), endOf(tokens.body["expires_in"])};
    refreshToken = tokens.body["refresh_token"].text(refreshToken);
    keep();
    answer.succeed(current.text);
}

// What proves who is signed in lies with the preferences, which nobody but the player can read.
void FirebaseAccounts::keep() {
    if (!user) {
        Preferences::remove(storedKeys.account);
        return Preferences::flushForGood();  // or the copy for broken files would still open the account
    }
    Preferences::setText(storedKeys.account, Json(Json::Map{{"localId", user->id},
                                                            {"email", user->email},
                                                            {"displayName", user->displayName},
                                                            {"emailVerified", user->isEmailVerified},
                                                            {"refreshToken", refreshToken}})
                                                 .write());
    Preferences::flush();
}
