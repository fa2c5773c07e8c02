/*
 * Runs the game client against a practice server and checks both what the player sees and what the
 * server receives. A test starts the world, joins a table, enters the game and then moves time on
 * with calls such as run(), runUntil() and waitFor(). It taps options by their text and compares
 * pictures, texts, sounds and received stanzas. question() gives the question of the moment, so a
 * test that needs an earlier question keeps a copy. The connection tests cut the network, refuse
 * logins or drop the client, and then check the state after the next login.
 */
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/seat_manager.h"
#include "engine/engine.h"
#include "platform/settings_keys.h"
#include "play_test.h"
#include "practice/server.h"
#include "table/yarvel_game.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Plays complete games against the robots of the practice server.
namespace {

// Holds the steps that several tests share. The names below the class are aliases of this one
// fixture, so they group the tests by kind without separate set-up code. An ASSERT in one of the
// void helpers ends that helper but not the test that called it.
class GameTest : public PlayTest {
protected:
    void startPublicGame(practice::GameplaySettings gameplay = {}) {
        // An empty list stands for text questions, so a caller can set other values without naming
        // the kind. The list must be filled before gameplay is moved into start().
        if (gameplay.question_kinds.empty()) gameplay.question_kinds = {"text"};
        start({.gameplay = std::move(gameplay)});
        join("public");
        enterGame();
    }
    // Plays a tournament in which the second answer is given without a connection. After the reconnection, the server
    // rejects the first attempt to send this answer.
    void answerSecondQuestionOffline() {
        start({.gameplay = {.max_questions_per_game = 3, .question_kinds = {"text"}}});
        join("tournament", "open");
        enterGame();
        world->tap(question().right_answer);
        // New connections are refused before the network goes down, so the client cannot log in
        // again while the second question is open. The wait for question 3 below therefore passes
        // without a connection.
        world->xmppServer().refuseConnections();
        world->setNetwork(false);
        ASSERT_TRUE(waitForOptions(2));
        world->tap(question().right_answer);
        ASSERT_TRUE(waitForOptions(3));

        // The refusal must be in place before connections are accepted, because the client sends
        // its list of offline answers after the login.
        world->gameServer().refuseOnce("offlineanswerslist", "busy");
        world->xmppServer().acceptConnections();
        world->setNetwork(true);
    }
    void interruptConnection() {
        // The count is taken before the disconnection. A higher count afterwards shows that the
        // client has logged in again and asked for its table, so the check of the options comes
        // after the reconnection.
        const std::size_t logins = world->gameServer().receivedStanzas("activetable").size();
        world->gameServer().disconnect();
        ASSERT_TRUE(
            world->runUntil([&] { return world->gameServer().receivedStanzas("activetable").size() > logins; }, 2));
        ASSERT_TRUE(waitForOptions(1));
    }
    bool waitForResult() {
        return world->runUntil([this] { return scene().isResultShown(); }, 40);
    }
};

using Game = GameTest;
using Tournament = GameTest;
using RelearningGame = GameTest;
using LateJoin = GameTest;
using Reconnection = GameTest;

TEST_F(Game, RightAnswersLeadToTheFirstPlace) {
    // With the probability 0 the four robots answer wrongly, which fixes the numbers below: five
    // locks, one check mark, four crosses and the first place for the player.
    startPublicGame({.robot_right_answer_probability = 0, .max_robot_answer_seconds = 5, .max_questions_per_game = 2});
    EXPECT_TRUE(world->shows("1/2"));
    const practice::CurrentQuestion first = question();
    world->savePicture("question");

    world->tap(first.right_answer);
    // The first tap fixes the answer. This second tap must send nothing, so the server receives
    // one answer.
    world->tap(first.wrong_answer);
    EXPECT_THAT(receivedAnswers(), ElementsAre(first.right_answer));
    ASSERT_TRUE(world->runUntil([] { return countPictures("lock.png") == 5; }))
        << "locks for the own option and the four robots";
    world->run(0.5f);
    world->savePicture("answered");

    ASSERT_TRUE(world->waitFor("greenanswer.png"));
    world->run(1.1f);
    EXPECT_EQ(pictureNameOf(first.right_answer), "greenanswer.png");
    EXPECT_EQ(countPictures("checkmark.png"), 1);
    EXPECT_EQ(countPictures("cross.png"), 4);
    EXPECT_EQ(world->playCount("CorrectAnswer"), 1);
    world->savePicture("right");

    ASSERT_TRUE(world->waitFor("RATE THE QUESTION"));
    EXPECT_EQ(scene().getCurrentMenu(), 2);
    EXPECT_FALSE(world->shows("Share")) << "a guest cannot share";
    world->run(1);
    world->savePicture("feedback");
    world->tap("Like");
    // The repeated tap must not send a second rating: the list of received question ids holds just
    // one entry.
    world->tap("Like");
    EXPECT_THAT(receivedFields("answerfeedback", "questionid"), ElementsAre(first.id));
    ASSERT_TRUE(world->waitFor("Loading..  2/2"));
    world->savePicture("between");

    ASSERT_TRUE(waitForOptions(2));
    EXPECT_EQ(countPictures("cross.png") + countPictures("lock.png"), 0);
    world->tap(question().right_answer);
    ASSERT_TRUE(waitForResult());
    EXPECT_EQ(world->gameServer().sentPushes("results").back()["yourposition"].text, "1");
    world->run(3);
    world->savePicture("won");
    EXPECT_FALSE(world->shows("board_9patch.png"));
    EXPECT_FALSE(world->shows("Loading"));

    world->gameServer().setEnergy(4);
    world->processUntilIdle();
    EXPECT_TRUE(world->shows("4/10")) << "the result must show the new energy balance";
}

TEST_F(Game, NextGameShowsNoOldAnswersAndStaysMuted) {
    world.emplace(ScreenWorld::Options{
        .serverOptions = {
            .gameplay = {.max_robot_answer_seconds = 4, .max_questions_per_game = 1, .question_kinds = {"text"}}}});
    world->start();
    join("public");
    for (int game = 1; game <= 2; ++game) {
        SCOPED_TRACE(game);
        // In the second pass the old result is still on the screen at first, so the wait needs
        // both conditions. Their order matters too: scene() is asked only when a play scene is
        // running.
        ASSERT_TRUE(
            world->runUntil([this] { return world->game().screen().runningPlay() && !scene().isResultShown(); }));
        ASSERT_TRUE(waitForOptions(1));
        EXPECT_EQ(countPictures("holder_90_new.png"), 4 * 6) << "six letters for each robot";
        EXPECT_EQ(countPictures("lock.png"), 0);
        // Sound is switched off in the first game only. The check below in the second game then
        // shows that the setting outlives the change of game.
        if (game == 1) {
            world->tap("backtolobbybtn.png");
            world->tap("soundbtn.png");
        }
        EXPECT_EQ(engine::effectsVolume(), 0) << "the next game must stay muted";
        world->savePicture("again");
        world->tap(question().right_answer);
        EXPECT_EQ(receivedAnswers().size(), game);
        ASSERT_TRUE(waitForResult());
    }
}

// The result is restored after the countdown to the next game has ended, so it does not offer another game.
TEST_F(Game, ResultRestoredAfterARestartClosesWhenThePartyContinues) {
    world.emplace(ScreenWorld::Options{
        .serverOptions = {
            .gameplay = {.max_robot_answer_seconds = 4, .max_questions_per_game = 1, .question_kinds = {"text"}}}});
    world->start();
    // With this setting the party goes on without a tap, so the table returns to waiting for
    // players and the restored result must close.
    engine::settings().setBool(keys::kAutoReplay, true);
    join("party", "1111");
    ASSERT_TRUE(world->runUntil([this] { return world->game().screen().runningPlay(); }));
    ASSERT_TRUE(waitForResult());
    world->run(12.5f);
    world->restart();
    world->start();
    // The home button belongs to the restored result. Seeing it first matters, because the last
    // check expects it to be gone.
    ASSERT_TRUE(world->waitFor("home.png", 1));
    ASSERT_TRUE(
        world->runUntil([this] { return world->gameServer().playerInfo().table_state == "wait_for_players"; }, 5));
    world->run(2);
    world->savePicture("after-the-result");
    EXPECT_TRUE(world->shows("FINDING FRIENDS"));
    EXPECT_FALSE(world->shows("home.png"));
}

TEST_F(Game, PlayerIsEliminatedWithTheSixthPenaltyLetter) {
    // Seven questions are needed: six wrong answers bring the six letters, and the seventh shows
    // the eliminated player. The robots answer rightly and so collect no letters themselves.
    startPublicGame({.robot_right_answer_probability = 1,
                     .min_robot_answer_seconds = 2,
                     .max_robot_answer_seconds = 3,
                     .max_questions_per_game = 7});
    for (int number = 1; number <= 6; ++number) {
        ASSERT_TRUE(waitForOptions(number));
        const std::string wrong = question().wrong_answer;
        world->tap(wrong);
        ASSERT_TRUE(world->waitFor("greenanswer.png"));
        world->run(1.1f);
        EXPECT_EQ(pictureNameOf(wrong), "redanswer.png");
        // This compares two truth values, so the text must be absent after answers 1 to 5 and
        // present after answer 6.
        EXPECT_EQ(world->shows("ELIMINATED"), number == 6);
        if (number == 4) world->savePicture("wrong");
    }

    // Loading has to appear before the next wait, or that wait could end at once while question 6
    // is still shown. Together they stop at the moment when question 7 is visible without its
    // options.
    ASSERT_TRUE(world->waitFor("Loading"));
    ASSERT_TRUE(world->runUntil([this] { return !world->shows("Loading"); }));
    EXPECT_FALSE(world->shows("50-50")) << "before the options are shown";
    ASSERT_TRUE(waitForOptions(7));
    EXPECT_TRUE(world->shows("ELIMINATED! PLEASE WAIT FOR NEXT ROUND"));
    EXPECT_FALSE(world->shows("50-50"));
    world->savePicture("eliminated");
    world->tap(question().right_answer);
    EXPECT_EQ(receivedAnswers().size(), 6);
    EXPECT_TRUE(waitForResult());
}

TEST_F(Game, QuittingAsksForConfirmationAndShowsTheResult) {
    startPublicGame();
    world->pressBack();
    world->run(0.5f);
    world->savePicture("quit");
    world->tap("No");
    world->run(0.5f);
    EXPECT_FALSE(world->gameServer().playerInfo().table.empty());

    world->tap("backtolobbybtn.png");
    world->savePicture("menu");
    world->tap("backbutton.png");
    world->run(0.5f);
    world->tap("Yes");
    EXPECT_TRUE(world->gameServer().playerInfo().table.empty());
    ASSERT_TRUE(waitForResult());
    // The ticks are counted once the result is shown. An equal count after run(12) shows that the
    // question timer has stopped with the game.
    const int ticks = world->playCount("Clock");
    world->run(12);
    EXPECT_EQ(world->playCount("Clock"), ticks);
    EXPECT_TRUE(world->shows("home.png")) << "the result must stay until the player closes it";
}

TEST_F(Game, PlayerCanQuitEvenWhenTheServerDoesNotReply) {
    startPublicGame();
    // The handler does nothing, so the server swallows this one leave request. Later requests are
    // handled as usual.
    world->gameServer().interceptOnce("leavetable", [](practice::ClientConnection&, const practice::Element&) {});
    world->pressBack();
    world->run(0.5f);
    world->tap("Yes");
    EXPECT_TRUE(world->waitFor("Computing Results...", 1));
    // Nothing is tapped here. The client has to give up waiting for the result by itself and open
    // the lobby, with no sound still playing.
    world->run(10.5f);
    world->savePicture("leave-without-reply");
    EXPECT_TRUE(world->runUntil([this] { return world->game().screen().runningLobby() != nullptr; }, 2));
    EXPECT_THAT(world->sounds.playingEffects(), IsEmpty());
}

TEST_F(Game, BackKeyOpensTheLobbyWhenNoResultArrivesAfterQuitting) {
    startPublicGame();
    world->gameServer().interceptOnce("leavetable", [](practice::ClientConnection&, const practice::Element&) {});
    world->pressBack();
    world->tap("Yes");
    world->run(1);
    world->pressBack();
    EXPECT_TRUE(world->runUntil([this] { return world->game().screen().runningLobby() != nullptr; }, 2));
}

// The server does not confirm the leave request before the connection is lost. So the game repeats the request after
// the next login, even if the player has requested another table.
TEST_F(Game, RequestToLeaveTheTableIsRepeatedAfterALostConnection) {
    startPublicGame({.min_robot_answer_seconds = 1, .max_robot_answer_seconds = 2});
    world->gameServer().interceptOnce("leavetable", [](practice::ClientConnection&, const practice::Element&) {});
    world->pressBack();
    world->run(0.5f);
    world->tap("Yes");
    // This request for another table comes after the leave request and before the disconnection.
    // It must be dropped: the last check finds no join request on the server.
    world->game().seatManager().joinPublicTable("party", "1111");
    world->gameServer().disconnect();
    EXPECT_TRUE(world->runUntil([this] { return world->gameServer().receivedStanzas("leavetable").size() == 2; }, 5));
    EXPECT_TRUE(world->runUntil([this] { return world->game().screen().runningLobby() != nullptr; }, 5));
    EXPECT_THAT(world->gameServer().receivedStanzas("joinactivetable"), IsEmpty());
}

TEST_F(Reconnection, SendsTheAnswerThatWasGivenOffline) {
    // The robots answer late, so they do not finish the question while the connection is lost and
    // restored. Many tests below use the same times for this.
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    const std::string right = question().right_answer;
    world->gameServer().setPowerUps("50-50", 77);
    world->setNetwork(false);
    ASSERT_TRUE(world->waitUntil([this] { return world->shows("YOU ARE OFFLINE!!!!"); }));
    // Taps before the next frame, because the player may be logged in again by then.
    world->stage().tap(engine::TestStage::centerOf(buttonOf(right)));
    world->savePicture("offline");

    world->setNetwork(true);
    world->run(1);
    EXPECT_FALSE(world->shows("YOU ARE OFFLINE!!!!"));
    EXPECT_EQ(world->gameServer().receivedStanzas("offlineanswerslist").at(0)["query"]["offline_data"]["answer"].text,
              right);
    EXPECT_EQ(countPictures("lock.png"), 1) << "the chosen option must be marked after reconnecting";
    EXPECT_TRUE(world->shows("77")) << "the new number of power-ups must be shown";
    ASSERT_TRUE(world->waitFor("greenanswer.png"));
    EXPECT_EQ(world->playCount("CorrectAnswer"), 1);
    EXPECT_EQ(world->gameServer().playerInfo().penalty_letters, "");
    EXPECT_TRUE(waitForOptions(2));
}

TEST_F(Game, QuestionTimerIsCorrectWhenTheAppReturnsFromTheBackground) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    // run(6) takes place in the background, so the timer has to make up for this time when the app
    // returns.
    engine::director().enterBackground();
    world->run(6);
    engine::director().enterForeground();
    ASSERT_TRUE(world->waitUntil([this] { return world->game().me().isLoggedIn(); }));
    ASSERT_TRUE(waitForOptions(1));
    // The number is the first child of the timer picture. The two checks accept 5 to 10, a range
    // that allows for the time in the background and the new login.
    const int seconds =
        std::stoi(engine::as<engine::Label>(on_screen::find("timerpop.png")->children().front())->string());
    EXPECT_GT(seconds, 4);
    EXPECT_LT(seconds, 11);
    world->tap(question().right_answer);
    EXPECT_THAT(receivedAnswers(), ElementsAre(question().right_answer));
}

