#include "controller/game_controller.h"

#include "controller/base/clean_exit.h"
#include "controller/entry/launch_settings.h"
#include "controller/plan.h"
#include "controller/screens/screen_factory.h"
#include "controller/session_relay.h"
#include "engine/desktop/window.h"
#include "engine/scene/director.h"
#include "platform/deployment.h"
#include "platform/device/device_helper.h"
#include "platform/text/md5.h"
#include "sdk/singular_handler.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

using engine::director;

GameController* GameController::single = nullptr;

namespace {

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
    const bool taller = frame.height * kDesign.width > frame.width * kDesign.height;
    director().setDesignResolution(kDesign, taller ? engine::Director::Fixed::Width : engine::Director::Fixed::Height);
    return true;
}

// Sends a hash of the device's id instead of the id, which is the guest's password.
void startAttribution() {
    const std::string device = quobi::md5("attribution " + g_mainApp->GetDeviceId());
    quobi::SingularHandler::getInstance()->startSession(quobi::deployment().text("keys", "attribution"),
                                                        quobi::deployment().text("keys", "attribution_secret"), device);
}

}  // namespace

GameController::GameController(ScreenFactory screens) : plan_(std::make_unique<roles::Plan>(std::move(screens))) {
    single = this;
}

roles::CurrentScreen& GameController::screen() { return plan_->screen; }
roles::CurrentTable& GameController::table() { return plan_->table; }
roles::OwnPlayer& GameController::me() { return plan_->me; }
roles::GameConfig& GameController::config() { return plan_->config; }
roles::Analytics& GameController::analytics() { return plan_->analytics; }
roles::Banners& GameController::banners() { return plan_->banners; }
roles::Dialogs& GameController::dialogs() { return plan_->dialogs; }
roles::Panels& GameController::panels() { return plan_->panels; }
roles::News& GameController::news() { return plan_->news; }
roles::Pictures& GameController::pictures() { return plan_->pictures; }
roles::ContentFiles& GameController::contentFiles() { return plan_->contentFiles; }
roles::NativeAds& GameController::nativeAds() { return plan_->nativeAds; }
roles::TournamentContent& GameController::tournamentContent() { return plan_->tournamentContent; }
roles::QuestionMedia& GameController::questionMedia() { return plan_->questionMedia; }
roles::Wallet& GameController::wallet() { return plan_->wallet; }
roles::Store& GameController::store() { return plan_->store; }
roles::Inventory& GameController::inventory() { return plan_->inventory; }
roles::Achievements& GameController::achievements() { return plan_->achievements; }
roles::Ads& GameController::ads() { return plan_->ads; }
roles::AdminMessages& GameController::adminMessages() { return plan_->adminMessages; }
roles::Friends& GameController::friends() { return plan_->friends; }
roles::Leaderboards& GameController::leaderboards() { return plan_->leaderboards; }
roles::HeadToHead& GameController::headToHead() { return plan_->headToHead; }
roles::Chat& GameController::chat() { return plan_->chat; }
roles::Sharing& GameController::sharing() { return plan_->sharing; }
roles::Nearby& GameController::nearby() { return plan_->nearby; }
roles::SignIn& GameController::signIn() { return plan_->signIn; }
roles::Navigation& GameController::navigation() { return plan_->navigation; }
roles::Profiles& GameController::profiles() { return plan_->profiles; }
roles::Invitations& GameController::invitations() { return plan_->invitations; }
roles::Joining& GameController::joining() { return plan_->joining; }
roles::Party& GameController::party() { return plan_->party; }
roles::Questions& GameController::questions() { return plan_->questions; }
roles::Tournaments& GameController::tournaments() { return plan_->tournaments; }
roles::AccountDeletion& GameController::accountDeletion() { return plan_->accountDeletion; }
roles::DeepLinks& GameController::deepLinks() { return plan_->deepLinks; }
roles::Configuring& GameController::configuring() { return plan_->configuring; }

GameController::~GameController() {
    plan_->table.clearCurrentGame();
    if (mainApp_) quobi::DeviceHelper::getInstance()->m_deepIntegrationCallback = nullptr;
    single = nullptr;
}

bool GameController::launched() {
    if (!prepareView()) return false;
    startSession();
    prepareSettingsForLaunch();
    startAttribution();
    listenToDevice();
    engine::showScene(plan_->screen.factory().splash());
    noteLeftCleanly(false, "set value false didfinish");
    return true;
}

// Does not log in. The login starts when the splash screen reports the state of the network.
void GameController::startSession() {
    mainApp_ = std::make_unique<CMainApp>();
    sessionRelay_ = std::make_unique<roles::SessionRelay>(*this, *mainApp_);
    mainApp_->StartApp();
}

// Connects the callbacks of the device. They also receive a link that has started the app: the device posts the link to
// the main thread, which handles it after the launch.
void GameController::listenToDevice() {
    quobi::DeviceHelper::getInstance()->m_deepIntegrationCallback = [this](const auto& link) {
        plan_->deepLinks.onDataFromDeepIntegrationReceived(link);
    };
    plan_->sharing.listenForShareResults();
    plan_->nativeAds.listenForNativeAds();
    plan_->ads.InitTapjoy();
    plan_->ads.InitAdMob();
}

void GameController::toBackground() {
    const YarvelGame* game = plan_->table.currentGame();
    // Logs out if a game is running, or if the lobby shows the result of a game. Otherwise the countdown of the result
    // would start the next game.
    if (plan_->screen.runningPlay() || (game && isInPlay(game->getGameState()))) mainApp_->DoLogoutMainApp(false);
    noteLeftCleanly(true, "vaule set true  background");
    director().pause();
    plan_->analytics.pauseAllSounds(true);
}

void GameController::toForeground() {
    director().resume();
    plan_->analytics.pauseAllSounds(false);
    noteLeftCleanly(false, "vaule set false  foreground");
    // The energy timer did not run in the background, so the server may have added energy since.
    plan_->inventory.askForNextEnergy();
    plan_->tournaments.catchUp();
    plan_->sharing.onShareClosed();
}

void GameController::onApplicationWillTerminate() {
    noteLeftCleanly(true, "vaule set true  will terminate");
    plan_->nearby.nearbyActions(NEARBY_ACTIONS::StopPublish);
    plan_->nearby.nearbyActions(NEARBY_ACTIONS::StopSubscribe);
    mainApp_->GetJabber().SayGoodbye();
}
