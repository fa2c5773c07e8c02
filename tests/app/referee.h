#pragma once

#include <gtest/gtest.h>

#include <cstddef>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/belongings.h"
#include "app/onlooker.h"
#include "app/visitor.h"

// Regularly compares what the screen shows with the records of the server. Checks nine rules:
//
//     1. The game uses the account that the player has chosen last.
//     2. The screen shows the server's coins and energy. Bids that the server has not collected yet are already
//        subtracted.
//     3. The game shows a table exactly when the server has the player there. The type of the game, the other players
//        and the player's penalty letters are right. A player who takes part can answer, and a latecomer is asked
//        whether to play.
//     4. A seat that costs energy or a ticket is taken only after a tap, a link or an enabled auto replay, and is paid
//        once. A seat is given up only if the player wants that. A tap does not count if the player could not know yet
//        that they sit at this table or that its game has begun, but a link to a party does. After a restart, the
//        player is told that the game looks for their table.
//     5. The back key closes every notice that blocks the screen for long. A notice that only waits for a reply
//        disappears after 21 s at the latest, whatever the server does. No frame needs seconds of processor time.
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
class Referee {
public:
    Referee(ScreenWorld& world, Visitor& visitor);

    // --- Call these before the player acts.

    void playerAsksForSeat();
    void playerFollowsPartyLink();   // The link may lead the player away from a running game.
    void playerGoesOnWithoutGame();  // The server is slow to report the running game.
    void playerLeaves();
    void playerLeavesForGood();  // The server must not keep the player at the table.
    // Expects this account from now on, because the player has chosen it or cannot keep the previous one. Without an
    // ID, expects the account that logs in next.
    void playerChoosesAccount(const std::string& id = {});
    void playerAsksForDeletion();               // The player requests it outside the game's screens.
    void playerPays(const std::string& buyer);  // Another account may be in use by then.
    // Restarts all time limits, because the phone was asleep, offline or restarted.
    void phoneIsAway();
    void newsComes(const News& news);

    // If a dialog has just opened over one of these buttons, taps the place of the button, as a player does who has not
    // seen the dialog yet. The tap must not answer the dialog.
    void tapUnawares(const std::vector<engine::Vec2>& buttons);

    void watch();
    bool isContent() const { return complaint_.empty(); }
    testing::AssertionResult verdict() const;
    // Deletes the records of the server. Call this only while the player has no table. Do not delete the records in any
    // other way, because this class remembers how many of them it has read.
    void forget();

private:
    struct Matter {
        const char* name;
        float patience;  // The error may last this long.
        std::string (Referee::*look)();
        bool awaitsServer = true;  // The check is also paused while the server rejects requests for a seat.
    };
    static const Matter kMatters[];

    // Each of these functions returns a description of the error, or an empty text.
    std::string lookAtLogin();
    std::string lookAtAccount();
    std::string lookAtCoins();
    std::string lookAtEnergy();
    std::string lookAtTable();
    std::string lookAtKind();
    std::string lookAtQuestion();
    std::string lookAtPlayers();
    std::string lookAtLetters();
    std::string lookAtLatecomer();
    std::string lookAtSeatLeft();
    std::string lookAtSearch();
    std::string lookAtWait();
    std::string lookAtIdleWait();
    std::string lookAtFiles();
    std::string lookAtPicture();
    std::string lookAtLoginButton();
    std::string lookAtBelongings();
    std::string lookAtPartyDialog();
    std::string lookAtNames();
    std::string lookAtOffer();
    std::string lookAtPurchases();
    std::string lookAtFrames();

    void noteRudeDeeds();
    void noteTrouble(const practice::RudeDeed& deed);
    void noteWhatIsKnown();
    bool isGameUnseen() const;
    bool wasLeft(const practice::SeatEntry& entry);
    bool isServerInTheWay() const;
    void readSeatings();
    void readAccounts();
    void readLedger();
    std::string findObstacle() const;
    void fightObstacle(const std::string& obstacle);
    void complain(const std::string& what);
    bool isInPlay() const;  // Returns whether the player is at a table whose result is not shown yet.

    ScreenWorld& world_;
    Visitor& visitor_;
    practice::Person person_;  // as of the current check
    double lastLook_ = 0;
    std::map<std::string, double> since_;  // by the name of the check
    std::string account_;
    Onlooker onlooker_{world_, visitor_};
    Belongings belongings_{world_, onlooker_};
    // All values since the server last took energy, each with the time when the player last had it.
    std::map<int, double> energyHad_;
    std::pair<std::string, double> earlierLetters_;  // with the time of the change
    // The coins before the last change. They are set only if other messages were in transit at that time. The game may
    // show this amount again, because a table also reports the coins, and the game cannot know that a later message is
    // older.
    std::optional<std::int64_t> coinsOvertaken_;
    std::string question_;
    std::string questionOfLostAnswer_;  // The server has lost the player's answer to this question.
    std::string obstacle_;
    double obstacleSince_ = 0;
    double troubleBegan_ = 0;  // the start of the latest series of server faults about a seat
    double troubleLasts_ = 0;  // the time when the game should have recovered from them
    double lastRudeAt_ = 0;
    // The table where the player sat before a restart, or whose game has begun without them. It is cleared when the
    // screen shows that table.
    std::string unseenTable_;
    bool isSearchTold_ = true;  // The player was told that the game looks for this table.
    bool backKeyPressed_ = false;
    std::deque<double> asked_;  // the times of requests that may still have an effect
    struct Leave {
        double time;
        std::string unseenTable;  // The player cannot have meant this table.
    };
    std::deque<Leave> left_;
    bool staysForNextGame_ = true;
    std::string tableLeft_;
    std::size_t rudeDeedsRead_ = 0;
    std::size_t seatingsRead_ = 0;
    std::size_t ledgerRead_ = 0;
    std::map<std::string, int> ticketsDue_;  // by table
    double atTableSince_ = 0;                // when the player joined the table or the phone was last interrupted
    std::string complaint_;
};