TEST_F(Reconnection, GameThatWasOpenedOfflineStartsAfterReconnecting) {
    start({.gameplay = {.question_kinds = {"text"}}});
    join("public");
    ASSERT_TRUE(world->runUntil([this] { return world->gameServer().currentQuestion().has_value(); }));
    world->xmppServer().refuseConnections();
    world->setNetwork(false);
    ASSERT_TRUE(world->waitUntil([this] { return !world->game().me().isLoggedIn(); }));
    // The server's game is already running, but the client is offline. Opening the scene by hand
    // must therefore show Retry.
    world->game().navigation().showGamePlayScene();
    world->step(0);
    world->step(0.5f);
    EXPECT_TRUE(world->shows("Retry"));
    world->savePicture("entered-offline");

    world->xmppServer().acceptConnections();
    world->setNetwork(true);
    world->step(15);  // The failed login attempt times out.
    // The first question has gone by during the outage, so the first options for the player are
    // those of question 2.
    ASSERT_TRUE(waitForOptions(2));
    EXPECT_FALSE(world->shows("Retry"));
    world->tap(question().right_answer);
    EXPECT_EQ(receivedAnswers().size(), 1);
}

TEST_F(Reconnection, ContinuesWithTheSameQuestion) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    interruptConnection();
    world->tap(question().right_answer);
    EXPECT_THAT(receivedAnswers(), ElementsAre(question().right_answer));
}

