#include "world/game_world.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cmath>
#include <future>
#include <optional>
#include <thread>

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/screens/screen_factory.h"
#include "engine/core/main_thread.h"
#include "engine/device/device_clock.h"
#include "engine/device/settings.h"
#include "engine/pictures/picture_loader.h"
#include "fresh_data_folder.h"
#include "java/plugin_manager.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "platform/text/amount_formatter.h"
#include "platform/web/web_manager.h"
#include "practice/server.h"
#include "session/jabber.h"
#include "session/main_app.h"
#include "support/step_until.h"
#include "talk/clock.h"
#include "world/fake_screens.h"
#include "world/other_threads.h"

namespace {

constexpr float kFrame = 1.0f / 30;
constexpr int kFramesBetweenSettling = 6;

practice::GameOptions withStartTime(practice::GameOptions options) {
    if (options.unix_start_time == 0) options.unix_start_time = engine::unixTime();
    return options;
}

// Formats an amount as the device does, for example "12,500".
std::string formatWithCommas(const std::string& digits) {
    std::string text = digits;
    const int first = text.starts_with('-') ? 1 : 0;
    for (int place = static_cast<int>(text.size()) - 3; place > first; place -= 3) text.insert(place, ",");
    return text;
}

using LoginState = buzz::XmppEngine::State;

// Returns the state of the current login, or nothing if no login is in progress.
std::optional<LoginState> loginState() {
    if (!CJabber::isJabberInitialised() || !CJabber::getInstance()->IsLoggingIn()) return std::nullopt;
    return CJabber::getInstance()->GetJabberState();
}

// Waits until the session's thread has processed its queue. The session replies to the server's pings as soon as it
// reads them, before its queued tasks. So this queues a task twice: the first one runs after the tasks that are waiting
// now, and the second one after the tasks that those have woken.
void waitForSessionThread() {
    for (int turn = 0; turn < 2 && CJabber::isJabberInitialised(); ++turn) {
        auto mark = std::make_shared<std::promise<void>>();
        const std::future<void> passed = mark->get_future();  // The future is also ready if the task is discarded.
        CJabber::getInstance()->StartNotifierTask([mark = std::move(mark)] { mark->set_value(); });
        passed.wait_for(std::chrono::seconds(10));
    }
}

bool isFrameNeeded() {
    const engine::Director& director = engine::director();
    return !director.isPaused() && !director.hasProgramEnded() &&
           (engine::hasPostedFunctions() || director.hasPendingScene());
}

// Waits for pictures that another thread is loading. That takes real time, but no game time.
void waitForPictures() {
    while (engine::PictureLoader::hasPendingRequests() && !engine::hasPostedFunctions()) {
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
}

}  // namespace

struct GameWorld::Components {
    explicit Components(const practice::GameOptions& options) : gameServer(xmppServer, withStartTime(options)) {}

