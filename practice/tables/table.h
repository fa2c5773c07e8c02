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

// What every mode of play has: seats, phases with their timers, questions, and coming back after a cut line. A mode
// says what happens in each phase. The hall owns the tables and removes those that have closed.
class Table {
public:
    enum class Phase { Gathering, Introducing, Bidding, Choosing, Asking, Revealing, Results };
    enum class Leaving { Asked, Quietly };  // a client that has asked to leave a game waits for its result

    Table(House& house, std::string type);
    virtual ~Table() = default;
    Table(const Table&) = delete;

    const std::string& id() const { return id_; }
    const std::string& type() const { return type_; }
    Phase phase() const { return phase_; }
    std::string stateName() const;
    bool closed() const { return closed_; }
    virtual std::string code() const { return ""; }  // of a party
    virtual bool hasRoom() const { return phase_ == Phase::Gathering; }
    virtual int energyCost() const { return 0; }
    const Round* openRound() const;
    Seat* seatOf(const Account& account);                               // null when the player has left, too
    std::vector<std::string> othersThan(const Account& account) const;  // by id, without players who have left
    int worstLetters() const;                                           // of those who still play

    void admit(Account& account);
    void rejoin(Seat& seat);
    void leave(Seat& seat, Leaving how);
    void dismiss(Seat& seat, std::string_view why);
    virtual void hear(Seat& seat, const Request& request);
    void relayChat(const Seat& sender, std::string_view text);
    virtual void abandon() {}  // the server ends

protected:
    static constexpr Millis question_time = seconds(15);
    static constexpr Millis answer_grace = seconds(0.5);
    static constexpr Millis notice_time = seconds(3);  // for which a client says that a game without bidding starts

    virtual void onSittingDown(Seat&) {}  // before anybody is told
    virtual void onSeated(Seat&) {}
    virtual void onRejoined(Seat&) {}
    virtual void onLeft(Seat& seat, Leaving how) = 0;
    virtual void onAnswer(Seat& seat, const Round& round, const std::string& text) = 0;
    virtual void onSecondChance(Seat& seat) { seat.may_answer_again = true; }
    virtual void describeMode(Xml& info, const Seat& viewer) = 0;
    virtual Xml resultsFor(Seat& seat) = 0;

    // Ends all timers of the phase before.
    void enter(Phase phase);
    // The one timer that leads on; it replaces the one before.
    void next(Millis delay, std::function<void()> deed);
    void duringPhase(Millis delay, std::function<void()> deed);
    Millis timeToNext() const;
    Millis now() const { return house_.agenda.now(); }
    bool isInPlay() const { return phase_ >= Phase::Choosing && phase_ < Phase::Results; }
    void close() { closed_ = true; }

    void beginSearch(Seat& seat, SeatEntry::Event event);  // for a person, who pays for it
    std::vector<Seat*> seats(const std::function<bool(const Seat&)>& wanted);
    std::vector<Seat*> people();  // no robots, and nobody who has left
    void admitRobot();
    int lengthOfList() const;  // in a mode that sends all its questions at once
    void drawRounds(QuestionWish wish);
    Round& round() { return rounds_[current_]; }
    void noteAsked(const Round& round);  // for all who are here
    void planRobotAnswer(Seat& seat);
    // The first answer stands, unless a second chance was used. False when this one does not count.
    bool record(Seat& seat, const Round& round, const std::string& text);

    void tell(const Seat& seat, const Xml& query);
    void tellAll(const Xml& query, const Seat* except = nullptr);
    void tellTable(const Seat& seat);
    void tellRoundResult(Seat& seat, const Xml& result);  // when the way to the next question is timed
    void announceMedia();
    void tellResults(Seat& seat);  // and what follows from them

    Xml describePlayer(Xml element, const Seat& seat) const;
    std::string filmOf(const Round& round) const;  // its address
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
    // A timer holds one of these weakly, and is void when it has been replaced or has ended with the table.
    std::shared_ptr<void> phase_token_, next_token_;
};

}  // namespace practice
