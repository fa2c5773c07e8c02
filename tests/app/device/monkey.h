#pragma once

#include <map>
#include <string>
#include <vector>

#include "device/java_device.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// Performs random actions of a player, a phone and a faulty server, in a world that runs in lockstep. The server often
// lags, so many actions happen between a request and its reply.
class Monkey {
public:
    Monkey(ScreenWorld& world, JavaDevice& phone, std::uint64_t seed) : world_(world), phone_(phone), seeds_(seed) {}

    // Performs one action, and usually runs a frame. Restarts the program if the action has ended it.
    void step();
    // Ends the touch and the faults of the server, and returns the game to the foreground with a network.
    void letGo();

private:
    struct Deed {
        int weight;
        void (Monkey::*perform)();
    };
    static const std::vector<Deed>& deeds();

    void tapButton();
    void tapThing();
    void tapAnywhere();
    void moveFinger();
    void drag();
    void turnWheel();
    void pressKey();
    void type();
    void goAwayOrComeBack();
    void openLink();
    void loseOrFindLine();
    void lagOrCatchUp();
    void turnRude();
    void springSurprise();
    void pushOutOfTurn();
    void changeFortune();
    void waitAFrame();
    void waitAWhile();

    void tapAt(engine::Vec2 point);
    engine::Vec2 anyPoint();
    void restartIfEnded();

    ScreenWorld& world_;
    JavaDevice& phone_;
    // Each step has its own random numbers. If a run differs by one frame, it still continues with the same actions.
    practice::Chance seeds_;
    practice::Chance dice_{0};
    bool isAway_ = false;
    bool hasNetwork_ = true;
    bool isLagging_ = false;
    std::map<std::string, std::string> pushes_;  // the fields of the latest push, by namespace
};
