#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "app/device/account_changes.h"
#include "app/device/calls.h"
#include "app/device/departures.h"
#include "app/device/interruptions.h"
#include "app/device/life.h"
#include "app/device/returns.h"
#include "app/referee.h"
#include "app/visitor.h"
#include "device/java_device.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// A short random session of the game. Its seed determines what happens: the player joins a table, and at one or two
// moments the server, the phone or a friend interferes. The checker watches the whole session.
class Story {
public:
    explicit Story(std::uint64_t seed);

    testing::AssertionResult play();

private:
    struct Deed {
        const char* name;
        int weight;
        std::function<void(Story&)> perform;
    };
    static const std::vector<Deed> kCircumstances;
    static const std::vector<Deed> kWaysToATable;
    static const std::vector<Deed> kIncidents;

    void perform(const std::vector<Deed>& deeds);
    void signInAtGoogle();

    // Conditions that last for the whole story
    void haveASlowLine();
    void letAnswersOvertake();
    void meetHeavyFaces();

    // Actions that lead to a table
    void tapPlay();
    void followPartyLink();
    void followPublicLink();
    void followTournamentLink();
    void createParty();
    void relearn();
    void awaitTournament();
    void playWithoutLimit();
    void playForLateResults();
    void changeMind();
    void askTwice();
    void missAParty();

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
    void endInAQuestion();
    void bidAll();
    void switchAutoReplay();
    void quitAndPlayAgain();
    void returnInVain();
    void leaveInVain();
    void askForSeatInVain();
    void askInVain();
    void beAnnouncedAgain();
    void beInvitedIntoPlay();
    void buy();

    bool isPackOwned();
    bool mayBuyAgain();
    void refuse(bool onlyAboutSeats);
    void follow(const std::string& link);
    void acceptInvitation();

    std::string buyer_;  // the account that has bought the latest product
    practice::Chance dice_;
    JavaDevice phone_;
    ScreenWorld world_;
    Visitor visitor_{world_, dice_};
    Referee referee_{world_, visitor_};
    Life life_{world_, visitor_, referee_, dice_};
    Interruptions interruptions_{world_, visitor_, referee_, dice_, life_};
    Departures departures_{world_, visitor_, referee_, dice_, life_};
    Calls calls_{world_, visitor_, referee_, dice_, life_};
    Returns returns_{world_, visitor_, referee_, dice_, life_};
    AccountChanges accounts_{world_, phone_, visitor_, referee_, dice_};
};
