#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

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

// Owns the model of the joined table, and sends the requests to a table whose replies nobody waits for.
class CurrentTable {
public:
    // Null without a table. Ask anew each time: it may be gone while its scene still runs.
    YarvelGame* currentGame() const { return currentGame_.get(); }
    // The model is closed at once and freed in the next frame, so that its own events may call this.
    void clearCurrentGame() { setCurrentGame(nullptr); }

    std::string currentTableId() const;                     // "" without a table
    bool isCurrentTable(const std::string& tableId) const;  // whatever the resource

    void setGameType(const std::string& type) { gameType_ = type; }
    const std::string& getGameType() const { return gameType_; }
    std::int64_t getMaxNumberOfQuestionsInRound() const { return maxNumberOfQuestionsInRound_; }

    // `playerState` is "online" for a player who stays for the next game, else "offline".
    static void standUpNextGame(const std::string& tableId, const std::string& playerState, const std::string& version);
    static void sendFeedback(const std::string& tableId, const std::string& questionId, const std::string& feedback);
    static void sendScreenShotQuestionId(const std::string& questionId);
    static void sendOfflineAnswerList(const std::string& tableId,
                                      const std::vector<YarvelSelectAnswerInfoStruct>& answers);

private:
    friend class TableEvents;  // makes the model, and hears how long its rounds are
    void setCurrentGame(std::shared_ptr<YarvelGame> game);
    void setMaxNumberOfQuestionsInRound(std::int64_t number) { maxNumberOfQuestionsInRound_ = number; }

    std::shared_ptr<YarvelGame> currentGame_;
    std::string gameType_ = game_type::kPublic;
    std::int64_t maxNumberOfQuestionsInRound_ = 0;

public:  // Spare: nothing calls these.
    static void standUpNextGameSucess(const std::string&) {}
    static void standUpNextGameError(const std::string&) {}
};

}  // namespace roles