    const FreshDataFolder folder;
    engine::TestClock deviceClock;
    talk_base::ManualClock sessionClock;
    double millisecondRemainder = 0;  // The session's clock counts only whole milliseconds.
    std::optional<LoginState> stuckLoginState;
    bool isSettling = false;  // No frame runs while settling, because it could send a request that nobody waits for.
    std::function<void(const std::function<void()>&)> frameWrapper;
    practice::Server xmppServer;
    practice::GameServer gameServer;
    FakeScreens screens;
    std::optional<OtherThreads> otherThreads;  // set only in lockstep
    std::optional<engine::TestStage> stage;
    std::optional<GameController> game;
};

GameWorld::GameWorld(Options options)
    : options_(std::move(options)), components_(std::make_unique<Components>(options_.serverOptions)) {
    for (const auto& value : gameServer().deployment())
        quobi::deploymentConfig().set(value.section, value.name, value.value);
    if (options_.lockstep) components_->otherThreads.emplace();
    xmppServer().setTaskWhileWaiting([this] {
        if (!components_->isSettling) runFrame();
    });
    boot();
}

GameWorld::~GameWorld() { shutDown(); }

void GameWorld::boot() {
    components_->stage.emplace(options_.makeView ? options_.makeView()
                                                 : std::make_unique<engine::HeadlessView>(engine::Size{640, 960}));
    quobi::DeviceHelper::destruct();
    quobi::WebManager::destruct();
    engine::unloadPlugin("AddTapjoy");  // The plug-in would keep the key of a previous GameWorld.
    setAmountFormatter(formatWithCommas);
    setNetwork(true);
    components_->stuckLoginState.reset();
    components_->game.emplace(options_.makeScreens ? options_.makeScreens() : screens().makeScreenFactory());
}

// Destroys the stage before the game, because the scenes call the controller when they leave.
void GameWorld::shutDown() {
    components_->stage.reset();
    components_->game.reset();
    setAmountFormatter(nullptr);
    quobi::WebManager::destruct();
    quobi::DeviceHelper::destruct();
    while (engine::hasPostedFunctions()) engine::takePostedFunctions();
}

GameController& GameWorld::game() { return *components_->game; }
CJabber& GameWorld::session() { return *CJabber::getInstance(); }
engine::TestStage& GameWorld::stage() { return *components_->stage; }
FakeScreens& GameWorld::screens() { return components_->screens; }
practice::GameServer& GameWorld::gameServer() { return components_->gameServer; }
practice::Server& GameWorld::xmppServer() { return components_->xmppServer; }

void GameWorld::setFrameWrapper(std::function<void(const std::function<void()>&)> wrapper) {
    components_->frameWrapper = std::move(wrapper);
}

void GameWorld::runFrame(float seconds) {
    const auto frame = [&] { stage().step(seconds); };
    waitForOtherThreads();
    components_->frameWrapper ? components_->frameWrapper(frame) : frame();
    waitForOtherThreads();
}

void GameWorld::waitForOtherThreads() {
    if (components_->otherThreads) components_->otherThreads->waitUntilIdle();
}

void GameWorld::start() {
    ASSERT_TRUE(waitUntil([this] { return game().me().isLoggedIn(); })) << "the player did not log in";
    ASSERT_TRUE(runUntil([this] { return game().screen().runningLobby() != nullptr; })) << "the lobby did not open";
    processUntilIdle();
}

void GameWorld::logInWithFacebook() {
    setNetwork(false);
    step();
    engine::settings().setText(keys::kLogin, keys::kFacebook);
    g_mainApp->GetJabber().LoginFacebook("fb_1001", "token");
    setNetwork(true);
}

void GameWorld::restart() {
    shutDown();
    screens().clearRecords();
    boot();
}

void GameWorld::setNetwork(bool online) { quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(online); }

void GameWorld::processUntilIdle() {
    constexpr int kMostRounds = 200;
    for (int round = 0; round < kMostRounds; ++round) {
        runFrame();
        if (!options_.lockstep) waitForServer();
        waitForPictures();
        if (!isFrameNeeded()) return;
    }
    ADD_FAILURE() << "the game did not become idle";
}

void GameWorld::waitForServer() {
    waitForLogin();
    waitForSessionThread();
    components_->isSettling = true;
    gameServer().waitUntilIdle();
    components_->isSettling = false;
    waitForSessionThread();
}

// Waits for the login, but at most two real seconds, and not again while the login stays in the same state. A login
// without a reply ends only by its timeout, for which game time must pass.
void GameWorld::waitForLogin() {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    while (!isFrameNeeded()) {
        const auto state = loginState();
        if (state == components_->stuckLoginState) return;
        components_->stuckLoginState = std::chrono::steady_clock::now() > end ? state : std::nullopt;
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
}

bool GameWorld::waitUntil(const Condition& condition) {
    if (options_.lockstep) {
        processUntilIdle();
        return condition();
    }
    return stepUntil(condition, [this] { runFrame(); });
}

void GameWorld::step(float seconds) {
    if (seconds > 0) advanceClocks(seconds);
    runFrame(seconds);
}

void GameWorld::advanceClocks(float seconds) {
    waitForOtherThreads();
    components_->deviceClock.advance(seconds);
    double whole = 0;
    components_->millisecondRemainder = std::modf(components_->millisecondRemainder + seconds * 1000.0, &whole);
    components_->sessionClock.Advance(static_cast<std::uint64_t>(whole));
    waitForOtherThreads();
    gameServer().advanceClock(seconds);
}

void GameWorld::run(float seconds) {
    (void)runUntil([] { return false; }, seconds);
}

bool GameWorld::runUntil(const Condition& condition, float maxSeconds) {
    const long frames = std::lround(maxSeconds / kFrame);
    for (long frame = 0; frame < frames; ++frame) {
        if (frame % kFramesBetweenSettling == 0) processUntilIdle();
        if (condition()) return true;
        step(kFrame);
    }
    processUntilIdle();
    return condition();
}
