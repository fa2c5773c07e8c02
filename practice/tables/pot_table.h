#pragma once

#include "practice/tables/bidding.h"
#include "practice/tables/table.h"

namespace practice {

// The game of public tables and parties. Tickets and bids go into a pot, and wrong answers earn penalty letters. The
// best player wins the pot. The server pays a small prize to the players in second and third place, if they have not
// lost before the end of the game. The derived classes define how players come together.
class PotTable : public Table {
public:
    using Table::Table;

    bool acceptsPlayers() const override;
    void handleRequest(Seat& seat, const Request& request) override;
    void refundStakes() override;

    // Adds a player who has accepted the host's invitation.
    void addInvitedPlayer(const Account& host, Account& invited_player);
    void inviteRobot(const Account& host, Account& robot);
    void announceAllPlayers();  // Announces each player to all people at the table.

protected:
    // Called when a player joins or leaves while the table waits for players, and when this wait begins after a game.
    virtual void onWaitingPlayersChanged() = 0;
    virtual void onGameFinished() {}
    // Called before the table notifies its players that it waits for players again.
    virtual void prepareNextGame() {}
    virtual int maxPlayers() const = 0;
    // The part of the normal ticket price that the player pays. The server pays the rest into the pot.
    virtual std::int64_t ticketPrice() const;
    virtual Xml makePlayerLeftMessage(const Seat& seat);
    virtual void createGameRounds(QuestionPreferences preferences);
    virtual void sendCurrentQuestion();
    virtual void onAnswerRevealed() {}
    virtual Millis timeToNextQuestion() const;  // after the answer to the current one has been revealed

    void onPlayerJoining(Seat& seat) override;
    void onPlayerJoined(Seat& seat) override;
    void addGameTypeDetails(Xml& table_info, const Seat& viewer) override;

    int playerCount();
    Millis timeLimitOf(const Round& round) const;
    bool isSurveyNext() const;
    void startGame();
    // Starts the game as if a few questions had already been asked, and continues it when a person joins.
    void startInMiddleOfGame();

private:
    void onPlayerLeft(Seat& seat, LeaveMode mode) override;
    void onAnswer(Seat& seat, const Round& round, const std::string& text) override;
    void onSecondChanceUsed(Seat& seat) override;
    Xml makeGameResultMessage(Seat& seat) override;

    void announcePlayer(const Seat& seat, const Seat* excluded_seat = nullptr);
    void openBidding();
    void placeRobotBids(const Seat& seat);
    void placeBids(const Seat& seat, const Bidding::Bids& bids);
    Xml describeBidding(Xml element, const Seat& viewer) const;
    void closeBidding();
    std::int64_t affordableTicketPrice(const Seat& seat) const;
    std::int64_t serverTicketShare() const;
    void payStakeIntoPot(Seat& seat);
    void handleJoinDecision(Seat& seat, bool wants_to_play);

    void askQuestion(std::size_t index);
    void scheduleAnswerReveal();
    std::vector<Seat*> contestants();
    void revealAnswer();
    Xml makeRoundResultMessage(const std::vector<Seat*>& contestants);
    void askNextQuestionOrFinishGame();

    std::vector<Seat*> rankedSeats();
    void payWinners();
    void payConsolationPrizes();
    void finishGame();
    void openTableForNextGame();
    void startWaitingForNextGame();

    Pot pot_{id()};
    Bidding bidding_;
    Millis last_answer_time_ = 0;
    bool waits_for_person_ = false;
};

}  // namespace practice
