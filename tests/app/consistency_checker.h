#pragma once

#include <gtest/gtest.h>

#include <cstddef>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/frame_observer.h"
#include "app/ownership_checker.h"
#include "app/simulated_player.h"

// Regularly compares what the screen shows with the records of the server. Checks nine rules:
//
//     1. The game uses the account that the player has chosen last, even if its Google token has expired.
//     2. The screen shows the server's coins and energy. Bids that the server has not collected yet are already
//        subtracted.
//     3. The game shows a table exactly when the server has the player there. The type of the game, the other players
//        and the player's penalty letters are right. A player who takes part can answer, and a latecomer is asked
//        whether to play.
//     4. A seat that costs energy or a ticket is taken only after a tap, a link or an enabled auto replay, and is paid
//        once. The request may be repeated if the server has freed the seat before the screen showed its table. A seat
//        is given up only if the player wants that, for example after a tap or a link to a party. But a tap does not
//        count if the player could not know yet that they sit at this table, or that its game has begun. After a
//        restart, the player is told that the game looks for their table.
//     5. The back key closes every notice that blocks the screen for long. A notice that only waits for a reply
//        disappears even if the server stays silent. No frame needs seconds of processor time.
//     6. Each notice of the server is shown as soon as the player is free to read it. It does not replace a question,
//        and a tap that was meant for the screen behind it does not answer it.
//     7. The game does not give up downloads that it has begun for itself or for the next questions.
//     8. All dialogs, panels and pages belong to the current account and table. No account is changed without asking
//        its player, and no two accounts have the same name.
//     9. Each purchase is credited once: to its buyer, or to the account that has taken over the buyer's winnings.
//
// An error is reported only if it lasts for some seconds in which the game could have corrected it. The time does not
// count while the server still has to reply or rejects requests for a seat, or while the phone is asleep or offline.
// Rule 4 is checked at once, so a test must call the matching function below before it acts for the player.
class ConsistencyChecker {
public:
    ConsistencyChecker(ScreenWorld& world, SimulatedPlayer& player);

    // --- Call these before the player acts.

    void allowSeatRequest();
    void allowPartyLink();           // The link may lead the player away from a running game.
    void allowLeavingUnseenTable();  // The server is slow to report the running game.
    void allowLeave();
    void expectFinalLeave();  // The server must not keep the player at the table.
    // Expects this account from now on, because the player has chosen it or cannot keep the previous one. Without an
    // ID, expects the account that logs in next.
    void expectAccount(const std::string& id = {});
    void allowAccountDeletion();                          // The player requests it outside the game's screens.
    void expectPurchaseCredit(const std::string& buyer);  // Another account may be in use by then.
    // Restarts all time limits, because the phone was asleep, offline or restarted.
    void onPhoneInterrupted();
    void expectNotice(const ServerNotice& notice);

    // If a dialog has just opened over one of these buttons, taps the place of the button, as a player does who has not
    // seen the dialog yet. The tap must not answer the dialog.
    void tapCoveredButton(const std::vector<engine::Vec2>& buttons);

    void runChecks();
    bool hasNoError() const { return error_.empty(); }
    testing::AssertionResult result() const;
    // Deletes the records of the server. Call this only while the player has no table. Do not delete the records in any
    // other way, because this class remembers how many of them it has read.
    void clearRecords();

private:
    struct Check {
        const char* name;
        float maxSeconds;  // The error may last this long.
        std::string (ConsistencyChecker::*findError)();
        bool isPausedWhileServerIsBusy =
            true;  // The check is also paused while the server rejects requests for a seat.
    };
    static const Check kChecks[];

    // Each of these functions returns a description of the error, or an empty text.
    std::string checkLogin();
    std::string checkAccount();
    std::string checkCoins();
    std::string checkEnergy();
    std::string checkTable();
    std::string checkGameType();
    std::string checkQuestion();
    std::string checkPlayers();
    std::string checkPenaltyLetters();
    std::string checkLateJoinQuestion();
    std::string checkLeftTable();
    std::string checkSearchNotice();
    std::string checkWaitingNotice();
    std::string checkNeedlessWaitingNotice();
    std::string checkContentFiles();
    std::string checkQuestionPicture();
    std::string checkLoginButton();
    std::string checkOwnership();
    std::string checkPartyDialog();
    std::string checkNames();
    std::string checkMigrationQuestion();
    std::string checkPurchases();
    std::string checkFrameTime();

    void readFaults();
    void extendSeatFaultPeriod(const practice::InjectedFault& injected);
    void updateUnseenTable();
    bool isGameUnseen() const;
    void extendLatestAllowedLeave(double time);
    bool consumeAllowedLeave(const practice::SeatEvent& entry);
    bool isServerBusy() const;
    void checkSeatEntries();
    bool canRepeatRequest(double time) const;
    void checkAccountRecords();
    void checkLedgerEntries();
    std::string findBlockingScreen() const;
    void leaveBlockingScreen(const std::string& blockingScreen);
    void reportError(const std::string& description);
    bool isInPlay() const;  // Returns whether the player is at a table whose result is not shown yet.
    // Players wait for a tournament at the game selection, or behind a notice, until it begins.
    bool isWaitingForTournament() const;

    ScreenWorld& world_;
    SimulatedPlayer& player_;
    practice::PlayerInfo person_;  // as of the current check
    double lastCheckTime_ = 0;
    std::map<std::string, double> errorStartTimes_;  // by the name of the check
    std::string expectedAccount_;
    FrameObserver observer_{world_, player_};
    OwnershipChecker ownership_{world_, observer_};
    // All values since the server last took energy, each with the time when the player last had it.
    std::map<int, double> recentEnergyValues_;
    // The letters before their last change, and the time when the server last showed the result of a question. The
    // result may reach the game a little later, so the screen may show these letters until then.
    std::pair<std::string, double> previousLetters_;
    // The coins before the last change. They are set only if other messages were in transit at that time. The game may
    // show this amount again, because a table also reports the coins, and the game cannot know that a later message is
    // older.
    std::optional<std::int64_t> previousCoins_;
    std::int64_t ticketPrice_ = 0;  // of the player's current or next game, if the table sells tickets
    std::string questionId_;
    std::string questionWithLostAnswer_;  // The server has lost the player's answer to this question.
    std::string blockingScreen_;
    double blockingStartTime_ = 0;
    double seatFaultsStart_ = 0;  // the start of the latest series of server faults about a seat
    double seatFaultsEnd_ = 0;    // the time when the game should have recovered from them
    double lastFaultTime_ = 0;
    // The table where the player sat before a restart, or whose game has begun without them. It is cleared when the
    // screen shows that table.
    std::string unseenTable_;
    bool isSearchNoticeShown_ = true;  // The player was told that the game looks for this table.
    bool isBackKeyPressed_ = false;
    std::deque<double> seatRequestTimes_;  // the times of requests that may still have an effect
    // The latest seat, until the screen shows its table or the player gives it up.
    std::optional<practice::SeatEvent> unshownSeat_;
    struct AllowedLeave {
        double time;
        std::string unseenTable;  // The player cannot have meant this table.
    };
    std::deque<AllowedLeave> allowedLeaves_;
    bool isAutoReplayOn_ = true;
    std::string leftTable_;
    std::size_t readFaultCount_ = 0;
    std::size_t readSeatEntryCount_ = 0;
    std::size_t readLedgerEntryCount_ = 0;
    std::map<std::string, int> unpaidTickets_;  // by table
    double downloadCheckStart_ = 0;             // when the player joined the table or the phone was last interrupted
    std::string error_;
};