TEST_F(Reconnection, KeepsTheEffectOfAUsedSecondChancePowerUp) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    world->gameServer().setPowerUps("2nd chance", 5);
    world->processUntilIdle();
    world->tap(question().wrong_answer);
    world->tap("2nd chance");
    interruptConnection();
    // The second chance has taken back the wrong answer, so after the login no option may be
    // locked and no offline list may be sent.
    EXPECT_EQ(countPictures("lock.png"), 0);
    EXPECT_THAT(world->gameServer().receivedStanzas("offlineanswerslist"), IsEmpty());
    world->tap(question().right_answer);
    EXPECT_THAT(receivedAnswers(), ElementsAre(question().wrong_answer, question().right_answer));
}

TEST_F(Reconnection, SecondChanceAnswerCountsWhenTheServerRejectedTheFirstAnswer) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    world->gameServer().setPowerUps("2nd chance", 5);
    world->processUntilIdle();
    world->tap(question().wrong_answer);
    // The wrong answer has no result yet, so the client sends it again in a list after the login.
    // Refusing that list leaves the answer open on the client, where the second chance must still
    // replace it.
    world->gameServer().refuseOnce("offlineanswerslist", "busy");
    interruptConnection();
    world->tap("2nd chance");
    world->run(2);
    world->tap(question().right_answer);
    ASSERT_TRUE(world->waitFor("greenanswer.png"));
    EXPECT_EQ(world->gameServer().playerInfo().penalty_letters, "");
}

