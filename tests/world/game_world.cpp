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
#include "engine/pictures/picture_opener.h"
#include "fresh_data_folder.h"
#include "java/plugin_manager.h"
#include "platform/deployment.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "platform/text/amount_writer.h"
#include "platform/web/web_manager.h"
#include "practice/server.h"
#include "session/jabber.h"
#include "session/main_app.h"
#include "support/step_until.h"
#include "talk/clock.h"
#include "world/other_threads.h"
#include "world/stand_ins.h"

namespace {

constexpr float kFrame = 1.0f / 30;
constexpr int kFramesBetweenSettling = 6;

practice::GameOptions startingNow(practice::GameOptions options) {
    if (options.start_time == 0) options.start_time = engine::currentTime();
    return options;
}

// Formats an amount as the device does, for example "12,500".
std::string withCommas(const std::string& digits) {
    std::string text = digits;
    const int first = text.starts_with('-') ? 1 : 0;
    for (int place = static_cast<int>(text.size()) - 3; place > first; place -= 3) text.insert(place, ",");
    return text;
}

bool isLoginUnderWay() { return CJabber::isJabberInitialised() && CJabber::getInstance()->IsLoggingIn(); }

// Waits until the session's thread has processed its queue. The session replies to the server's pings as soon as it
// reads them, before its queued tasks. So this queues a task twice: the first one runs after the tasks that are waiting
// now, and the second one after the tasks that those have woken.
void awaitSessionThread() {
    for (int turn = 0; turn < 2 && CJabber::isJabberInitialised(); ++turn) {
        auto mark = std::make_shared<std::promise<void>>();
        const std::future<void> passed = mark->get_future();  // The future is also ready if the task is discarded.
        CJabber::getInstance()->StartNotifierTask([mark = std::move(mark)] { mark->set_value(); });
        passed.wait_for(std::chrono::seconds(10));
    }
}

bool isFrameNeeded() {
    const engine::Director& director = engine::director();
    return !director.isPaused() && !director.hasEnded() && (engine::isPostedWaiting() || director.isSceneWaiting());
}

// Waits for pictures that another thread is loading. That takes real time, but no game time.
void awaitPictures() {
    while (engine::PictureOpener::isAwaited() && !engine::isPostedWaiting()) {
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
}

}  // namespace

struct GameWorld::Parts {
    explicit Parts(const practice::GameOptions& options) : house(server, startingNow(options)) {}

