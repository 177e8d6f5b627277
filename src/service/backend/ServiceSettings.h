// Where the games service lives: content/data/services.xml, or the file that --service names for one run. Secrets come
// from a file outside the repository, which the build is configured with (cmake -DSERVICE_SECRETS=FILE); it looks the
// same and adds to the game's own.
//
// A setting that is missing disables its feature and nothing else. Each record here is an element of the file, each
// field an attribute; a new setting is one more field.
#pragma once

#include <filesystem>
#include <string>

#include "service/backend/CorvellPlusSystemOptions.h"

struct ServiceSettings {
    static const ServiceSettings& get();              // read at the first call
    static void useFile(std::filesystem::path file);  // from now on; empty: the game's own again

    bool isDevelopment = false;  // each event is logged in one line

    std::string protectedAccounts;  // addresses of accounts for trials, which nobody may delete: "a@b.c, d@e.f"

    CorvellPlusSystemOptions game;
    FirebaseAppOptions project;

    // Of the project's servers. In its place, {project} stands for the project's id.
    struct Addresses {
        std::string accounts = "https://identitytoolkit.googleapis.com/v1";
        std::string tokens = "https://securetoken.googleapis.com/v1";
        std::string functions = "https://us-central1-{project}.cloudfunctions.net";
        std::string installations = "https://firebaseinstallations.googleapis.com/v1";
        std::string remoteValues = "https://firebaseremoteconfig.googleapis.com/v1";
        std::string time;  // answers with the milliseconds since 1970

        void fields(auto& f) {
            f("accounts", accounts);
            f("tokens", tokens);
            f("functions", functions);
            f("installations", installations);
            f("remoteValues", remoteValues);
            f("time", time);
        }
    } addresses;

    // One without an address hides its button.
    struct Links {
        std::string agreement, privacy, webPage, supportEmail;
        std::string invitation, invitationId;                              // the page that friends are sent to
        std::string hubAndroidPackageName, hubIosPackageName, hubStoreId;  // the service's own app

        void fields(auto& f) {
            f("agreement", agreement);
            f("privacy", privacy);
            f("webPage", webPage);
            f("supportEmail", supportEmail);
            f("invitation", invitation);
            f("invitationId", invitationId);
            f("hubAndroidPackageName", hubAndroidPackageName);
            f("hubIosPackageName", hubIosPackageName);
            f("hubStoreId", hubStoreId);
        }
    } links;

    // The server for friends and profiles.
    struct Social {
        std::string address, key;
        std::string trialPlayers;  // two ids, "a, b", which the developers' menu makes friends of each other

        void fields(auto& f) {
            f("address", address);
            f("key", key);
            f("trialPlayers", trialPlayers);
        }
    } social;

    struct Secrets {
        std::string customTokenPassword, pushPassword, countrySecret;
        std::string credentialsKey;  // 16 bytes, written as hex

        void fields(auto& f) {
            f("customTokenPassword", customTokenPassword);
            f("pushPassword", pushPassword);
            f("countrySecret", countrySecret);
            f("credentialsKey", credentialsKey);
        }
    } secrets;

    void fields(auto& f) {
        f("isDevelopment", isDevelopment);
        f("protectedAccounts", protectedAccounts);
        f("game", game);
        f("project", project);
        f("addresses", addresses);
        f("links", links);
        f("social", social);
        f("secrets", secrets);
    }
};