TEST_F(Reconnection, SendsALostSecondChancePowerUpAgainBeforeTheSecondAnswer) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    world->gameServer().setPowerUps("2nd chance", 5);
    world->processUntilIdle();
    world->tap(question().wrong_answer);
    // From here the server reads nothing, while the client still takes itself for connected. The
    // power-up and the second answer are sent but get lost.
    world->xmppServer().setReceiving(false);
    for (const std::string& target : {std::string("2nd chance"), question().right_answer}) {
        world->stage().tap(engine::TestStage::centerOf(*on_screen::find(target)));
        world->step();
        world->step();
    }
    // The connection is cut before the server reads again. In the opposite order it could still
    // receive the lost stanzas, and nothing would have to be sent again.
    world->gameServer().disconnect();
    world->xmppServer().setReceiving(true);
    ASSERT_TRUE(world->waitUntil([this] { return !world->game().me().isLoggedIn(); }));
    ASSERT_TRUE(waitForOptions(1));
    // One entry means that the power-up came with the new connection alone. The empty penalty
    // letters below show that it took effect before the right answer arrived.
    EXPECT_EQ(receivedFields("notifypowerupused", "id").size(), 1);
    ASSERT_TRUE(world->waitFor("greenanswer.png", 20));
    EXPECT_EQ(world->gameServer().playerInfo().penalty_letters, "");
}

