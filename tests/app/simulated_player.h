#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "practice/state/random_source.h"
#include "screens/screen_world.h"

class Dialog;

// Simulates a player who knows the game and plays it by what the screen shows. The phone of this player is slow: it
// shows only a few long frames per second, so that the test runs through a whole game quickly.
class SimulatedPlayer {
public:
    enum class Mode { Public, Party, Tournament, Relearning };
    static constexpr int kModes = 4;
    static constexpr float kLookInterval = 0.5f;  // seconds between two looks at the screen

    // The world must run in lockstep. Otherwise minutes of game time could pass before another thread gets to run.
    SimulatedPlayer(ScreenWorld& world, practice::RandomSource& random) : world_(world), random_(random) {}

    void wait(float seconds);
    [[nodiscard]] bool waitUntil(const GameWorld::Condition& condition, float maxSeconds);

    // Taps the target if it is visible.
    void tap(const std::string& target);

    // Taps a random button of the dialog, if there is one.
    void answer(Dialog& dialog);
    // Returns whether the player has answered this dialog. It may stay open or open again until the server has
    // confirmed the answer.
    bool hasAnswered(const engine::Node& dialog) const;

    bool isOnline() const;
    bool isAtGameSelection() const;
    // Returns whether the player is online at the game selection, with nothing in front of it.
    bool isIdleInLobby() const;
    // Returns to the game selection. Uses only the back key, the buttons of dialogs, and taps that close the emoticons.
    testing::AssertionResult returnToLobby();
    void answerQuitQuestion();  // Quits the table, but not the program.
    const std::string& lastQuitTable() const { return lastQuitTable_; }
    // Requests a seat from the lobby, and waits until both the server and the game have the player at the table.
    testing::AssertionResult joinTable(Mode mode);
    bool isAtAssignedTable() const;
    bool isGameRunning() const;  // Asks the server about the player's table.
    // Bids or answers if that is possible, and waits for kLookInterval.
    void playOneStep();
    bool isResultShown() const;

    // Describes the screen, the state of the game and of the server, and the last actions, for the message of a
    // failure.
    std::string describeSituation() const;

private:
    void requestSeat(Mode mode);
    void answer(const std::string& option);
    void tryToLeaveScreen();
    void closeEmoticons();

    ScreenWorld& world_;
    practice::RandomSource& random_;
    std::string lastQuitTable_;
    std::vector<std::string>
        answeredDialogs_;  // the texts of all dialogs that were open when the player last answered one
};

// Returns the centers of all enabled buttons below this node that are on the screen, the rearmost first.
std::vector<engine::Vec2> enabledButtonCenters(const engine::Node& root);
// Finds a dialog without buttons. It takes all taps.
const engine::Node* findNotice();
// Returns all texts below this node, each with a space after it.
std::string collectTexts(const engine::Node& root);
// Returns whether this is the dialog "Check your internet connection". Returns false for null.
bool isNetworkQuestion(const Dialog* dialog);
