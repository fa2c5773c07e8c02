#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "practice/state/request.h"
#include "practice/state/server_state.h"
#include "practice/tables/seat.h"

namespace practice {

// The base class of all kinds of table. It manages the seats, the phases with their timers, the questions, and the
// return of players after a lost connection. The derived classes define what happens in each phase. TableRegistry owns
// the tables and removes the closed ones.
class Table {
public:
    enum class Phase { Gathering, Introducing, Bidding, Choosing, Asking, Revealing, Results };
    // Use WithResult if the client has asked to leave, because it then waits for the result of the game.
    enum class LeaveMode { WithResult, WithoutResult };

    Table(ServerState& state, std::string type);
    virtual ~Table() = default;
    Table(const Table&) = delete;

    const std::string& id() const { return id_; }
    const std::string& type() const { return game_type_; }
    Phase phase() const { return phase_; }
    std::string stateName() const;
    bool isClosed() const { return is_closed_; }
    virtual std::string code() const { return ""; }  // the party code; empty for other games
    virtual bool acceptsPlayers() const { return phase_ == Phase::Gathering; }
    virtual int energyCost() const { return 0; }
    const Round* answerableRound() const;
    // Returns null if the account has no seat here, or the player has left.
    Seat* seatOf(const Account& account);
    // Returns the JIDs of the other players who have not left.
    std::vector<std::string> otherPlayerIds(const Account& account) const;
    int highestPenaltyLetterCount() const;  // Considers only players who are still playing.

    void addPlayer(Account& account);
    void handleRejoin(Seat& seat);
    void freeSeat(Seat& seat, LeaveMode mode);
    void removePlayer(Seat& seat, std::string_view reason);
    virtual void handleRequest(Seat& seat, const Request& request);
    void relayChatMessage(const Seat& sender, std::string_view text);
    virtual void refundStakes() {}  // Called when the server stops.

protected:
    static constexpr Millis answer_time_limit = seconds(15);
    static constexpr Millis answer_grace_period = seconds(0.5);
    // In a tournament or relearning game, the first question comes this long after the last person has joined. A
    // tournament adds GameplaySettings::tournament_start_delay_seconds.
    static constexpr Millis time_to_first_question = seconds(3);

    virtual void onPlayerJoining(Seat&) {}  // Called before the other players are notified.
    virtual void onPlayerJoined(Seat&) {}
    virtual void onPlayerRejoined(Seat&) {}
    virtual void onPlayerLeft(Seat& seat, LeaveMode mode) = 0;
    virtual void onAnswer(Seat& seat, const Round& round, const std::string& text) = 0;
    virtual void onSecondChanceUsed(Seat& seat) { seat.may_answer_again = true; }
    virtual void addGameTypeDetails(Xml& table_info, const Seat& viewer) = 0;
    virtual Xml makeGameResultMessage(Seat& seat) = 0;

    // Makes this object represent a new table from now on.
    void assignNewId();
    // Cancels all timers of the previous phase.
    void enterPhase(Phase phase);
    // Schedules the next step of the table. Replaces the previously scheduled step.
    void scheduleNextStep(Millis delay, std::function<void()> task);
    void scheduleInPhase(Millis delay, std::function<void()> task);
    Millis timeToNextStep() const;
    Millis now() const { return server_state_.scheduler.now(); }
    bool isGameRunning() const { return phase_ >= Phase::Choosing && phase_ < Phase::Results; }
    void close() { is_closed_ = true; }

    // Takes the energy for a game from the person, and sends the table description.
    void confirmSeat(Seat& seat, SeatEvent::Kind kind);
    std::vector<Seat*> seatsWhere(const std::function<bool(const Seat&)>& condition);
    // Returns the seats of all people who have not left. Robots are not included.
    std::vector<Seat*> seatsOfPeople();
    void addRobot();
    int questionListLength() const;  // for games that send all questions in one message
    void createRounds(QuestionPreferences preferences);
    Round& currentRound() { return rounds_[current_round_index_]; }
    void recordAskedQuestion(const Round& round);  // for all people at the table
    void scheduleRobotAnswer(Seat& seat);
    // Records an answer. Returns false if the player has already answered, and has not used a second chance.
    bool recordAnswer(Seat& seat, const Round& round, const std::string& text);

    void sendToPlayer(const Seat& seat, const Xml& query);
    void sendToAll(const Xml& query, const Seat* excluded_seat = nullptr);
    void sendTableInfo(const Seat& seat);
    // Call this after scheduleNextStep(), which determines when a delayed result is sent.
    void sendRoundResult(Seat& seat, const Xml& result);
    void sendQuestionPictureUrls();
    // Also unlocks achievements, and updates the statistics and the level of a person who has taken part.
    void sendGameResults(Seat& seat);

    Xml describePlayer(Xml element, const Seat& seat) const;
    Xml describeRound(Xml element, const Round& round) const;
    Xml describeResults(const Seat& seat, const std::vector<Seat*>& ranked_seats) const;

    ServerState& server_state_;
    std::list<Seat> seats_;
    std::vector<Round> rounds_;
    std::size_t current_round_index_ = 0;

private:
    void handleAnswer(Seat& seat, const std::string& question_id, const std::string& text);
    void usePowerUp(Seat& seat, const Request& request);

    const std::string game_type_;
    std::string id_;
    Phase phase_ = Phase::Gathering;
    bool is_closed_ = false;
    Millis next_step_time_ = 0;
    // The timers have weak pointers to these tokens. Replacing or destroying a token cancels its timers.
    std::shared_ptr<void> phase_timer_token_, next_step_timer_token_;
};

}  // namespace practice
