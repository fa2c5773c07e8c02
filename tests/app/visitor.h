#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "practice/house/chance.h"
#include "screens/screen_world.h"

class Dialog;

// Somebody who knows the game and plays it by what the screen shows. Their phone is slow: with a few long frames to the
// second, a whole game costs little.
class Visitor {
public:
    enum class Mode { Public, Party, Tournament, Relearning };
    static constexpr int kModes = 4;
    static constexpr float kGlance = 0.5f;  // seconds between two looks at the screen

    // The world must run in lockstep, or minutes would fly by before another thread has had its turn.
    Visitor(ScreenWorld& world, practice::Chance& dice) : world_(world), dice_(dice) {}

    void wait(float seconds);
    [[nodiscard]] bool waitUntil(const GameWorld::Condition& condition, float atMostSeconds);

    // If it is there.
    void tap(const std::string& what);

    // By any of its buttons, if it has some.
    void answer(Dialog& dialog);
    // It may still show, or again, until the server has confirmed the answer.
    bool hasAnswered(const engine::Node& dialog) const;

    bool isOnline() const;
    bool isAtGameSelection() const;
    // Online, at the game selection, with nothing over it.
    bool isHome() const;
    // With nothing but the back key, the buttons of dialogs and a touch that closes the emoticons.
    testing::AssertionResult goHome();
    void answerAboutQuitting();                                  // yes, unless the program is meant
    const std::string& tableQuit() const { return tableQuit_; }  // the last one, which was on the screen
    // From home, until both the server and the game have the player at a table.
    testing::AssertionResult sitDown(Mode mode);
    bool isAtTheServersTable() const;
    bool isGameRunning() const;  // at the server, with a seat for the player
    // Bids or answers, if there is occasion, and waits for the next glance.
    void play();
    bool seesTheEnd() const;

    // What the screen, the game and the server say, and the diary.
    std::string whereabouts() const;

private:
    void askForSeat(Mode mode);
    void answer(const std::string& option);
    void backOut();
    void closeEmoticons();

    ScreenWorld& world_;
    practice::Chance& dice_;
    std::string tableQuit_;
    std::vector<std::string> answered_;  // the words of all dialogs at the last tap, which reached one of them
};

// The buttons under this node that are enabled and on the screen, from the back to the front.
std::vector<engine::Vec2> buttonsOf(const engine::Node& root);
// All that is written there, with a blank after each text.
std::string textIn(const engine::Node& root);
// "Check your internet connection"; false for null.
bool isAboutNetwork(const Dialog* dialog);