    const FreshDataFolder folder;
    engine::TestClock deviceClock;
    talk_base::ManualClock sessionClock;
    double millisecondsOwed = 0;  // The session's clock counts only whole milliseconds.
    bool loginHangs = false;
    bool settling = false;  // No frame runs while settling, because it could send a request that nobody waits for.
    std::function<void(const std::function<void()>&)> aroundFrames;
    practice::Server server;
    practice::Game house;
    StandIns screens;
    std::optional<OtherThreads> otherThreads;  // set only in lockstep
    std::optional<engine::Stage> stage;
    std::optional<GameController> game;
};

GameWorld::GameWorld(Options options) : options_(std::move(options)), parts_(std::make_unique<Parts>(options_.house)) {
    for (const auto& value : house().deployment()) quobi::deployment().set(value.section, value.name, value.value);
    if (options_.lockstep) parts_->otherThreads.emplace();
    server().meanwhile([this] {
        if (!parts_->settling) makeFrame();
    });
    boot();
}

GameWorld::~GameWorld() { shutDown(); }

void GameWorld::boot() {
    parts_->stage.emplace(options_.view ? options_.view() : std::make_unique<engine::NoView>(engine::Size{640, 960}));
    quobi::DeviceHelper::destruct();
    quobi::WebManager::destruct();
    engine::unloadPlugin("AddTapjoy");  // The plug-in would keep the key of a previous GameWorld.
    setAmountWriter(withCommas);
    setNetwork(true);
    parts_->loginHangs = false;
    parts_->game.emplace(options_.screens ? options_.screens() : screens().factory());
}

// Destroys the stage before the game, because the scenes call the controller when they leave.
void GameWorld::shutDown() {
    parts_->stage.reset();
    parts_->game.reset();
    setAmountWriter(nullptr);
    quobi::WebManager::destruct();
    quobi::DeviceHelper::destruct();
    while (engine::isPostedWaiting()) engine::takePosted();
}

GameController& GameWorld::game() { return *parts_->game; }
CJabber& GameWorld::session() { return *CJabber::getInstance(); }
engine::Stage& GameWorld::stage() { return *parts_->stage; }
StandIns& GameWorld::screens() { return parts_->screens; }
practice::Game& GameWorld::house() { return parts_->house; }
practice::Server& GameWorld::server() { return parts_->server; }

void GameWorld::aroundFrames(std::function<void(const std::function<void()>&)> around) {
    parts_->aroundFrames = std::move(around);
}

void GameWorld::makeFrame(float seconds) {
    const auto frame = [&] { stage().step(seconds); };
    awaitOtherThreads();
    parts_->aroundFrames ? parts_->aroundFrames(frame) : frame();
    awaitOtherThreads();
}

void GameWorld::awaitOtherThreads() {
    if (parts_->otherThreads) parts_->otherThreads->awaitRest();
}

void GameWorld::start() {
    ASSERT_TRUE(until([this] { return game().me().isLoggedIn(); })) << "no login";
    ASSERT_TRUE(runUntil([this] { return game().screen().runningLobby() != nullptr; })) << "no lobby";
    settle();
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
    screens().forget();
    boot();
}

void GameWorld::setNetwork(bool online) { quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(online); }

void GameWorld::settle() {
    constexpr int kMostRounds = 200;
    for (int round = 0; round < kMostRounds; ++round) {
        makeFrame();
        if (!options_.lockstep) awaitLine();
        awaitPictures();
        if (!isFrameNeeded()) return;
    }
    ADD_FAILURE() << "the game does not come to rest";
}

void GameWorld::awaitLine() {
    awaitLogin();
    awaitSessionThread();
    parts_->settling = true;
    house().settle();
    parts_->settling = false;
    awaitSessionThread();
}

// Waits for the login, but at most one real second. A login without a reply ends only by its timeout, for which game
// time must pass. So this waits only once for each login.
void GameWorld::awaitLogin() {
    if (!isLoginUnderWay()) parts_->loginHangs = false;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
    while (!parts_->loginHangs && isLoginUnderWay() && !isFrameNeeded()) {
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        parts_->loginHangs = std::chrono::steady_clock::now() > end;
    }
}

bool GameWorld::until(const Condition& condition) {
    if (options_.lockstep) {
        settle();
        return condition();
    }
    return stepUntil(condition, [this] { makeFrame(); });
}

void GameWorld::step(float seconds) {
    if (seconds > 0) moveClocks(seconds);
    makeFrame(seconds);
}

void GameWorld::moveClocks(float seconds) {
    awaitOtherThreads();
    parts_->deviceClock.advance(seconds);
    double whole = 0;
    parts_->millisecondsOwed = std::modf(parts_->millisecondsOwed + seconds * 1000.0, &whole);
    parts_->sessionClock.Advance(static_cast<std::uint64_t>(whole));
    awaitOtherThreads();
    house().advance(seconds);
}

void GameWorld::run(float seconds) {
    (void)runUntil([] { return false; }, seconds);
}

bool GameWorld::runUntil(const Condition& condition, float atMostSeconds) {
    const long frames = std::lround(atMostSeconds / kFrame);
    for (long frame = 0; frame < frames; ++frame) {
        if (frame % kFramesBetweenSettling == 0) settle();
        if (condition()) return true;
        step(kFrame);
    }
    settle();
    return condition();
}
