#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "controller/base/seat_state.h"
#include "controller/base/signal.h"
#include "session/persistent_request.h"

class YarvelGame;
struct YarvelSelectAnswerInfoStruct;

// The types of game. The server may send other types, too.
namespace game_type {
inline constexpr char kPublic[] = "public";
inline constexpr char kParty[] = "party";
inline constexpr char kPrivate[] = "private";
inline constexpr char kTournament[] = "tournament";
inline constexpr char kRelearning[] = "relearning";
}  // namespace game_type

namespace roles {

// Owns the model of the current table and the state of the player's seat. Also sends some requests about the game.
class CurrentTable {
public:
    // Returns null without a table. Do not keep the pointer, because the table may close while its scene is still
    // running.
    const YarvelGame* currentGame() const { return currentGame_.get(); }
    // Closes the model at once and deletes it in the next frame, so that events of the model may call this function.
    void clearCurrentGame() { setCurrentGame(nullptr); }

    // These functions change the model. They do nothing without a table.
    void validatePlayers();
    void setCountValuesForPowerUP(const std::string& powerUpId, int count);
    void delayIncomingEvents(std::uint64_t milliseconds);
    void applyIncomingNetworkEvent();

    std::string currentTableId() const;                     // "" without a table
    bool isCurrentTable(const std::string& tableId) const;  // ignores the resource of the JID
    // Returns a function that tells whether the current table is still the same. If there is no table now, the function
    // tells whether there is still none.
    std::function<bool()> makeSameTableCheck() const;

    // Returns the type of the current table. Without a table, returns the type that the player has requested, or
    // "public".
    std::string getGameType() const;
    // Returns the number of questions in the whole game, not in one round.
    std::int64_t getMaxNumberOfQuestionsInRound() const { return maxNumberOfQuestionsInRound_; }

    Signal SignalTableLeft;    // emitted when the previous table is no longer the current one
    Signal SignalTableJoined;  // emitted when a table has become the current one, and when its model is replaced

    // The seat may be at a table that is not the current one.
    const SeatState& seatState() const { return seatState_; }
    Signal SignalSeatRequestEnded;

    // Tells the table whether the player stays for the next game: `playerState` is "online" or "offline". Repeats a
    // failed request, because otherwise the player might wait for the next game without a seat.
    void standUpNextGame(const std::string& tableId, const std::string& playerState, const std::string& version);
    // Emitted each time the request of standUpNextGame() fails, which may mean that the player has lost the seat.
    Signal SignalNextGameRequestRejected;
    static void sendFeedback(const std::string& tableId, const std::string& questionId, const std::string& feedback);
    static void sendScreenShotQuestionId(const std::string& questionId);
    // Repeats the request until the server accepts it, then calls `onAccepted`. Stops when the caller releases the
    // returned object.
    [[nodiscard]] static engine::Ref<PersistentRequest> sendOfflineAnswerList(
        const std::string& tableId, const std::vector<YarvelSelectAnswerInfoStruct>& answers,
        std::function<void()> onAccepted);

private:
    friend class SeatManager;  // changes the seat state
    friend class Role;         // lets its derived classes change the model
    friend class TableEvents;  // creates the model and sets the number of questions
    void setCurrentGame(std::shared_ptr<YarvelGame> game);
    void setMaxNumberOfQuestionsInRound(std::int64_t number) { maxNumberOfQuestionsInRound_ = number; }

    std::shared_ptr<YarvelGame> currentGame_;
    SeatState seatState_;
    engine::Ref<PersistentRequest> nextGameRequest_;  // tells the table whether the player stays for the next game
    std::int64_t maxNumberOfQuestionsInRound_ = 0;

public:  // The rest of this class is unused so far, but kept for later features.
    static void standUpNextGameSucess(const std::string&) {}
    static void standUpNextGameError(const std::string&) {}
};

}  // namespace roles
