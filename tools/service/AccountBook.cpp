/*
 * Answers the sign-in operations of an account service out of three maps in memory: accounts by
 * id, tokens that lead to an id, and the last mail to each address. A successful sign-in goes
 * through signIn, which issues tokens; later operations bring one back, and whose turns it into
 * the account again. Nothing here locks, so callers on several threads have to take turns.
 */
#include "service/AccountBook.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/crypto/Crypto.h"
#include "engine/crypto/Encoding.h"

namespace {

WebServer::Answer say(Json::Map answer) { return {.body = Json(std::move(answer)).write()}; }

// The code stands in the body as well as in the status, with the reason as the message beside it.
WebServer::Answer refuse(std::string_view error) {
    return {.status = 400, .body = Json(Json::Map{{"error", Json::Map{{"code", 400}, {"message", error}}}}).write()};
}

// Each random byte gives two letters, so 20 letters take 10 bytes. An odd number would come out
// one letter short.
std::string chance(size_t letters) { return toHex(Crypto::randomBytes(letters / 2)); }

}  // namespace

WebServer::Answer AccountBook::answer(std::string_view operation, const Json& question) {
    const std::string &email = question["email"].text(), &password = question["password"].text();
    const Account* known = find(email);
    // Stores the account under its own id and replaces one that is there already. The reference
    // stays good while other accounts come and go, as a map does not move its entries.
    const auto add = [this](Account account) -> const Account& {
        return accounts.insert_or_assign(account.id, account).first->second;
    };
    if (operation == "accounts:signUp") {
        if (email.empty() || password.empty()) return refuse(email.empty() ? "MISSING_EMAIL" : "MISSING_PASSWORD");
        return known ? refuse("EMAIL_EXISTS") : signIn(add({.id = chance(20), .email = email, .password = password}));
    }
    if (operation == "accounts:signInWithPassword") {
        if (!known) return refuse("EMAIL_NOT_FOUND");
        return known->password == password ? signIn(*known) : refuse("INVALID_PASSWORD");
    }
    if (operation == "accounts:signInWithEmailLink") {
        const Mail* sent = lastMail(email);
        if (!sent || sent->oobCode != question["oobCode"].text()) return refuse("INVALID_OOB_CODE");
        // This makes the code work once. It comes after the comparison because the erased mail is
        // what `sent` points to.
        mails.erase(email);
        // A copy is changed and stored again, since find gives read-only access. An unknown
        // address gets a new account without a password, and the answer reports it as new.
        Account account = known ? *known : Account{.id = chance(20), .email = email};
        account.isEmailVerified = true;
        return signIn(add(account), !known);
    }
    if (operation == "accounts:signInWithCustomToken") {
        // The token is itself JSON text: {"uid":"a1"} signs in a1. An id not yet in the book gets
        // an account without an address.
        const std::optional<Json> token = Json::parse(question["token"].text());
        const std::string id = token ? (*token)["uid"].text() : "";
        if (id.empty()) return refuse("INVALID_CUSTOM_TOKEN");
        return signIn(accounts.contains(id) ? accounts.at(id) : add({.id = id}));
    }
    if (operation == "accounts:lookup") {
        const Account* account = whose(question["idToken"].text());
        if (!account) return refuse("INVALID_ID_TOKEN");
        return say({{"users", Json::List{Json::Map{{"localId", account->id},
                                                   {"email", account->email},
                                                   {"emailVerified", account->isEmailVerified}}}}});
    }
    if (operation == "token") {
        const Account* account = whose(question["refreshToken"].text());
        if (!account) return refuse("INVALID_REFRESH_TOKEN");
        // The refresh token goes back as it came and keeps working; just the id token is new.
        return say({{"id_token", tokenFor(*account)},
                    {"refresh_token", question["refreshToken"]},
                    {"expires_in", "3600"},
                    {"user_id", account->id}});
    }
    return refuse("OPERATION_NOT_ALLOWED");
}

// Both tokens are new at each sign-in. Those given out earlier stay in the map and keep working.
WebServer::Answer AccountBook::signIn(const Account& account, bool isNew) {
    Json::Map answer = {{"localId", account.id},
                        {"email", account.email},
                        {"idToken", tokenFor(account)},
                        {"refreshToken", tokenFor(account)},
                        {"expiresIn", "3600"}};
    if (tellsWhoIsNew) answer.emplace_back("isNewUser", isNew);
    return say(std::move(answer));
}

// A token keeps the id and not a pointer to the account, so it can outlive the account without
// dangling.
std::string AccountBook::tokenFor(const Account& account) {
    return tokens.emplace(chance(40), account.id).first->first;
}

const AccountBook::Account& AccountBook::add(const std::string& email) {
    const std::string id = chance(20);
    return accounts.insert_or_assign(id, Account{.id = id, .email = email}).first->second;
}

// Goes through all accounts, since the map is ordered by id. An empty address finds nothing;
// otherwise it would match the accounts made from custom tokens, which have none.
const AccountBook::Account* AccountBook::find(std::string_view email) const {
    const auto found = std::ranges::find_if(
        accounts, [&](const auto& entry) { return !email.empty() && entry.second.email == email; });
    return found == accounts.end() ? nullptr : &found->second;
}

// After remove, the tokens of an account are still in the map but lead to nobody, unless an
// account with the same id is made again.
const AccountBook::Account* AccountBook::whose(std::string_view token) const {
    const auto owner = tokens.find(token);
    if (owner == tokens.end()) return nullptr;
    const auto found = accounts.find(owner->second);
    return found == accounts.end() ? nullptr : &found->second;
}

bool AccountBook::remove(std::string_view id) { return accounts.erase(std::string(id)) > 0; }

const AccountBook::Mail& AccountBook::mail(const std::string& email, std::string_view actionLink) {
    // The count runs over all addresses: mails to A, B and A again carry 1, 2 and 3, and the third
    // replaces the first, whose code is then refused.
    Mail sent{.oobCode = std::to_string(++mailCount)};
    sent.link = fmt::format("{}?mode=signIn&apiKey=stand-in&oobCode={}", actionLink, sent.oobCode);
    return mails.insert_or_assign(email, std::move(sent)).first->second;
}

const AccountBook::Mail* AccountBook::lastMail(std::string_view email) const {
    const auto found = mails.find(email);
    return found == mails.end() ? nullptr : &found->second;
}