TEST_F(Game, SecondChancePowerUpCannotBeUsedOffline) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    world->tap(question().wrong_answer);
    world->xmppServer().refuseConnections();
    world->gameServer().disconnect();
    ASSERT_TRUE(world->waitUntil([this] { return world->shows("YOU ARE OFFLINE!!!!"); }));
    world->tap("2nd chance");
    EXPECT_EQ(countPictures("lock.png"), 1) << "the table has not received the second chance";
    world->xmppServer().acceptConnections();
}

TEST_F(Reconnection, ProfileOpenedOfflineDoesNotCoverTheGame) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    // The server accepts each login only after the tap.
    static std::atomic<practice::ClientConnection*> pendingLogin;
    // The handler only stores the client, so the login stays open until acceptLogin() is called
    // below. The variable is static, so the lambda can use it without a capture. It is atomic,
    // which allows the handler to run on another thread than the test.
    world->xmppServer().setLoginHandler([](practice::ClientConnection& client) { pendingLogin = &client; });
    // The player's own portrait, and that of another player.
    for (const engine::Vec2 portrait : {engine::Vec2{320, 150}, engine::Vec2{64, 75}}) {
        world->gameServer().disconnect();
        ASSERT_TRUE(world->waitUntil([this] { return world->shows("YOU ARE OFFLINE!!!!"); }));
        world->stage().tap(portrait);
        ASSERT_TRUE(world->runUntil([] { return pendingLogin != nullptr; }));
        // exchange() takes the client and clears the variable in one step, so the next portrait
        // waits for a new login and not for the old pointer.
        pendingLogin.exchange(nullptr)->acceptLogin();
        ASSERT_TRUE(world->waitUntil([this] { return world->game().me().isLoggedIn(); }));
        world->run(3);
        for (const DialogSlot slot : {DialogSlot::Message, DialogSlot::Info}) {
            EXPECT_FALSE(world->game().dialogs().findDialog(slot));
        }
        // The same tap while logged in opens the dialog. This shows that the point lies on the
        // portrait, so the missing dialog above was not caused by a missed tap.
        world->tapAt(portrait);
        EXPECT_TRUE(world->game().dialogs().findDialog(DialogSlot::Info));
        world->game().dialogs().removeDialogAtOnce(DialogSlot::Info);
    }
}

TEST_F(Reconnection, UsingASecondChanceKeepsTheOfflineAnswersToOtherQuestions) {
    answerSecondQuestionOffline();
    world->gameServer().setPowerUps("2nd chance", 5);
    ASSERT_TRUE(world->runUntil([this] { return !world->gameServer().receivedStanzas("offlineanswerslist").empty(); }));
    ASSERT_TRUE(waitForOptions(3));
    // The client may still hold the refused offline answer to question 2. The second chance
    // applies to question 3 and must take back the answer to that question alone.
    for (const std::string& target : {question().wrong_answer, std::string("2nd chance"), question().right_answer})
        world->tap(target);
    ASSERT_TRUE(world->runUntil([this] { return !world->gameServer().sentPushes("results").empty(); }));
    // Three right answers: question 1 online, question 2 offline, question 3 with the second
    // chance. Losing the offline answer would give 2.
    EXPECT_EQ(world->gameServer().sentPushes("results").back()["totalcorrect"].text, "3");
}

TEST_F(Reconnection, KeepsTheHintsOfUsedPowerUps) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    const auto optionLooks = [options = question().options] {
        std::vector<std::pair<int, engine::Color>> looks;
        for (const auto& text : options)
            looks.emplace_back(on_screen::findText(text)->opacity(), buttonOf(text).color());
        return looks;
    };
    const auto plain = optionLooks();
    for (const char* name : {"50-50", "public poll"}) world->tap(name);
    const auto marked = optionLooks();
    // Without this check the test would also pass if the power-ups changed nothing.
    ASSERT_NE(marked, plain);
    interruptConnection();
    EXPECT_EQ(optionLooks(), marked);
}

