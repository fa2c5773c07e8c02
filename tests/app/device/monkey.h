#pragma once

#include <map>
#include <string>
#include <vector>

#include "device/java_device.h"
#include "practice/state/random_source.h"
#include "screens/screen_world.h"

// Performs random actions of a player, a phone and a faulty server, in a world that runs in lockstep. The server often
// lags, so many actions happen between a request and its reply.
class Monkey {
public:
    Monkey(ScreenWorld& world, JavaDevice& phone, std::uint64_t seed)
        : world_(world), phone_(phone), stepSeeds_(seed) {}

    // Performs one action, and usually runs a frame. Restarts the program if the action has ended it.
    void step();
    // Ends the touch and the faults of the server, and returns the game to the foreground with a network.
    void restoreNormalState();

private:
    struct Action {
        int weight;
        void (Monkey::*perform)();
    };
    static const std::vector<Action>& actions();

    void tapButton();
    void tapListeningNode();
    void tapAnywhere();
    void moveFinger();
    void drag();
    void turnWheel();
    void pressKey();
    void type();
    void toggleBackground();
    void openLink();
    void toggleNetwork();
    void toggleServerLag();
    void enableServerFaults();
    void sendRandomEvent();
    void repeatEarlierPush();
    void changeBalances();
    void runShortFrame();
    void runLongFrames();

    void tapAt(engine::Vec2 point);
    engine::Vec2 randomPoint();
    void restartIfEnded();

    ScreenWorld& world_;
    JavaDevice& phone_;
    // Each step has its own random numbers. If a run differs by one frame, it still continues with the same actions.
    practice::RandomSource stepSeeds_;
    practice::RandomSource random_{0};
    bool isInBackground_ = false;
    bool hasNetwork_ = true;
    bool isLagging_ = false;
    std::map<std::string, std::string> pushes_;  // the fields of the latest push, by namespace
};
