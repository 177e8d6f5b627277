// The game's side of the games service, under one name: the sum of its parts, each with a header of its own. Files that
// need one of them include that one where its operations are static.
//
// The maker's other games carry the same client. What is "for hosts", here and in the parts, is theirs to call: this
// game doesn't.
//
// There is one, on an object of its own in scene 0, and it stays when scenes change. The game knows it as
// PlayerService.
#pragma once

#include "engine/routines/Routine.h"
#include "platform/PlayerService.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/core/CloudFunctions.h"
#include "service/core/Country.h"
#include "service/core/EmailLinks.h"
#include "service/core/Feedback.h"
#include "service/core/GamesCatalogue.h"
#include "service/core/Links.h"
#include "service/core/Placements.h"
#include "service/core/PushNotifications.h"
#include "service/core/RemoteConfiguration.h"
#include "service/core/ScreenStack.h"
#include "service/core/ServiceBase.h"
#include "service/core/SignIn.h"
#include "service/core/SocialFacade.h"
#include "service/core/Translation.h"
#include "service/core/UtilManager.h"

class corvellPlusSystem : public ServiceBase,
                          public PlayerService,
                          public CloudFunctions,
                          public Country,
                          public EmailLinks,
                          public Feedback,
                          public GamesCatalogue,
                          public Links,
                          public Placements,
                          public PushNotifications,
                          public RemoteConfiguration,
                          public ScreenStack,
                          public ServiceAnalytics,
                          public SignIn,
                          public SocialFacade,
                          public Translation,
                          public UtilManager {
public:
    static corvellPlusSystem* Instance();  // none, with a warning, in a scene without the service

    // what the game calls
    bool OnPlacement(std::string_view placement) override { return Placements::OnPlacement(placement); }
    bool IsAnyScreenActive() const override { return ScreenStack::IsAnyScreenActive(); }
    int AddPlayedGames() override { return GamesCatalogue::AddPlayedGames(); }
    void SetProfileButtonActive(SceneObject* profileAnchor, SceneObject* inboxAnchor) override;

    // for hosts
    static std::string GetGameName();
    static std::string_view GetVersionNumber() { return serviceVersion; }
    static void MuteAudio();
    static void UnmuteAudio();

    // how far the start has come
    Event<> OnFirebaseInitialize;
    bool IsInit() const { return isChecked && IsInitVendorId(); }
    bool IsFirebaseInitialized() const { return isFirebaseReady; }

    static int GetRollingPlayedDay();  // days with at least one start

    void onCreate() override;
    void onStart() override;
    void onStep() override { openWaitingPopup(); }
    void onDestroy() override;
    void fields(Fields& f) override;

private:
    std::string valueFromAfar(std::string_view key) const override { return GetRemoteConfigString(key); }
    void tellGame(bool isOverlayActive) override { SDKOverlayActive(isOverlayActive); }

    Routine start();
    void initialiseFirebase();
    PlayerFacts playerFacts() const;  // for events and requests
    static void rememberInstallVersion();
    static void countPlayedDay();

    inline static Ref<corvellPlusSystem> theOne;

    bool isChecked = false, isFirebaseReady = false;
};

corvellPlusSystem& theService();  // for its screens, and parts that need much of it; others take serviceBase()
