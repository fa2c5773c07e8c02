#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "app/consistency_checker.h"
#include "app/device/account_changes.h"
#include "app/device/invitation_actions.h"
#include "app/device/leave_actions.h"
#include "app/device/notice_actions.h"
#include "app/device/player_routine.h"
#include "app/device/return_actions.h"
#include "app/simulated_player.h"
#include "device/java_device.h"
#include "practice/state/random_source.h"
#include "screens/screen_world.h"

// A short random session of the game. Its seed determines what happens: the player joins a table, and at one or two
// moments the server, the phone or a friend interferes. The seed also chooses the variant of the server. The checker
// watches the whole session.
class Story {
public:
    explicit Story(std::uint64_t seed);

    testing::AssertionResult play();

private:
    struct Action {
        const char* name;
        int weight;
        std::function<void(Story&)> perform;
    };
    static const std::vector<Action> kConditions;
    static const std::vector<Action> kTableRequests;
    static const std::vector<Action> kIncidents;

    void perform(const std::vector<Action>& actions);
    void signInAtGoogle();

    // Conditions that last for the whole story
    void useSlowConnection();
    void reorderReplies();
    void useCostlyPictures();

    // Actions that lead to a table
    void tapPlay();
    void followPartyLink();
    void followPublicLink();
    void followTournamentLink();
    void createParty();
    void startRelearning();
    void waitForTournament();
    void playWithUnlimitedEnergy();
    void playWithLateResults();
    void requestOtherTableAtOnce();
    void requestSeatTwice();
    void missPartyGame();

    // Incidents
    void enableServerFaults();
    void endStream();
    void cutConnection();
    void leaveWhileOffline();
    void closeTable();
    void addCoins();
    void acceptNewInvitation();
    void acceptInvitationToClosedTable();
    void acceptTournamentInvitation();
    void suspendPhone();
    void restartProgram();
    void restartDuringQuestion();
    void bidAllCoins();
    void toggleAutoReplay();
    void quitAndPlayAgain();
    void rejoinDespiteRejections();
    void leaveDespiteRejections();
    void requestSeatDespiteRejections();
    void rejectNextRequests();
    void repeatJoinEvents();
    void joinRunningGameByInvitation();
    void buyCoins();

    bool isPackOwned();
    bool canBuyAgain();
    void rejectRequests(bool onlyAboutSeats);
    void openLink(const std::string& link);
    void acceptInvitation();

    std::string buyer_;  // the account that has bought the latest product
    practice::RandomSource random_;
    JavaDevice phone_;
    ScreenWorld world_;
    SimulatedPlayer player_{world_, random_};
    ConsistencyChecker checker_{world_, player_};
    PlayerRoutine routine_{world_, player_, checker_, random_};
    NoticeActions noticeActions_{world_, player_, checker_, random_, routine_};
    LeaveActions leaveActions_{world_, player_, checker_, random_, routine_};
    InvitationActions invitationActions_{world_, player_, checker_, random_, routine_};
    ReturnActions returnActions_{world_, player_, checker_, random_, routine_};
    AccountChanges accountChanges_{world_, phone_, player_, checker_, random_};
};
