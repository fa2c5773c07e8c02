#pragma once

#include "practice/tables/bidding.h"
#include "practice/tables/table.h"

namespace practice {

// The game of public tables and parties. Tickets and bids go into a pot, and wrong answers earn penalty letters. The
// last remaining player wins the pot, and the server pays a small prize to the next two. The derived classes define how
// players come together.
class PotTable : public Table {
public:
    using Table::Table;

    bool hasRoom() const override;
    void hear(Seat& seat, const Request& request) override;
    void abandon() override;

    // Adds a player who has accepted the host's invitation.
    void admitGuestOf(const Account& host, Account& guest);
    void inviteRobot(const Account& host, Account& robot);
    void announceAll();  // Announces each player to all people at the table.

protected:
    // Called when a player joins or leaves while the table waits for players.
    virtual void gather() = 0;
    virtual void onFinished() {}
    // Called before the table notifies its players that it waits for players again.
    virtual void reopen() {}
    virtual int mostPlayers() const = 0;
    // The part of the normal ticket price that the player pays. The server pays the rest into the pot.
    virtual std::int64_t ticketPrice() const;
    virtual Xml describeLeaving(const Seat& seat);

    void onSittingDown(Seat& seat) override;
    void onSeated(Seat& seat) override;
    void describeMode(Xml& info, const Seat& viewer) override;

    int playerCount();
    void begin();
    // Starts the game as if a few questions had already been asked, and continues it when a person joins.
    void beginInTheMiddle();

private:
    void onLeft(Seat& seat, Leaving how) override;
    void onAnswer(Seat& seat, const Round& round, const std::string& text) override;
    void onSecondChance(Seat& seat) override;
    Xml resultsFor(Seat& seat) override;

    void announce(const Seat& seat, const Seat* except = nullptr);
    void openBidding();
    void placeRobotBids(const Seat& seat);
    void placeBids(const Seat& seat, const Bidding::Bids& bids);
    Xml describeBidding(Xml element, const Seat& viewer) const;
    void closeBidding();
    void drawGame(QuestionWish wish);
    std::int64_t ticketFor(const Seat& seat) const;
    std::int64_t housesShare() const;
    void collectStakes(Seat& seat);
    void activate(Seat& seat, bool plays);

    void ask(std::size_t index);
    void timeTheReveal();
    std::vector<Seat*> contestants();
    void reveal();
    Xml describeReveal(const std::vector<Seat*>& judged);
    void carryOn();

    std::vector<Seat*> ranked();
    void payWinners();
    void consoleRunnersUp();
    void finish();
    void playAgain();

    Pot pot_{id()};
    Bidding bidding_;
    Millis last_answer_ = 0;
    bool waits_for_person_ = false;
};

}  // namespace practice
