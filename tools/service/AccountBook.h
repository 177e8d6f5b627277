// The accounts of the stand-in service, and the codes that it mails. It knows them as long as it runs.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/resources/Json.h"
#include "service/WebServer.h"

class AccountBook {
public:
    struct Account {
        std::string id, email, password;
        bool isEmailVerified = false;
    };

    // Code and link sign in, either of them once. Touch lists know them beforehand.
    struct Mail {
        std::string code = "KEEP";
        std::string link;
        std::string oobCode;  // in the link: 1 in the first mail, then 2 ...
    };

    bool tellsWhoIsNew = true;  // to whoever signs in

    // "accounts:signUp" and its like, and "token".
    WebServer::Answer answer(std::string_view operation, const Json& question);

    const Account& add(const std::string& email);
    const Account* find(std::string_view email) const;
    const Account* whose(std::string_view token) const;
    bool remove(std::string_view id);  // false: there is none

    const Mail& mail(const std::string& email, std::string_view actionLink);  // takes the place of the last one
    const Mail* lastMail(std::string_view email) const;

private:
    WebServer::Answer signIn(const Account& account, bool isNew = false);
    std::string tokenFor(const Account& account);

    std::map<std::string, Account, std::less<>> accounts;    // by id
    std::map<std::string, std::string, std::less<>> tokens;  // and the id of whoever they belong to
    std::map<std::string, Mail, std::less<>> mails;          // by address
    int mailCount = 0;
};
