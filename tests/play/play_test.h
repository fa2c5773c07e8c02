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

// Tests the game scene with the practice server. `start` opens an empty lobby, so the test must change to the game
// scene itself.
class PlayTest : public testing::Test {
protected:
    using Texts = std::vector<std::string>;

    void start(practice::GameOptions house = {});
    void join(const std::string& type, const std::string& code = "");
    // Waits for the first question, changes to the game scene, and waits until the options are shown.
    void enterGame();

    PlayScreen& scene() { return *world->game().screen().runningPlay(); }
    practice::OpenQuestion question() { return world->house().question().value(); }
    bool waitForOptions(int questionNumber);
    // Returns the field of all requests with this topic that the server has received.
    Texts heard(const std::string& topic, const std::string& field);
    Texts answersHeard() { return heard("yarvel:iq:answer", "answer"); }

    // Both find the button with this text. `pictureNameOf` returns the name of the button's picture.
    static engine::MenuItem& buttonOf(const std::string& text);
    static std::string lookOf(const std::string& text);
    static int countOf(const std::string& picture) { return static_cast<int>(sight::findPictures(picture).size()); }

    // Returns whether a picture of this size is shown. Downloaded pictures have no name by which they could be found.
    static bool showsDownload(engine::Size pixels);

    std::optional<ScreenWorld> world;
};

// A table that never starts a game. The test itself sends all events of the game.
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
    int serverAhead = 0;  // difference between the server's clock and the phone's clock, in seconds

    // Joins a table with these other players, and waits until the options of the first question are shown.
    void sitDown(const Texts& others, const Question& first, practice::GameOptions house = {});
    void sitDown(const Texts& others = {"Anna"}) { sitDown(others, Question{}); }

    std::string idOf(const std::string& player);
    void push(const std::string& space, const std::string& fields);
    void seat(const std::string& player, const std::string& state = "playing", const std::string& letters = "");
    void ask(const Question& question);
    // Returns the last question as it appears in the description of a table, where its number is missing.
    std::string openQuestion() const { return "<question>" + asked_ + "</question>"; }
    // Sends a question, and waits until its options are shown and the scene handles events again.
    void askAndWait(const Question& question);
    void tellAnswered(const std::string& player);
    // The result names no question, unless `moreFields` contains its ID.
    void tellResult(const std::vector<Row>& rows, const std::string& fastest = "", const std::string& more = "");
    void tellGameResult();
    // Rejoins the table, as after a lost connection. The table then sends its description.
    void comeBack(const std::string& state, const std::string& fields = "");
    void chat(const std::string& player, const std::string& text);

private:
    int count_ = 0;
    std::string asked_;
    practice::Player* line_ = nullptr;
};

// Returns "<name>text</name>".
std::string field(const std::string& name, const std::string& text);
