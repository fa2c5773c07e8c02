#pragma once

#include <memory>

#include "engine/scene/application.h"

class CMainApp;
struct ScreenFactory;

namespace roles {
class AccountDeletion;
class Achievements;
class AdminMessages;
class Ads;
class Analytics;
class Banners;
class Chat;
class ConfigLoader;
class FactAndLegendFiles;
class CurrentScreen;
class CurrentTable;
class DeepLinks;
class Dialogs;
class Friends;
class GameConfig;
class HeadToHead;
class Inventory;
class Invitations;
class SeatManager;
class Leaderboards;
class NativeAds;
class Navigation;
class NearbyPartyDiscovery;
class PopUpQueue;
class OwnPlayer;
class Panels;
class Party;
class PlayerPictures;
class Profiles;
class QuestionMedia;
class Questions;
class SessionRelay;
class Sharing;
class SignIn;
class Store;
class TournamentContent;
class Tournaments;
class Wallet;
struct AllRoles;
}  // namespace roles

// The central object through which the screens use the rest of the game. It consists of roles, and each role does one
// part of the work. For example, controller().wallet().getMyEnergy() asks the role Wallet. A screen includes the
// headers of the roles that it calls. all_roles.h lists all roles and what each of them depends on.
//
// The entry point creates the only instance, which outlives every screen. Main thread only.
class GameController final : public engine::Application {
public:
    // Does not use the device or any file, because it runs while the library is being loaded.
    explicit GameController(ScreenFactory screens);
    ~GameController() override;

    static GameController* getDelegate() { return single; }

    // Roles in base/
    roles::CurrentScreen& screen();
    roles::CurrentTable& table();
    roles::OwnPlayer& me();
    roles::GameConfig& config();
    roles::Analytics& analytics();

    // Roles in overlays/
    roles::Banners& banners();
    roles::Dialogs& dialogs();
    roles::Panels& panels();
    roles::PopUpQueue& popUpQueue();

    // Roles in content/
    roles::PlayerPictures& playerPictures();
    roles::FactAndLegendFiles& factAndLegendFiles();
    roles::NativeAds& nativeAds();
    roles::TournamentContent& tournamentContent();
    roles::QuestionMedia& questionMedia();

    // Roles in economy/
    roles::Wallet& wallet();
    roles::Store& store();
    roles::Inventory& inventory();
    roles::Achievements& achievements();
    roles::Ads& ads();
    roles::AdminMessages& adminMessages();

    // Roles in social/
    roles::Friends& friends();
    roles::Leaderboards& leaderboards();
    roles::HeadToHead& headToHead();
    roles::Chat& chat();
    roles::Sharing& sharing();
    roles::NearbyPartyDiscovery& nearbyPartyDiscovery();

    // Roles in flow/
    roles::SignIn& signIn();
    roles::Navigation& navigation();

    // Roles in play/
    roles::Profiles& profiles();
    roles::Invitations& invitations();
    roles::SeatManager& seatManager();
    roles::Party& party();
    roles::Questions& questions();
    roles::Tournaments& tournaments();

    // Roles in entry/
    roles::AccountDeletion& accountDeletion();  // only for tests
    roles::DeepLinks& deepLinks();
    roles::ConfigLoader& configLoader();

    bool onLaunch() override;
    void onEnterBackground() override;
    void onEnterForeground() override;
    void onApplicationWillTerminate() override;

private:
    friend class roles::SessionRelay;

    void startSession();
    void addDeviceListeners();

    static GameController* single;

    const std::unique_ptr<roles::AllRoles> controllerRoles_;
    // Both are null before the application is launched.
    std::unique_ptr<roles::SessionRelay> sessionRelay_;
    std::unique_ptr<CMainApp> mainApp_;
};

inline GameController& controller() { return *GameController::getDelegate(); }
