#include "controller/game_controller.h"

#include "controller/base/clean_exit.h"
#include "controller/entry/launch_settings.h"
#include "controller/flow/scene_manager.h"
#include "controller/screens/screen_factory.h"
#include "controller/session_relay.h"
#include "engine/desktop/window.h"
#include "engine/scene/director.h"
#include "platform/deployment.h"
#include "platform/device/device_helper.h"
#include "platform/text/md5.h"
#include "platform/threads/background_runner.h"
#include "sdk/singular_handler.h"
#include "session/main_app.h"

using engine::director;

GameController* GameController::single = nullptr;

namespace {

roles::Basics basicsOf(GameController& game) { return {game, game, game, game, game, game, game}; }

bool prepareView() {
    if (!director().view()) director().setView(engine::openWindow("My Game"));
    engine::View* view = director().view();
    if (!view) return false;
    view->keepScreenOn(true);

    constexpr engine::Size kDesign{640, 960};
    const engine::Size frame = view->frameSize();
    quobi::Log::getInstance()->writeLog(4, "YARVEL QUIZ",
                                        "Design Res Size : W : %f :: H : %f \nFrame Size : W : %f :: H : %f",
                                        kDesign.width, kDesign.height, frame.width, frame.height);
    const bool taller = frame.height * kDesign.width > frame.width * kDesign.height;
    director().setDesignResolution(kDesign, taller ? engine::Director::Fixed::Width : engine::Director::Fixed::Height);
    return true;
}

// The device's id is the guest's password, so the service gets only something that is made of it.
void startAttribution() {
    const std::string device = quobi::md5("attribution " + g_mainApp->GetDeviceId());
    quobi::SingularHandler::getInstance()->startSession(quobi::deployment().text("keys", "attribution"),
                                                        quobi::deployment().text("keys", "attribution_secret"), device);
}

}  // namespace

// Each `*this` stands for one of the roles before the one that is being made.
GameController::GameController(ScreenFactory screens)
    : CurrentScreen(std::move(screens)),
      Banners(static_cast<CurrentScreen&>(*this)),
      Dialogs(*this, *this, *this),
      Panels(*this, *this, *this),
      Pictures(basicsOf(*this)),
      ContentFiles(basicsOf(*this)),
      NativeAds(basicsOf(*this)),
      TournamentContent(basicsOf(*this)),
      QuestionMedia(basicsOf(*this)),
      Wallet(basicsOf(*this)),
      Store(basicsOf(*this)),
      Inventory(basicsOf(*this), *this, *this),
      Achievements(basicsOf(*this)),
      Ads(basicsOf(*this)),
      AdminMessages(basicsOf(*this), *this),
      Friends(basicsOf(*this), *this),
      Leaderboards(basicsOf(*this), *this),
      HeadToHead(basicsOf(*this), *this, *this),
      Chat(basicsOf(*this)),
      Sharing(basicsOf(*this)),
      Nearby(basicsOf(*this)),
      SignIn(basicsOf(*this)),
      Navigation(basicsOf(*this), *this, *this, *this, *this),
      Profiles(basicsOf(*this), *this),
      Invitations(basicsOf(*this), *this),
      Joining(basicsOf(*this), *this, *this),
      Party(basicsOf(*this), *this, *this),
      Questions(basicsOf(*this), *this, *this),
      Tournaments(basicsOf(*this), *this, *this, *this, *this),
      TableEvents(basicsOf(*this), *this, *this, *this, *this, *this, *this, *this, *this, *this, *this),
      AccountDeletion(basicsOf(*this)),
      DeepLinks(basicsOf(*this), *this, *this, *this, *this, *this, *this, *this, *this, *this, *this),
      Configuring(basicsOf(*this), *this, *this, *this, *this, *this),
      Connection(basicsOf(*this), *this, *this, *this, *this, *this, *this, *this, *this) {
    single = this;
}

GameController::~GameController() {
    clearCurrentGame();
    if (mainApp_) quobi::DeviceHelper::getInstance()->m_deepIntegrationCallback = nullptr;
    single = nullptr;
}

bool GameController::launched() {
    if (!prepareView()) return false;
    startSession();
    prepareSettingsForLaunch();
    startAttribution();
    listenToDevice();
    SceneManager::getInstance()->runAScene(factory().splash());
    noteLeftCleanly(false, "set value false didfinish");
    return true;
}

// No login starts here: the splash reports the network's state, and that does it.
void GameController::startSession() {
    sessionRelay_ = std::make_unique<SessionRelay>(*this);
    mainApp_ = std::make_unique<CMainApp>(*sessionRelay_);
    mainApp_->showSpinner = factory().showSpinner;
    mainApp_->hideSpinner = factory().hideSpinner;
    mainApp_->StartApp();
}

// A link that has opened the game is posted, and so arrives after the launch.
void GameController::listenToDevice() {
    quobi::DeviceHelper::getInstance()->m_deepIntegrationCallback = [this](const auto& link) {
        onDataFromDeepIntegrationReceived(link);
    };
    listenForShareResults();
    listenForNativeAds();
    InitTapjoy();
    InitAdMob();
}

void GameController::toBackground() {
    if (runningPlay()) mainApp_->DoLogoutMainApp(false);
    noteLeftCleanly(true, "vaule set true  background");
    director().pause();
    pauseAllSounds(true);
    quobi::BackgroundRunner::getInstance()->Start();
}

void GameController::toForeground() {
    quobi::BackgroundRunner::getInstance()->Stop();
    director().resume();
    pauseAllSounds(false);
    noteLeftCleanly(false, "vaule set false  foreground");
}
