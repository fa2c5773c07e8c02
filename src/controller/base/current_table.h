#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "controller/base/seat.h"
#include "controller/base/signal.h"
#include "session/insistence.h"

class YarvelGame;
struct YarvelSelectAnswerInfoStruct;

// The kinds of game. The server may name others.
namespace game_type {
inline constexpr char kPublic[] = "public";
inline constexpr char kParty[] = "party";
inline constexpr char kPrivate[] = "private";
inline constexpr char kTournament[] = "tournament";
inline constexpr char kRelearning[] = "relearning";
}  // namespace game_type

namespace roles {

// Owns the model of the joined table and the facts about the player's seat, and sends the requests to a table whose
// replies no screen waits for.
class CurrentTable {
public:
    // Null without a table. Ask anew each time: it may be gone while its scene still runs.
    const YarvelGame* currentGame() const { return currentGame_.get(); }
    // The model is closed at once and freed in the next frame, so that its own events may call this.
    void clearCurrentGame() { setCurrentGame(nullptr); }

    // What the scenes change in it. Without a table they do nothing.
    void validatePlayers();
    void setCountValuesForPowerUP(const std::string& powerUpId, int count);
    void holdNews(std::uint64_t milliseconds);
    void applyIncomingNetworkEvent();

    std::string currentTableId() const;                     // "" without a table
    bool isCurrentTable(const std::string& tableId) const;  // whatever the resource
    // Tells whether the player is still where they are now, for what is asked or shown about that table.
    std::function<bool()> presence() const;

    // At a table it is the table's, on the way to one the kind that was asked for, and else public.
    std::string getGameType() const;
    std::int64_t getMaxNumberOfQuestionsInRound() const { return maxNumberOfQuestionsInRound_; }

    Signal SignalLetGo;  // the player has left the table, or sits at another one

    const Seat& seat() const { return seat_; }  // perhaps at another table than the current one
    Signal SignalWayEnded;

    // `playerState` is "online" for a player who stays for the next game, else "offline". It is said again after a
    // refusal: else the player might wait for that game without a seat.
    void standUpNextGame(const std::string& tableId, const std::string& playerState, const std::string& version);
    Signal SignalStayRefused;  // the player may have no seat there any more
    static void sendFeedback(const std::string& tableId, const std::string& questionId, const std::string& feedback);
    static void sendScreenShotQuestionId(const std::string& questionId);
    // Sent again until the server has taken it, for as long as the caller holds what this gives.
    [[nodiscard]] static engine::Ref<Insistence> sendOfflineAnswerList(
        const std::string& tableId, const std::vector<YarvelSelectAnswerInfoStruct>& answers,
        std::function<void()> onTaken);

private:
    friend class Joining;      // writes the seat
    friend class Role;         // gives the roles the model to change
    friend class TableEvents;  // makes the model, and hears how long its rounds are
    void setCurrentGame(std::shared_ptr<YarvelGame> game);
    void setMaxNumberOfQuestionsInRound(std::int64_t number) { maxNumberOfQuestionsInRound_ = number; }

    std::shared_ptr<YarvelGame> currentGame_;
    Seat seat_;
    engine::Ref<Insistence> stay_;  // as the player said it last
    std::int64_t maxNumberOfQuestionsInRound_ = 0;

public:  // Spare: nothing calls these.
    static void standUpNextGameSucess(const std::string&) {}
    static void standUpNextGameError(const std::string&) {}
};

}  // namespace roles