TEST_F(Game, RestartingTheProgramKeepsTheAnswerAndTheUsedPowerUps) {
    world.emplace(ScreenWorld::Options{.serverOptions = {.gameplay = {.min_robot_answer_seconds = 13,
                                                                      .max_robot_answer_seconds = 14,
                                                                      .robots_send_emoticons = false,
                                                                      .question_kinds = {"text"}}}});
    world->start();
    join("public");
    ASSERT_TRUE(world->runUntil([this] { return world->game().screen().runningPlay() != nullptr; }));
    ASSERT_TRUE(waitForOptions(1));
    const auto restart = [this] {
        world->restart();
        world->start();
        ASSERT_TRUE(waitForOptions(1));
    };
    // An option that is ruled out does not have the full opacity of 255. Removing the options with
    // the full value leaves the ruled out ones, two here.
    const auto ruledOut = [options = question().options] {
        Texts texts = options;
        std::erase_if(texts, [](const std::string& text) { return on_screen::findText(text)->opacity() == 255; });
        return texts;
    };
    world->tap("50-50");
    const Texts before = ruledOut();
    ASSERT_EQ(before.size(), 2);
    restart();
    EXPECT_EQ(ruledOut(), before);
    // The power-up was used before the restart, so this tap must not send it again. The server
    // still has one entry.
    world->tap("50-50");
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), ElementsAre("50-50"));

    const std::string right = question().right_answer;
    world->tap(right);
    restart();
    EXPECT_EQ(countPictures("lock.png"), 1);
    world->tap(question().wrong_answer);
    // The program may send the saved answer again after a restart, so repeats are allowed. The tap
    // on the wrong option must not add another text.
    EXPECT_THAT(receivedAnswers(), testing::Each(right));
}

TEST_F(Reconnection, SendsTheAutoReplaySettingToTheServer) {
    startPublicGame({.min_robot_answer_seconds = 13, .max_robot_answer_seconds = 14});
    for (const bool autoReplay : {false, true}) {
        engine::settings().setBool(keys::kAutoReplay, autoReplay);
        world->setNetwork(false);
        ASSERT_TRUE(world->waitUntil([this] { return !world->game().me().isLoggedIn(); }));
        world->setNetwork(true);
        world->run(1);
        // The value reports the replay setting and not the state of the connection, which has just
        // been restored. back() takes the latest message, since the earlier ones stay in the list.
        EXPECT_EQ(receivedFields("nextround", "player_state").back(), autoReplay ? "online" : "offline");
    }
}

TEST_F(Game, ShowsThePictureOfAQuestion) {
    startPublicGame({.question_kinds = {"image"}});
    EXPECT_TRUE(world->waitUntil([] { return isDownloadShown({608, 300}); }));
    world->savePicture("picture");
}

TEST_F(LateJoin, PlayerCanWatchUntilTheNextRound) {
    start({.gameplay = {.question_kinds = {"text"}}});
    join("party", "2222");
    ASSERT_TRUE(world->waitFor("Watch till next round"));
    world->run(0.5f);
    world->savePicture("late");
    world->tap("Watch till next round");
    ASSERT_TRUE(waitForOptions(4));
    EXPECT_TRUE(world->shows("WATCHING MODE! PLEASE WAIT FOR NEXT ROUND"));
    EXPECT_TRUE(world->shows("PLAYERS"));
    world->savePicture("watching");
    world->tap(question().right_answer);
    EXPECT_THAT(receivedAnswers(), IsEmpty());
    ASSERT_TRUE(world->waitFor("greenanswer.png"));
    EXPECT_FALSE(world->shows("timeup_txt.png")) << "a watcher cannot miss a question";
    EXPECT_FALSE(world->waitFor("Watch till next round", 10)) << "the game does not ask again";

    world->tap("pc_infoicon.png");
    EXPECT_TRUE(world->game().dialogs().findDialog(DialogSlot::PartyInfo));
}

TEST_F(LateJoin, PlayerStartsWithThePenaltyLettersOfTheWorstPlayer) {
    start({.gameplay = {.question_kinds = {"text"}}});
    join("party", "2222");
    ASSERT_TRUE(world->waitFor("Start with YA"));
    EXPECT_TRUE(world->shows(world->game().table().currentGame()->question().questionText))
        << "the question that is being rated";
    world->run(0.5f);
    world->tap("Start with YA");
    ASSERT_TRUE(waitForOptions(4));
    // Taken letters are white. With YA the letter A is taken, but R, which comes next in YARVEL,
    // is not.
    EXPECT_EQ(on_screen::findText("A")->color(), engine::colors::white);
    EXPECT_NE(on_screen::findText("R")->color(), engine::colors::white);
    EXPECT_TRUE(world->waitUntil([] { return countPictures("defaultplayericon.png") == 0; }))
        << "the pictures of the other players must be downloaded";
    world->savePicture("party");
    world->tap(question().right_answer);
    EXPECT_EQ(receivedAnswers().size(), 1);
}

