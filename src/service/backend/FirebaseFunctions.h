// Functions kept by Firebase.
#pragma once

#include "service/backend/Accounts.h"
#include "service/backend/Functions.h"

class FirebaseFunctions : public Functions {
public:
    // Functions know who is signed in to the accounts, which live as long as this.
    FirebaseFunctions(Component& component, Accounts& who) : owner(component), accounts(who) {}

    Task<Json> call(std::string_view name, Json::Map request) override;
    std::string address(std::string_view name) const override;

private:
    Routine call(TaskSource<Json> answer, std::string address, Json::Map request);

    Component& owner;
    Accounts& accounts;
};
