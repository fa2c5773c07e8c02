#pragma once

#include <functional>
#include <memory>

#include "controller/game_controller.h"
#include "engine/scene/test_stage.h"
#include "practice/game_server.h"

class CJabber;
class FakeScreens;

// Runs the game without Java against the practice server, in an empty data folder. The test's thread is the game's main
// thread. Time stands still until the test advances it. It then advances equally for the frames, the device, the
// session and the server.
//
//     GameWorld world;
//     world.start();  // launches the game, logs in and opens the lobby
//     world.game().seatManager().joinPublicTable("public", "");
//     EXPECT_TRUE(world.runUntil([&] { return world.gameServer().currentQuestion().has_value(); }));
//
// The game is launched in the first frame. Until then, a test can change settings and the server's rules.
class GameWorld {
public:
    struct Options {
        std::function<ScreenFactory()> makeScreens;               // for example makeScreenFactory; FakeScreens if empty
        std::function<std::unique_ptr<engine::View>()> makeView;  // if empty, a view of 640 x 960 that draws nothing
        practice::GameOptions serverOptions;
        // Waits before and after each frame until all other threads are idle. Their results then arrive in the same
        // frame in every run.
        bool lockstep = false;
    };
    using Condition = std::function<bool()>;

    GameWorld() : GameWorld(Options{}) {}
    explicit GameWorld(Options options);
    ~GameWorld();

    GameController& game();
    CJabber& session();  // Its signals deliver the server's events to the game.
    engine::TestStage& stage();
    FakeScreens& screens();  // not used if Options::makeScreens is set
    practice::GameServer& gameServer();
    practice::Server& xmppServer();  // Its rules for single topics take precedence over those of gameServer().

    // Runs the game until the player is logged in, the lobby is open, and the server has answered the first requests.
    // Fails the test if the login or the lobby does not come.
    void start();
    // Logs in a Facebook player, who has friends, instead of the guest. Call it before start(). No screen offers this
    // login, so it is requested directly from the session, before the guest's login can begin.
    void logInWithFacebook();
    // Ends the game as suddenly as a crash does, and creates it again on the same device. The new game is launched in
    // the next frame.
    void restart();
    // Makes the device report that it has a network, or that it has none.
    void setNetwork(bool online);

    // Runs frames in which no time passes, until the game and the server have exchanged all messages.
    void processUntilIdle();
    // Runs frames in which no time passes, until the condition holds. Use it for work that takes real time on another
    // thread, such as a download. Returns false after one real minute. In lockstep it only calls processUntilIdle(),
    // which already waits for the other threads.
    [[nodiscard]] bool waitUntil(const Condition& condition);

    // Advances all clocks by this time and runs one frame. Waits for the server only in lockstep.
    void step(float seconds = 1.0f / 30);
    // Runs frames of 1/30 s for this time. Every few frames it calls processUntilIdle(), so that the game and the
    // server keep up.
    void run(float seconds);
    [[nodiscard]] bool runUntil(const Condition& condition, float maxSeconds = 120);

    // Sets a function that is called for every frame, and has to run the frame by calling its argument. Use it to
    // measure or to observe frames.
    void setFrameWrapper(std::function<void(const std::function<void()>& makeFrame)> wrapper);

private:
    struct Components;
    void runFrame(float seconds = 0);
    void advanceClocks(float seconds);
    void waitForOtherThreads();
    void waitForServer();
    void boot();
    void shutDown();
    void waitForLogin();

    const Options options_;
    const std::unique_ptr<Components> components_;
};
