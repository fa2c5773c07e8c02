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

// Compares what the screen shows with the server's books, at every glance, by nine rules:
//
//     1. The account is the one that the player last chose.
//     2. The coins and energy on the screen are the server's, less the bids that it has not collected.
//     3. The game shows a table exactly when the server seats the player there, as its kind, with those who sit there
//        and with the player's penalty letters. A player who is in the game there can answer, and a latecomer is
//        asked.
//     4. Each seat that costs energy or a ticket was asked for by a tap, a link or an auto replay left on, and was
//        taken once. None was given up unasked, nor by a tap of a player who had yet to see that table, or that its
//        game has begun; only a party's link may do that. After a restart the player is told that their game is being
//        looked for.
//     5. No notice blocks the screen for long, unless the back key ends it, and none that only waits does so for more
//        than 15 s, whatever the server does. No frame takes seconds of work.
//     6. Each piece of news is shown once the player is free for it. It takes neither the place of a question nor a tap
//        that was meant for what had been there.
//     7. What the game has begun to fetch, for itself or for the questions to come, it does not break off for good.
//     8. What is asked or shown belongs to the account and the table that are there. Nothing happens to an account
//        unless its own player was asked, and no two have one name.
//     9. What was paid for is credited once: to its buyer, or to the player who has the buyer's winnings.
//
// What disagrees must do so for some seconds on end in which the game could have mended it: the server owes no answer
// and has not just refused one about a seat, and the phone is awake and has a network. Rule 4 is strict, so whoever
// acts for the player says so beforehand.
class Referee {
public:
    Referee(ScreenWorld& world, Visitor& visitor);

    // --- Said before the player does it

    void playerAsksForSeat();
    void playerFollowsPartyLink();   // whatever game may still be running
    void playerGoesOnWithoutGame();  // of which the server has not told them for long
    void playerLeaves();
    void playerLeavesForGood();  // the table, at which the server must not keep them
    // Or has to go on with it. When it is empty, that is the account that logs in next.
    void playerChoosesAccount(const std::string& id = {});
    void playerAsksForDeletion();               // of the account, but not on the screen
    void playerPays(const std::string& buyer);  // whoever plays by then
    // The phone sleeps or has no network. All patience begins anew.
    void phoneIsAway();
    void newsComes(const News& news);

    // For the player, whose finger was on its way to one of these buttons when a dialog came up over it, if one did.
    void tapUnawares(const std::vector<engine::Vec2>& buttons);

    void watch();
    bool isContent() const { return complaint_.empty(); }
    testing::AssertionResult verdict() const;
    // Has the house drop its records, away from a table. Nobody else may do so.
    void forget();

private:
    struct Matter {
        const char* name;
        float patience;  // in seconds
        std::string (Referee::*look)();
        bool awaitsServer = true;  // is left alone while the server owes something or refuses a seat
    };
    static const Matter kMatters[];

    // Each says what is wrong, or nothing.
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
    bool isInPlay() const;  // with a table, and before its result

    ScreenWorld& world_;
    Visitor& visitor_;
    practice::Person person_;  // as of this glance
    double lastLook_ = 0;
    std::map<std::string, double> since_;  // when a matter was first seen out of order
    std::string account_;
    Onlooker onlooker_{world_, visitor_};
    Belongings belongings_{world_, onlooker_};
    std::map<int, double> energyHad_;                // by the player, and until when, since the server last took some
    std::pair<std::string, double> earlierLetters_;  // and until when the player had them
    // The figure before the last change, if words were on their way then. A table tells of the coins as well, and the
    // game cannot know that what comes later is older.
    std::optional<std::int64_t> coinsOvertaken_;
    std::string question_;
    std::string questionOfLostAnswer_;  // which the player has given all the same
    std::string obstacle_;
    double obstacleSince_ = 0;
    double troubleBegan_ = 0;  // about a seat, one after the other
    double troubleLasts_ = 0;  // and until when it may
    double lastRudeAt_ = 0;
    // Where the player sat before a restart, or where a game has begun without them, until the screen tells of it.
    std::string unseenTable_;
    bool isSearchTold_ = true;  // that it is looked for
    bool backKeyPressed_ = false;
    std::deque<double> asked_;  // the moments of deeds that may still have their effect
    struct Leave {
        double time;
        std::string unseenTable;  // which the player cannot have meant
    };
    std::deque<Leave> left_;
    bool staysForNextGame_ = true;
    std::string tableLeft_;
    std::size_t rudeDeedsRead_ = 0;
    std::size_t seatingsRead_ = 0;
    std::size_t ledgerRead_ = 0;
    std::map<std::string, int> ticketsDue_;  // by table
    double atTableSince_ = 0;                // without an interruption that ends downloads, too
    std::string complaint_;
};