TEST_F(Tournament, ShowsThePlayersRankAndTheLeaderboardBetweenQuestions) {
    start({.gameplay = {.max_questions_per_game = 2, .question_kinds = {"text"}}});
    join("tournament", "open");
    enterGame();
    EXPECT_TRUE(world->shows("TOURNAMENT!!!!!"));
    EXPECT_FALSE(world->shows("yarvel_placeholder.png"));
    world->savePicture("tournament");
    world->tap(question().right_answer);

    ASSERT_TRUE(world->waitFor("PLAYER NAME"));
    // One question is right out of one asked, and one of the two is still to come: 2 - 1 = 1 TO
    // GO.
    EXPECT_THAT(world->texts(), testing::IsSupersetOf({"1/1", "1 TO GO", "RIGHT", "TIME"}));
    EXPECT_TRUE(world->shows("ts_topPlayer_icon.png"));
    EXPECT_FALSE(world->shows("Like"));
    world->savePicture("leaders");

    // An incomplete result changes only the values that it contains.
    world->gameServer().push("yarvel:iq:broadcast:tourroundresult", makeElement("marquee", "Half time"));
    world->processUntilIdle();
    EXPECT_THAT(world->texts(), testing::IsSupersetOf({"1/1", "Half time", "1 TO GO", "RIGHT"}));
    // The name has 29 characters and is shown as its first 23 with two dots. The time is in
    // seconds: 3661 = 3600 + 60 + 1, shown as 1 H 1 M 1 S.
    const std::string row = makeElement("playername", "Maximiliana-Theodora von Quiz") + makeElement("rank", "128") +
                            makeElement("time", "3661");
    world->gameServer().push("yarvel:iq:broadcast:tourroundresult",
                             "<mini_leaderboard>" + makeElement("title1", "superfast") +
                                 makeElement("data_title", "TIME") + "<player_data>" + row +
                                 "</player_data></mini_leaderboard>");
    world->processUntilIdle();
    EXPECT_THAT(world->texts(), testing::IsSupersetOf({"1/1", "Maximiliana-Theodora vo..", "1 H 1 M 1 S"}));
    world->savePicture("superfast");

    ASSERT_TRUE(waitForOptions(2));
    EXPECT_FALSE(world->shows("PLAYER NAME"));
    // The second question gets no tap. It counts as asked but not as right, which gives 1/2.
    ASSERT_TRUE(world->waitFor("timeup_txt.png"));
    ASSERT_TRUE(world->waitFor("PLAYER NAME"));
    EXPECT_TRUE(world->shows("1/2"));
    ASSERT_TRUE(waitForResult());
    EXPECT_FALSE(world->shows("YOUR RANK"));
}

TEST_F(Tournament, ShowsThePlayersCurrentRankAfterRejoining) {
    start({.gameplay = {.max_questions_per_game = 2, .question_kinds = {"text"}}});
    join("tournament", "open");
    enterGame();
    world->gameServer().push("yarvel:iq:tableinfo",
                             makeElement("type", "tournament") + makeElement("tablestate", "ask_question") +
                                 makeElement("playercount", "40") + makeElement("playerrank", "12") +
                                 makeElement("questioncorrect", "3") + makeElement("questionasked", "5"));
    world->processUntilIdle();
    EXPECT_THAT(world->texts(), testing::IsSupersetOf({"12/40", "3/5"}));
}

TEST_F(Tournament, ShowsTheRightAnswerAfterALostConnection) {
    start({.gameplay = {.max_questions_per_game = 3, .question_kinds = {"text"}}});
    join("tournament", "open");
    enterGame();
    world->gameServer().disconnect();
    // The connection was lost during question 1, so the loop checks questions 2 and 3, the rest of
    // this game. The picture must still be there after run(1), so a short flash does not pass.
    for (int number = 2; number < 4; ++number) {
        ASSERT_TRUE(waitForOptions(number));
        ASSERT_TRUE(world->waitFor("greenanswer.png", 16));
        world->run(1);
        EXPECT_TRUE(world->shows("greenanswer.png")) << number;
        EXPECT_TRUE(world->waitFor("PLAYER NAME"));
    }
}

TEST_F(Tournament, LateResultOfAQuestionDoesNotCloseTheNextQuestion) {
    start({.gameplay = {.max_questions_per_game = 2, .question_kinds = {"text"}}});
    join("tournament", "open");
    enterGame();
    // The result is built while question 1 is current, so it holds the right answer to that
    // question. It is pushed during question 2 and must not lock the options there.
    const std::string result = makeElement("correctans", question().right_answer) + "<player>" +
                               makeElement("answercorrect", "notanswered") + "</player>";
    ASSERT_TRUE(waitForOptions(2));
    world->run(2);
    world->gameServer().push("yarvel:iq:broadcast:tourroundresult", result);
    world->processUntilIdle();
    world->tap(question().right_answer);
    EXPECT_THAT(receivedAnswers(), ElementsAre(question().right_answer));
    EXPECT_TRUE(world->waitFor("greenanswer.png", 16));
}

