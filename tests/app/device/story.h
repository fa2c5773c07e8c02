#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "app/referee.h"
#include "app/visitor.h"
#include "device/java_device.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// One short visit to the game, by its seed: the player finds a way to a table, and at one or two moments the server,
// the phone or a friend interferes. The referee watches all of it.
class Story {
public:
    explicit Story(std::uint64_t seed);

    testing::AssertionResult play();

private:
    struct Deed {
        const char* name;
        int weight;
        void (Story::*perform)();
    };
    static const std::vector<Deed> kWaysToATable;
    static const std::vector<Deed> kIncidents;

    void perform(const std::vector<Deed>& deeds);
    void live(float seconds);  // bids, answers, deals with dialogs
    bool liveUntil(const GameWorld::Condition& condition, float atMostSeconds);
    void signInAtGoogle();

    // Ways to a table
    void tapPlay();
    void followPartyLink();
    void followPublicLink();
    void followTournamentLink();
    void createParty();
    void relearn();

    // Incidents
    void turnRude();
    void endStream();
    void cutLine();
    void leaveWithoutALine();
    void closeTable();
    void giveMoney();
    void beInvited();
    void beInvitedTooLate();
    void beInvitedToTournament();
    void sleep();
    void restart();
    void bidAll();
    void switchAutoReplay();
    void quitAndPlayAgain();

    void follow(const std::string& link);
    void acceptInvitation();
    void answerDialog();
    void closePage();

    practice::Chance dice_;
    JavaDevice phone_;
    ScreenWorld world_;
    Visitor visitor_{world_, dice_};
    Referee referee_{world_, visitor_};
};
