#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "practice/house/house.h"
#include "practice/house/request.h"
#include "practice/tables/seat.h"

namespace practice {

// The base class of all kinds of table. It manages the seats, the phases with their timers, the questions, and the
// return of players after a lost connection. The derived classes define what happens in each phase. TableRegistry owns
// the tables and removes the closed ones.
class Table {
public:
    enum class Phase { Gathering, Introducing, Bidding, Choosing, Asking, Revealing, Results };
    // Use WithResult if the client has asked to leave, because it then waits for the result of the game.
    enum class Leaving { Asked, Quietly };

    Table(House& house, std::string type);
    virtual ~Table() = default;
    Table(const Table&) = delete;

    const std::string& id() const { return id_; }
    const std::string& type() const { return type_; }
    Phase phase() const { return phase_; }
    std::string stateName() const;
    bool closed() const { return closed_; }
    virtual std::string code() const { return ""; }  // the party code; empty for other games
    virtual bool hasRoom() const { return phase_ == Phase::Gathering; }
    virtual int energyCost() const { return 0; }
    const Round* openRound() const;
    // Returns null if the account has no seat here, or the player has left.
    Seat* seatOf(const Account& account);
    // Returns the JIDs of the other players who have not left.
    std::vector<std::string> othersThan(const Account& account) const;
    int worstLetters() const;  // Considers only players who are still playing.

    void admit(Account& account);
    void rejoin(Seat& seat);
    void leave(Seat& seat, Leaving how);
    void dismiss(Seat& seat, std::string_view why);
    virtual void hear(Seat& seat, const Request& request);
    void relayChat(const Seat& sender, std::string_view text);
    virtual void abandon() {}  // Called when the server stops.

protected:
    static constexpr Millis question_time = seconds(15);
    static constexpr Millis answer_grace = seconds(0.5);
    // How long the client announces the start of a game that has no bidding.
    static constexpr Millis notice_time = seconds(3);

    virtual void onSittingDown(Seat&) {}  // Called before the other players are notified.
    virtual void onSeated(Seat&) {}
    virtual void onRejoined(Seat&) {}
    virtual void onLeft(Seat& seat, Leaving how) = 0;
    virtual void onAnswer(Seat& seat, const Round& round, const std::string& text) = 0;
    virtual void onSecondChance(Seat& seat) { seat.may_answer_again = true; }
    virtual void describeMode(Xml& info, const Seat& viewer) = 0;
    virtual Xml resultsFor(Seat& seat) = 0;

    // Cancels all timers of the previous phase.
    void enter(Phase phase);
    // Schedules the task that continues the game. Replaces the previously scheduled task.
    void next(Millis delay, std::function<void()> deed);
    void duringPhase(Millis delay, std::function<void()> deed);
    Millis timeToNext() const;
    Millis now() const { return house_.agenda.now(); }
    bool isInPlay() const { return phase_ >= Phase::Choosing && phase_ < Phase::Results; }
    void close() { closed_ = true; }

    // Takes the energy for a game from the person, and sends the table description.
    void beginSearch(Seat& seat, SeatEntry::Event event);
    std::vector<Seat*> seats(const std::function<bool(const Seat&)>& wanted);
    // Returns the seats of all people who have not left. Robots are not included.
    std::vector<Seat*> people();
    void admitRobot();
    int lengthOfList() const;  // for games that send all questions in one message
    void drawRounds(QuestionWish wish);
    Round& round() { return rounds_[current_]; }
    void noteAsked(const Round& round);  // for all people at the table
    void planRobotAnswer(Seat& seat);
    // Records an answer. Returns false if the player has already answered, and has not used a second chance.
    bool record(Seat& seat, const Round& round, const std::string& text);

    void tell(const Seat& seat, const Xml& query);
    void tellAll(const Xml& query, const Seat* except = nullptr);
    void tellTable(const Seat& seat);
    // Call this after scheduleNextStep(), which determines when a delayed result is sent.
    void tellRoundResult(Seat& seat, const Xml& result);
    void announceMedia();
    void tellResults(Seat& seat);  // Also updates the person's statistics, level and achievements.

    Xml describePlayer(Xml element, const Seat& seat) const;
    std::string filmOf(const Round& round) const;
    Xml describeRound(Xml element, const Round& round) const;
    Xml describeResults(const Seat& seat, const std::vector<Seat*>& ranked) const;

    House& house_;
    std::list<Seat> seats_;
    std::vector<Round> rounds_;
    std::size_t current_ = 0;

private:
    void takeAnswer(Seat& seat, const std::string& question, const std::string& text);
    void usePowerUp(Seat& seat, const Request& request);

    const std::string type_;
    const std::string id_;
    Phase phase_ = Phase::Gathering;
    bool closed_ = false;
    Millis next_due_ = 0;
    // Each timer has a weak pointer to one of these tokens. Replacing or destroying the token cancels the timer.
    std::shared_ptr<void> phase_token_, next_token_;
};

}  // namespace practice
