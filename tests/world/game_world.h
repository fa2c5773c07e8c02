#pragma once

#include <functional>
#include <memory>

#include "controller/game_controller.h"
#include "engine/scene/stage.h"
#include "practice/game.h"

class CJabber;
class StandIns;

// The game on a device without Java, in a fresh data folder, against the practice server. The test is the main thread.
// Time stands still until the test lets it pass, and then passes alike for the frames, the device, the session and the
// server.
//
//     GameWorld world;
//     world.start();  // launched, logged in, in the lobby
//     world.game().joining().joinPublicTable("public", "");
//     EXPECT_TRUE(world.runUntil([&] { return world.house().question().has_value(); }));
//
// Nothing is launched before the first frame, so settings and the server's rules can be arranged until then.
class GameWorld {
public:
    struct Options {
        std::function<ScreenFactory()> screens;               // such as gameScreens; else stand-ins that take notes
        std::function<std::unique_ptr<engine::View>()> view;  // else one of 640 x 960 that draws nothing
        practice::GameOptions house;
        // All other threads finish their work before and after each frame, so that what they bring arrives in the same
        // frame in every run.
        bool lockstep = false;
    };
    using Condition = std::function<bool()>;

    GameWorld() : GameWorld(Options{}) {}
    explicit GameWorld(Options options);
    ~GameWorld();

    GameController& game();
    CJabber& session();  // whose signals tell the game its news
    engine::Stage& stage();
    StandIns& screens();  // see stand_ins.h
    practice::Game& house();
    practice::Server& server();  // its rules for single topics go before the house's

    // Fails the test unless the lobby runs, the player is logged in and all first questions are answered.
    void start();
    // Before that, in place of the guest: a Facebook player, who has friends. No screen offers that login, so the
    // session is told to make it before the guest's can begin.
    void logInWithFacebook();
    // As a new process on the same device, not launched yet. The end of the old one is as sudden as a crash.
    void restart();
    // The device reports it.
    void setNetwork(bool online);

    // Frames in which no time passes, until the game and the server have no more to say to each other.
    void settle();
    // The same, for what takes another thread's real time, such as a download. False after a real minute; in
    // lockstep there is nothing more to wait for than settling does.
    [[nodiscard]] bool until(const Condition& condition);

    // One frame, and the clocks move as far. It waits for the server only in lockstep.
    void step(float seconds = 1.0f / 30);
    // Frames of 1/30 s, between which the line keeps up.
    void run(float seconds);
    [[nodiscard]] bool runUntil(const Condition& condition, float atMostSeconds = 120);

    // For measuring: every frame that the world makes is made by this function, by calling what it is given.
    void aroundFrames(std::function<void(const std::function<void()>& makeFrame)> around);

private:
    struct Parts;
    void makeFrame(float seconds = 0);
    void moveClocks(float seconds);
    void awaitOtherThreads();
    void awaitLine();
    void boot();
    void shutDown();
    void awaitLogin();

    const Options options_;
    const std::unique_ptr<Parts> parts_;
};