TEST_F(Tournament, CountsTheAnswersGivenOffline) {
    answerSecondQuestionOffline();
    EXPECT_TRUE(world->waitFor("2/3")) << testing::PrintToString(world->texts());
    const auto lists = world->gameServer().receivedStanzas("offlineanswerslist");
    EXPECT_EQ(lists.size(), 2) << "the first list was rejected";
    for (const auto& list : lists) EXPECT_EQ(list["query"].children.size(), 2);
}

TEST_F(RelearningGame, HasNoTimerAndShowsTheRightAnswerAfterTheTap) {
    start({.gameplay = {.max_questions_per_game = 3, .question_kinds = {"text"}}});
    join("relearning");
    enterGame();
    EXPECT_TRUE(world->shows("RELEARNING!!!!!"));
    world->run(30);
    EXPECT_FALSE(world->shows("timerpop.png"));
    EXPECT_EQ(world->playCount("Clock"), 0);

    const practice::CurrentQuestion first = question();
    world->tap(first.wrong_answer);
    world->run(1);
    EXPECT_EQ(pictureNameOf(first.wrong_answer), "redanswer.png");
    EXPECT_EQ(pictureNameOf(first.right_answer), "greenanswer.png");
    world->savePicture("relearning");
    ASSERT_TRUE(waitForOptions(2));

    // Inserts this question directly, because the session does not pass on the previous answer.
    const YarvelQuestion repeated{.sender = world->game().table().currentTableId(),
                                  .question = "Again?",
                                  .correctAnswer = "Yes",
                                  .previousAnswer = "No",
                                  .options = {{"Yes"}, {"No"}}};
    // currentGame() gives read access only, so the cast is needed to insert the event in place of
    // the network. The question carries the id of the current table as its sender.
    const_cast<YarvelGame*>(world->game().table().currentGame())
        ->insertOnIncomingNetworkEvent(
            {IncomingNetworkEvent::Type::Question, std::make_shared<YarvelQuestion>(repeated)});
    world->run(3);
    world->tap("Yes");
    world->run(1);
    world->savePicture("previous");
    ASSERT_TRUE(world->shows("yq_rl_previous.png"));
    // The marker must be attached to the button of No, which is the previous answer, and not to
    // the button that was tapped.
    EXPECT_EQ(on_screen::find("yq_rl_previous.png")->parent(), &buttonOf("No"));
    ASSERT_TRUE(world->waitFor("3/3"));
    world->run(1);
    EXPECT_FALSE(world->shows("yq_rl_previous.png"));
}

TEST_F(RelearningGame, ContinuesAndResendsAnAnswerThatABusyServerRejected) {
    start({.gameplay = {.max_questions_per_game = 3, .question_kinds = {"text"}}});
    join("relearning");
    enterGame();
    for (int refusals = 0; refusals < 3; ++refusals) world->gameServer().refuseOnce("answer", "Busy");
    for (const char* place : {"1/3", "2/3"}) {
        ASSERT_TRUE(world->waitFor(place));
        world->run(2);
        world->tap("option_9patch.png");
    }
    world->run(8);
    const Texts answered = receivedAnswers();
    // The first answer is sent 4 times: 3 refused attempts and the accepted one. With the single
    // answer to the second question this makes 5.
    EXPECT_EQ(std::ranges::count(answered, answered.front()), 4) << testing::PrintToString(answered);
    EXPECT_EQ(answered.size(), 5);
}

TEST_F(Game, TournamentShowsNoEmptyLeaderboardAfterARestartBetweenQuestions) {
    world.emplace(
        ScreenWorld::Options{.serverOptions = {.gameplay = {.max_questions_per_game = 2, .question_kinds = {"text"}}}});
    world->start();
    join("tournament", "open");
    ASSERT_TRUE(waitForOptions(1));
    world->tap(question().right_answer);
    ASSERT_TRUE(world->waitFor("PLAYER NAME"));
    world->restart();
    world->start();
    ASSERT_TRUE(world->runUntil([this] { return world->game().screen().runningPlay() != nullptr; }));
    world->run(0.5f);
    world->savePicture("restarted-between-questions");
    // The server is between two questions, so the restarted client has no leaderboard to show. An
    // empty board must stay hidden until the result of question 2 arrives.
    EXPECT_FALSE(world->gameServer().currentQuestion());
    EXPECT_FALSE(world->shows("PLAYER NAME"));
    ASSERT_TRUE(waitForOptions(2));
    EXPECT_TRUE(world->waitFor("PLAYER NAME", 30));
}

}  // namespace
