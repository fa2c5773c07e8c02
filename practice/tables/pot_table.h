#pragma once

#include "practice/tables/bidding.h"
#include "practice/tables/table.h"

namespace practice {

// The game of public tables and parties: tickets and bids make a pot, wrong answers earn letters, the last one standing
// takes all, and the house consoles the next two. How the players are gathered is left to those two modes.
class PotTable : public Table {
public:
    using Table::Table;

    bool hasRoom() const override;
    void hear(Seat& seat, const Request& request) override;
    void abandon() override;

    void admitGuestOf(const Account& host, Account& guest);  // the guest has accepted the host's invitation
    void inviteRobot(const Account& host, Account& robot);
    void announceAll();  // to all, everybody who sits here

protected:
    virtual void gather() = 0;  // the seats have changed while the table waits for players
    virtual void onFinished() {}
    virtual void reopen() {}  // the table waits again; nobody has been told yet
    virtual int mostPlayers() const = 0;
    virtual std::int64_t ticketPrice() const;  // the house pays the rest of what goes into the pot
    virtual Xml describeLeaving(const Seat& seat);

    void onSittingDown(Seat& seat) override;
    void onSeated(Seat& seat) override;
    void describeMode(Xml& info, const Seat& viewer) override;

    int playerCount();
    void begin();
    void beginInTheMiddle();  // as if a few questions had been played; it waits there for a person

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
    std::int64_t ticketFor(const Seat& seat) const;  // what the player pays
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
