/*
 * Owns the roles, hands them out by reference, and turns the application's lifecycle events into
 * calls on the roles, the session and the device. The constructor only builds the roles. The view,
 * the session, the device callbacks and the first scene follow in onLaunch(), in an order in which
 * later steps use the earlier ones. The handlers for background, foreground and termination assume
 * that the launch has succeeded, because they use mainApp_ without checking it. They also maintain
 * the clean exit flag, which is false only while the app runs in the foreground.
 */
#include "controller/game_controller.h"

#include "controller/all_roles.h"
#include "controller/base/clean_exit.h"
#include "controller/entry/launch_settings.h"
#include "controller/screens/screen_factory.h"
#include "controller/session_relay.h"
#include "engine/desktop/window.h"
#include "engine/scene/director.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "platform/text/md5.h"
#include "sdk/singular_handler.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

using engine::director;

// Set by the constructor and cleared by the destructor. controller() dereferences it without a
// check, so call that only while the instance exists.
GameController* GameController::single = nullptr;

namespace {

// Returns false if there is no window to draw in. onLaunch() then stops before it has created a
// session or set a callback.
bool prepareView() {
    if (!director().view()) director().setView(engine::openWindow("My Game"));
    engine::View* view = director().view();
    if (!view) return false;
    view->keepScreenOn(true);

    constexpr engine::Size kDesign{640, 960};
    const engine::Size frame = view->frameSize();
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "YARVEL QUIZ",
                                        "Design Res Size : W : %f :: H : %f \nFrame Size : W : %f :: H : %f",
                                        kDesign.width, kDesign.height, frame.width, frame.height);
    // Compares the two aspect ratios by cross-multiplication, which needs no division. A frame of
    // 1080 x 1920 gives 1920 * 640 = 1228800 > 1080 * 960 = 1036800, so it is taller than the
    // design and the width is fixed. A frame of 1536 x 2048 gives 1310720 < 1474560, so the height
    // is fixed. Equal ratios also fix the height.
    const bool isTaller = frame.height * kDesign.width > frame.width * kDesign.height;
    director().setDesignResolution(kDesign,
                                   isTaller ? engine::Director::FixedSide::Width : engine::Director::FixedSide::Height);
    return true;
}

// Sends a hash of the device's id instead of the id, which is the guest's password.
void startAttribution() {
    // The prefix is part of the hashed text, so changing it would give every device a different
    // hash.
    const std::string deviceHash = quobi::md5("attribution " + g_mainApp->GetDeviceId());
    quobi::SingularHandler::getInstance()->startSession(quobi::deploymentConfig().text("keys", "attribution"),
                                                        quobi::deploymentConfig().text("keys", "attribution_secret"),
                                                        deviceHash);
}

}  // namespace

// The roles are built before `single` is set. So the constructor of a role must not call
// controller(), which would dereference a null pointer.
GameController::GameController(ScreenFactory screens)
    : controllerRoles_(std::make_unique<roles::AllRoles>(std::move(screens))) {
    single = this;
}

// The accessors return references into the one AllRoles object. The pointer to it is const, so the
// references stay valid until the controller is destroyed. The accessors are defined here because
// the header only declares AllRoles and cannot look inside it.
roles::CurrentScreen& GameController::screen() { return controllerRoles_->screen; }
roles::CurrentTable& GameController::table() { return controllerRoles_->table; }
roles::OwnPlayer& GameController::me() { return controllerRoles_->me; }
roles::GameConfig& GameController::config() { return controllerRoles_->config; }
roles::Analytics& GameController::analytics() { return controllerRoles_->analytics; }
roles::Banners& GameController::banners() { return controllerRoles_->banners; }
roles::Dialogs& GameController::dialogs() { return controllerRoles_->dialogs; }
roles::Panels& GameController::panels() { return controllerRoles_->panels; }
roles::PopUpQueue& GameController::popUpQueue() { return controllerRoles_->popUpQueue; }
roles::PlayerPictures& GameController::playerPictures() { return controllerRoles_->playerPictures; }
roles::FactAndLegendFiles& GameController::factAndLegendFiles() { return controllerRoles_->factAndLegendFiles; }
roles::NativeAds& GameController::nativeAds() { return controllerRoles_->nativeAds; }
roles::TournamentContent& GameController::tournamentContent() { return controllerRoles_->tournamentContent; }
roles::QuestionMedia& GameController::questionMedia() { return controllerRoles_->questionMedia; }
roles::Wallet& GameController::wallet() { return controllerRoles_->wallet; }
roles::Store& GameController::store() { return controllerRoles_->store; }
roles::Inventory& GameController::inventory() { return controllerRoles_->inventory; }
roles::Achievements& GameController::achievements() { return controllerRoles_->achievements; }
roles::Ads& GameController::ads() { return controllerRoles_->ads; }
roles::AdminMessages& GameController::adminMessages() { return controllerRoles_->adminMessages; }
roles::Friends& GameController::friends() { return controllerRoles_->friends; }
roles::Leaderboards& GameController::leaderboards() { return controllerRoles_->leaderboards; }
roles::HeadToHead& GameController::headToHead() { return controllerRoles_->headToHead; }
roles::Chat& GameController::chat() { return controllerRoles_->chat; }
roles::Sharing& GameController::sharing() { return controllerRoles_->sharing; }
roles::NearbyPartyDiscovery& GameController::nearbyPartyDiscovery() { return controllerRoles_->nearbyPartyDiscovery; }
roles::SignIn& GameController::signIn() { return controllerRoles_->signIn; }
roles::Navigation& GameController::navigation() { return controllerRoles_->navigation; }
roles::Profiles& GameController::profiles() { return controllerRoles_->profiles; }
roles::Invitations& GameController::invitations() { return controllerRoles_->invitations; }
roles::SeatManager& GameController::seatManager() { return controllerRoles_->seatManager; }
roles::Party& GameController::party() { return controllerRoles_->party; }
roles::Questions& GameController::questions() { return controllerRoles_->questions; }
roles::Tournaments& GameController::tournaments() { return controllerRoles_->tournaments; }
roles::AccountDeletion& GameController::accountDeletion() { return controllerRoles_->accountDeletion; }
roles::DeepLinks& GameController::deepLinks() { return controllerRoles_->deepLinks; }
roles::ConfigLoader& GameController::configLoader() { return controllerRoles_->configLoader; }

