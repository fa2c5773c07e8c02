#pragma once

#include <map>
#include <string>
#include <vector>

#include "device/java_device.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// Does at random all that a finger, the phone and a confused server can do to the game, in a world that runs in
// lockstep. The server often lags, so much of it falls between a request and its reply.
class Monkey {
public:
    Monkey(ScreenWorld& world, JavaDevice& phone, std::uint64_t seed) : world_(world), phone_(phone), seeds_(seed) {}

    // One deed and a frame. When it has ended the program, it starts it again.
    void step();
    // Takes its finger off, and leaves the game running in the foreground with a network.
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
    // Each step has dice of its own, so that a run which has strayed by a frame goes on with the same deeds.
    practice::Chance seeds_;
    practice::Chance dice_{0};
    bool isAway_ = false;
    bool hasNetwork_ = true;
    bool isLagging_ = false;
    std::map<std::string, std::string> pushes_;  // the fields of the latest one, by namespace
};
