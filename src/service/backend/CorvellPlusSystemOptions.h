// How this game introduces itself to the service: the element <game> of content/data/services.xml. The names are those
// that all of the maker's games use.
#pragma once

#include <string>
#include <string_view>

// Clips for the start of the game, one for each shape of the screen; phones that fold have more.
struct SplashScreenSetup {
    std::string videoPortrait, videoLandscape, videoPortraitFoldz, videoPortrailUnfoldz, videoLandscapeFoldz,
        videoLandscapeUnfoldz;

    void fields(auto& f) {
        f("videoPortrait", videoPortrait);
        f("videoLandscape", videoLandscape);
        f("videoPortraitFoldz", videoPortraitFoldz);
        f("videoPortrailUnfoldz", videoPortrailUnfoldz);
        f("videoLandscapeFoldz", videoLandscapeFoldz);
        f("videoLandscapeUnfoldz", videoLandscapeUnfoldz);
    }
};

// A project of the back end; where there is no common key or id, those of the platform hold.
struct FirebaseAppOptions {
    std::string apiKey, apiKeyAndroid, apiKeyiOS, appId, appIdAndroid, appIdIos, databaseUrl, messageSenderId,
        projectId, storageBucket;

    const std::string& ApiKey() const { return apiKey.empty() ? apiKeyAndroid : apiKey; }
    const std::string& AppId() const { return appId.empty() ? appIdAndroid : appId; }
    const std::string& DatabaseUrl() const { return databaseUrl; }
    const std::string& MessageSenderId() const { return messageSenderId; }
    const std::string& ProjectId() const { return projectId; }
    const std::string& StorageBucket() const { return storageBucket; }

    void fields(auto& f) {
        f("apiKey", apiKey);
        f("apiKeyAndroid", apiKeyAndroid);
        f("apiKeyiOS", apiKeyiOS);
        f("appId", appId);
        f("appIdAndroid", appIdAndroid);
        f("appIdIos", appIdIos);
        f("databaseUrl", databaseUrl);
        f("messageSenderId", messageSenderId);
        f("projectId", projectId);
        f("storageBucket", storageBucket);
    }
};

class CorvellPlusSystemOptions {
public:
    static const CorvellPlusSystemOptions& Instance();  // read with the other settings, once

    bool Loaded() const { return loaded; }  // false: nobody says anything of the game, and all is empty
    const ::SplashScreenSetup& SplashScreenSetup() const { return splashScreenSetup; }
    const ::FirebaseAppOptions& FirebaseAppOptions() const { return firebaseAppOptions; }
    bool IsPortrait() const { return isPortrait; }
    const std::string& GameName() const { return gameName; }        // in lower case, without spaces
    const std::string& ActionLink() const { return actionLink; }    // leads from an e-mail into this game
    const std::string& SupportLink() const { return supportLink; }  // the answers to common questions
    const std::string& AndroidPackageName() const { return androidPackageName; }
    const std::string& IosPackageName() const { return iosPackageName; }
    bool IsRegistrationApp() const { return gameName == "cvplus"; }  // the service's own app, no game

    void plainFields(auto& f) {
        f("gameName", gameName);
        f("isPortrait", isPortrait);
        f("actionLink", actionLink);
        f("supportLink", supportLink);
        f("androidPackageName", androidPackageName);
        f("iosPackageName", iosPackageName);
    }
    void fields(auto& f) {
        loaded = true;
        plainFields(f);
        f("splashScreenSetup", splashScreenSetup);
        f("firebaseAppOptions", firebaseAppOptions);
    }

private:
    bool loaded = false, isPortrait = false;
    std::string gameName, actionLink, supportLink, androidPackageName, iosPackageName;
    ::SplashScreenSetup splashScreenSetup;
    ::FirebaseAppOptions firebaseAppOptions;  // another project, for trials on one's own machine
};

// The same as a part of corvellPlusSystem. Games from before the file have them in fields of that component, which
// serve as long as there are no others; each use says so.
class ServiceOptions {
public:
    const ::SplashScreenSetup& SplashScreenSetup() const { return current("splashScreenSetup").SplashScreenSetup(); }
    bool IsGamePortrait() const { return current("isGamePortrait").IsPortrait(); }
    const std::string& GameName() const { return current("gameName").GameName(); }
    const std::string& ActionLink() const { return current("actionLink").ActionLink(); }
    const std::string& SupportLink() const { return current("supportLink").SupportLink(); }
    const std::string& AndroidPackageName() const { return current("androidPackageName").AndroidPackageName(); }
    const std::string& IosPackageName() const { return current("iosPackageName").IosPackageName(); }
    static bool IsRegistrationApp();
    const FirebaseAppOptions& FirebaseAppOptionsSetup() const { return current("").FirebaseAppOptions(); }  // for hosts

protected:
    CorvellPlusSystemOptions ownOptions;  // for the component's fields()

private:
    const CorvellPlusSystemOptions& current(std::string_view option) const;
};