// Clears the current game first, while the session and all roles still exist. After this body, the
// members are destroyed in reverse order of declaration: the main app, then the relay, then the
// roles.
GameController::~GameController() {
    controllerRoles_->table.clearCurrentGame();
    // The callback captures `this`, so it must not outlive the controller. If mainApp_ is null,
    // the launch did not reach addDeviceListeners(), and there is no callback to remove.
    if (mainApp_) quobi::DeviceHelper::getInstance()->m_deepIntegrationCallback = nullptr;
    single = nullptr;
}

// The session comes before the attribution, which reads the device's id from the main app. The
// splash scene comes after the listeners, because its network report starts the login, and by then
// everything must be connected.
bool GameController::onLaunch() {
    if (!prepareView()) return false;
    startSession();
    prepareSettingsForLaunch();
    startAttribution();
    addDeviceListeners();
    engine::showScene(controllerRoles_->screen.factory().makeSplashScene());
    // From here on, the flag stays false until the app goes to the background or terminates. If
    // the app crashes in the foreground, the next launch therefore still finds false.
    saveCleanExitFlag(false, "set value false didfinish");
    return true;
}

// Does not log in. The login starts when the splash screen reports the state of the network.
void GameController::startSession() {
    // The relay needs a reference to the main app, so the app is created first. It is started
    // last, when the relay already exists.
    mainApp_ = std::make_unique<CMainApp>();
    sessionRelay_ = std::make_unique<roles::SessionRelay>(*this, *mainApp_);
    mainApp_->StartApp();
}

// Connects the callbacks of the device. They also receive a link that has started the app: the device posts the link to
// the main thread, which handles it after the launch.
void GameController::addDeviceListeners() {
    quobi::DeviceHelper::getInstance()->m_deepIntegrationCallback = [this](const auto& link) {
        controllerRoles_->deepLinks.onDataFromDeepIntegrationReceived(link);
    };
    controllerRoles_->sharing.listenForShareResults();
    controllerRoles_->nativeAds.listenForNativeAds();
    controllerRoles_->ads.InitTapjoy();
    controllerRoles_->ads.InitAdMob();
}

void GameController::onEnterBackground() {
    const YarvelGame* game = controllerRoles_->table.currentGame();
    // Logs out while the questions or the result of a game are shown. Otherwise the countdown of the result would start
    // the next game.
    if (controllerRoles_->screen.runningPlay() || (game && isInPlay(game->getGameState())))
        mainApp_->DoLogoutMainApp(false);
    // The system may end an app in the background without any further event, so the flag must be
    // true from now on.
    saveCleanExitFlag(true, "vaule set true  background");
    director().pause();
    controllerRoles_->analytics.pauseAllSounds(true);
}

// Undoes the steps of onEnterBackground(), then refreshes what may have changed in the meantime.
void GameController::onEnterForeground() {
    director().resume();
    controllerRoles_->analytics.pauseAllSounds(false);
    saveCleanExitFlag(false, "vaule set false  foreground");
    // The energy timer did not run in the background, so the server may have added energy since.
    controllerRoles_->inventory.askForNextEnergy();
    controllerRoles_->tournaments.rejoinTournamentAfterPause();
    // Runs at each return to the foreground, whether or not the player has shared anything.
    controllerRoles_->sharing.onShareClosed();
}

// Saves the flag first, so that it is already set if the process ends before the network steps are
// done.
void GameController::onApplicationWillTerminate() {
    saveCleanExitFlag(true, "vaule set true  will terminate");
    controllerRoles_->nearbyPartyDiscovery.nearbyActions(NEARBY_ACTIONS::StopPublish);
    controllerRoles_->nearbyPartyDiscovery.nearbyActions(NEARBY_ACTIONS::StopSubscribe);
    mainApp_->GetJabber().DisconnectAtExit();
}
