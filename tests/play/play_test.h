#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <vector>

#include "controller/base/current_screen.h"
#include "controller/screens/scenes.h"
#include "engine/widgets/menu_item.h"
#include "practice/player.h"
#include "screens/screen_world.h"

// The game scene with the practice server at the other end. `start` makes the lobby a bare sky, so the test
// leads the player over.
class PlayTest : public testing::Test {
protected:
    using Texts = std::vector<std::string>;

    void start(practice::GameOptions house = {});
    void join(const std::string& type, const std::string& code = "");
    // Waits for the table's first question, and for its options on the game scene.
    void enterGame();

    PlayScreen& scene() { return *world->game().screen().runningPlay(); }
    practice::OpenQuestion question() { return world->house().question().value(); }
    bool waitForOptions(int questionNumber);
    // The field of every request about the topic so far.
    Texts heard(const std::string& topic, const std::string& field);
    Texts answersHeard() { return heard("yarvel:iq:answer", "answer"); }

    // The button that carries this text, and the name of the picture that it shows.
    static engine::MenuItem& buttonOf(const std::string& text);
    static std::string lookOf(const std::string& text);
    static int countOf(const std::string& picture) { return static_cast<int>(sight::findPictures(picture).size()); }

    // Whether a picture of so many pixels is there; downloads have no name.
    static bool showsDownload(engine::Size pixels);

    std::optional<ScreenWorld> world;
};

// A table that waits for players for ever, so that the test can say all that happens at it.
class ScriptedTable : public PlayTest {
protected:
    struct Question {
        std::string text = "Which river flows through Budapest?";
        Texts options = {"Rhine", "Danube", "Vistula", "Elbe"};
        std::string right = "Danube";
        std::string type = "text";
        std::string link;
        std::string video;
        std::string extra = "false";
        int seconds = 15;
        std::string polled = "Danube";
    };
    struct Row {
        std::string player;  // a name, or kMe
        std::string verdict;
        std::string letters;
    };
    static constexpr char kMe[] = "me";
    int serverAhead = 0;  // its clock, in seconds

    // With these other players, and until the first question's options are up.
    void sitDown(const Texts& others, const Question& first, practice::GameOptions house = {});
    void sitDown(const Texts& others = {"Anna"}) { sitDown(others, Question{}); }

    std::string idOf(const std::string& player);
    void push(const std::string& space, const std::string& fields);
    void seat(const std::string& player, const std::string& state = "playing", const std::string& letters = "");
    void ask(const Question& question);
    // The one that was asked last, as a table describes it to a player who comes back: without its number.
    std::string openQuestion() const { return "<question>" + asked_ + "</question>"; }
    // Until the options are up and the scene takes events again.
    void askAndWait(const Question& question);
    void tellAnswered(const std::string& player);
    // It names no question, unless `more` does.
    void tellResult(const std::vector<Row>& rows, const std::string& fastest = "", const std::string& more = "");
    void tellGameResult();
    // The line was cut, and the table describes itself anew.
    void comeBack(const std::string& state, const std::string& fields = "");
    void chat(const std::string& player, const std::string& text);

private:
    int count_ = 0;
    std::string asked_;
    practice::Player* line_ = nullptr;
};

// <name>text</name>
std::string field(const std::string& name, const std::string& text);
