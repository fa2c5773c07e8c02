#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <vector>

#include "controller/base/current_screen.h"
#include "controller/screens/scenes.h"
#include "engine/widgets/menu_item.h"
#include "practice/client_connection.h"
#include "screens/screen_world.h"

// Tests the game scene with the practice server. `start` opens an empty lobby, so the test must change to the game
// scene itself.
class PlayTest : public testing::Test {
protected:
    using Texts = std::vector<std::string>;

    void start(practice::GameOptions options = {});
    void join(const std::string& type, const std::string& code = "");
    // Waits for the first question, changes to the game scene, and waits until the options are shown.
    void enterGame();

    PlayScreen& scene() { return *world->game().screen().runningPlay(); }
    practice::CurrentQuestion question() { return world->gameServer().currentQuestion().value(); }
    bool waitForOptions(int questionNumber);
    // Returns the field of all requests with this topic that the server has received.
    Texts receivedFields(const std::string& topic, const std::string& field);
    Texts receivedAnswers() { return receivedFields("yarvel:iq:answer", "answer"); }

    // Both find the button with this text. `pictureNameOf` returns the name of the button's picture.
    static engine::MenuItem& buttonOf(const std::string& text);
    static std::string pictureNameOf(const std::string& text);
    static int countPictures(const std::string& picture) {
        return static_cast<int>(on_screen::findPictures(picture).size());
    }

    // Returns whether a picture of this size is shown. Downloaded pictures have no name by which they could be found.
    static bool isDownloadShown(engine::Size pixels);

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
    int serverClockOffset = 0;  // difference between the server's clock and the phone's clock, in seconds

    // Joins a table with these other players, and waits until the options of the first question are shown.
    void joinTable(const Texts& otherPlayers, const Question& first, practice::GameOptions options = {});
    void joinTable(const Texts& otherPlayers = {"Anna"}) { joinTable(otherPlayers, Question{}); }

    std::string idOf(const std::string& player);
    void push(const std::string& space, const std::string& fields);
    void addPlayer(const std::string& player, const std::string& state = "playing", const std::string& letters = "");
    void sendQuestion(const Question& question);
    // Returns the last question as it appears in the description of a table, where its number is missing.
    std::string questionForTableInfo() const { return "<question>" + questionFields_ + "</question>"; }
    // Sends a question, and waits until its options are shown and the scene handles events again.
    void sendQuestionAndWait(const Question& question);
    void reportAnswered(const std::string& player);
    // The result names no question, unless `moreFields` contains its ID.
    void sendRoundResult(const std::vector<Row>& rows, const std::string& fastest = "",
                         const std::string& moreFields = "");
    void sendGameResult();
    // Rejoins the table, as after a lost connection. The table then sends its description.
    void rejoinTable(const std::string& state, const std::string& fields = "");
    void sendChatMessage(const std::string& player, const std::string& text);

private:
    int questionCount_ = 0;
    std::string questionFields_;
    practice::ClientConnection* connection_ = nullptr;
};

// Returns "<name>text</name>".
std::string makeElement(const std::string& name, const std::string& text);
