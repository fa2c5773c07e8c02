/*
 * Sends questions, results, rejoins and media to a table in many orders and checks what the player
 * sees, hears and can still send. A typical test calls joinTable, which opens the first question,
 * then sends further questions and results, lets time pass and looks at the screen and at the
 * messages the server received. Questions are numbered from q1 in the order of sending, and some
 * results name an id to belong to an earlier question. Many pictures and sounds come from a web
 * server inside the test, which can hold back a reply. Received answers add up while a test stays
 * at its table.
 */
#include <future>

#include "controller/base/current_table.h"
#include "controller/base/downloads.h"
#include "controller/content/native_ads.h"
#include "controller/content/question_media.h"
#include "controller/content/tournament_content.h"
#include "controller/flow/navigation.h"
#include "controller/play/seat_manager.h"
#include "engine/engine.h"
#include "platform/web/web_manager.h"
#include "play/feedback_panel.h"
#include "play/play_header.h"
#include "play_test.h"
#include "protocol/account/content.h"
#include "sdk/facebook_ad_handler.h"
#include "sdk/facebook_native_ad.h"
#include "sdk/quobi_video_ads_handler.h"
#include "support/web_server.h"
#include "widgets/scenery/scenery.h"
#include "world/simulate_push.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Tests questions, answers and results in every order in which the server may send them.
namespace {

constexpr char kTimeUp[] = "timeup_txt.png";
constexpr char kWarning[] = "kicked";

// Each topic gets its own suite name through an alias of this class, so all tests share these
// helpers while reports group them by topic.
class QuestionTest : public ScriptedTable {
protected:
    // An option that a result has coloured uses another picture and is not counted, so this is the
    // number of options without a verdict.
    static int countOptions() { return countPictures("option_9patch.png"); }
    static std::string shownSeconds() {
        return as<Label>(on_screen::find("timerpop.png")->children().front())->string();
    }
    // Lets 1.1 s pass, a little more than one second, so a running timer must play its Clock sound
    // at least once. Each call thus uses up answering time, which tests with short questions must
    // allow for.
    bool isTicking() {
        const int before = world->playCount("Clock");
        world->run(1.1f);
        return world->playCount("Clock") > before;
    }
    // The picture goes through a temporary file because Image is saved to a path. The process id
    // in the name keeps test processes that run at the same time apart. Tests choose unusual
    // sizes, such as 31 by 17, to recognise a download on the screen by its size.
    static std::string makePictureFile(int width, int height, Color color = {200, 90, 160}) {
        const std::string path = testing::TempDir() + "made-" + std::to_string(getpid()) + ".png";
        EXPECT_TRUE(Image(width, height, color).save(path));
        const std::string bytes = readFile(path);
        std::remove(path.c_str());
        return bytes;
    }
    std::string artUrl(const std::string& name) { return world->gameServer().url("/art/" + name); }
    Texts loopingSounds() {
        Texts files;
        // The list of played sounds also holds sounds that have ended, so only loops that are
        // still playing count.
        for (const PlayedSound& play : world->sounds.playedSounds()) {
            if (play.isLooping && world->sounds.isPlaying(play.id)) files.push_back(play.file);
        }
        return files;
    }
};

using Questions = QuestionTest;
using QuestionTimer = QuestionTest;
using QuestionMedia = QuestionTest;
using Advertisement = QuestionTest;
using PowerUps = QuestionTest;
using SecondChancePowerUp = QuestionTest;
using InactivityWarning = QuestionTest;
using GameResult = QuestionTest;
using TableTheme = QuestionTest;
using TournamentLeaderboard = QuestionTest;

TEST_F(Questions, ShowAtMostFourOptionsAndNoneOfThePreviousQuestion) {
    joinTable();
    // Empty options are dropped, so the third case shows two. The last case has six, of which four
    // are shown; Danube is the right answer and must be among them although it comes last in the
    // list.
    for (const auto& [options, shown] : {std::pair<Texts, int>{{}, 0},
                                         {{"Danube"}, 1},
                                         {{"Danube", "", "Po"}, 2},
                                         {{"Po", "Ebro", "Seine", "Volga", "Tiber", "Danube"}, 4}}) {
        sendQuestionAndWait({.options = options});
        EXPECT_EQ(countOptions(), shown);
        EXPECT_EQ(world->shows("Danube"), shown > 0);
        // With no, one or two options there are fewer than two wrong ones to rule out. The
        // power-up must cope with that.
        world->tap("50-50");
        sendRoundResult({{kMe, "notanswered", ""}});
        world->run(3);
    }
}

TEST_F(Questions, LongQuestionsAndOptionsFitIntoTheirBoxes) {
    const std::string longOption = "The one that rises in the Black Forest and reaches the sea after ten countries";
    // The per cent signs must be shown as plain text: isInsideItsParent looks for the whole
    // string, so text treated as a format would not be found.
    const std::string longText =
        "Which of these rivers, on whose banks four capital cities stand and which was for centuries the frontier of "
        "an empire, flows through more countries than any other on Earth, 100% of them in Europe, before it ends in a "
        "delta that is famous for its pelicans? %s %n";
    // The options cover long text with spaces, Cyrillic and Chinese characters, and sixty wide
    // letters without a place to break the line.
    const Texts options{longOption, "Дунай – Duna – Dunărea", "多瑙河", std::string(60, 'W')};
    joinTable({"Maximiliana-Theodora", "Åsa", "李小龍", "WWWWWWWWWW"}, {.text = longText, .options = options});
    world->savePicture("long");
    const auto isInsideItsParent = [](const std::string& text) {
        const Node& label = *on_screen::findText(text);
        return label.bounds().width <= label.parent()->width() && label.bounds().height <= label.parent()->height();
    };
    EXPECT_TRUE(isInsideItsParent(longText));
    for (const std::string& option : options) {
        EXPECT_TRUE(isInsideItsParent(option)) << option;
        // Comparing sizes alone would miss a text that fits but sits too low, so its distance from
        // the lower edge is checked as well.
        EXPECT_GE(on_screen::findText(option)->bounds().y, 10) << option << " touches the lower edge of its button";
    }

    sendQuestionAndWait({.text = longText, .type = "image", .link = artUrl("clock.png")});
    EXPECT_TRUE(isInsideItsParent(longText));
    world->savePicture("long-picture");
}

TEST_F(Questions, LongTopicDoesNotCoverTheQuestionNumber) {
    start();
    PlayHeader header(*mainLayer());
    header.showQuestionCounter("10/15");
    header.setTitle("HISTORY OF THE NINETEENTH AND TWENTIETH CENTURY");
    EXPECT_LT(on_screen::findText("HISTORY")->bounds().right(), on_screen::findText("10/15")->bounds().x);
}

TEST_F(InactivityWarning, AppearsWhenThePlayerHasMissedFiveQuestions) {
    joinTable({"Anna"}, {.seconds = 3});
    for (int miss = 1; miss <= 5; ++miss) {
        ASSERT_TRUE(world->waitFor(kTimeUp, 5));
        EXPECT_EQ(shownSeconds(), "0");
        // The time is over, so this tap must send nothing; the check after the loop proves it for
        // all five questions.
        world->tap("Rhine");
        sendRoundResult({{kMe, "notanswered", ""}});
        world->run(0.8f);
        EXPECT_EQ(pictureNameOf("Danube"), "greenanswer.png");
        EXPECT_EQ(world->shows(kWarning), miss == 5);
        if (miss == 1) world->savePicture("time-out");
        ASSERT_TRUE(world->waitFor("Like", 2));
        EXPECT_EQ(world->shows("RATE THE QUESTION"), miss < 5);
        sendQuestion({.seconds = 3});
    }
    EXPECT_THAT(receivedAnswers(), IsEmpty());
    EXPECT_EQ(world->playCount("WrongAnswer"), 0);
}

TEST_F(InactivityWarning, ClosesWhenTheGameEnds) {
    joinTable({"Anna"}, {.seconds = 3});
    while (!world->shows(kWarning)) {
        ASSERT_TRUE(world->waitFor(kTimeUp, 5));
        world->run(0.1f);
        // Leaves before another result and question are sent, so that the game result below
        // arrives while the warning is open.
        if (world->shows(kWarning)) break;
        sendRoundResult({{kMe, "notanswered", ""}});
        sendQuestionAndWait({.seconds = 3});
    }
    sendGameResult();
    world->run(1);
    EXPECT_FALSE(world->shows(kWarning));
}

TEST_F(InactivityWarning, AnswerResetsTheNumberOfMissedQuestions) {
    joinTable({"Anna"}, {.seconds = 4});
    for (int number = 1; number <= 6; ++number) {
        // Questions 1, 2, 4, 5 and 6 are missed. That makes five in total but at most three in a
        // row, so the warning would appear at question 6 if the answer to question 3 did not reset
        // the count.
        const bool answers = number == 3;
        if (answers) world->tap("Rhine");
        ASSERT_TRUE(answers || world->waitFor(kTimeUp, 5));
        sendRoundResult({{kMe, answers ? "false" : "notanswered", ""}});
        world->run(0.8f);
        EXPECT_FALSE(world->shows(kWarning)) << number;
        sendQuestionAndWait({.seconds = 4});
    }
}

TEST_F(QuestionTimer, StopsWhenAllPlayersHaveAnswered) {
    joinTable();
    // The second round shows that the number of players who have answered starts from zero with
    // the next question. If it were kept, the first answer would already stop the timer.
    for (int number = 1; number <= 2; ++number) {
        world->tap("Rhine");
        reportAnswered(kMe);
        EXPECT_TRUE(isTicking()) << number;
        reportAnswered("Anna");
        EXPECT_FALSE(isTicking());
        sendQuestionAndWait({});
    }
}

TEST_F(Questions, WatcherSeesNoTimeUpMessageAndCanAnswerAfterBecomingAPlayer) {
    joinTable();
    const auto sendActivation = [this](const char* activate) {
        push("broadcast:activatepartyjoin", makeElement("player", idOf(kMe)) + makeElement("activate", activate) +
                                                makeElement("player_state", "playing"));
    };
    sendActivation("false");
    sendQuestionAndWait({});
    // The result has no row for the watcher, who must not be told that the time is up.
    sendRoundResult({{"Anna", "true", ""}});
    world->run(1);
    EXPECT_FALSE(world->shows(kTimeUp));

    sendQuestionAndWait({});
    // A watcher's tap must have no effect; otherwise Elbe would be among the received answers. The
    // activation alone then opens the same question for answering.
    world->tap("Elbe");
    sendActivation("true");
    EXPECT_FALSE(world->shows("WATCHING"));
    world->tap("Rhine");
    sendRoundResult({{kMe, "false", "Y"}});
    world->run(1);
    EXPECT_THAT(receivedAnswers(), ElementsAre("Rhine"));
    EXPECT_EQ(pictureNameOf("Rhine"), "redanswer.png");
    EXPECT_FALSE(world->shows(kTimeUp));
}

TEST_F(QuestionTimer, ShowsTheCorrectTimeAfterALongFrame) {
    joinTable();
    // One frame lasts 6 s. A timer that took off one second per frame or per tick would lag
    // behind; after 7.1 s in all, the number must match the time that has really passed.
    world->step(6);
    world->run(1.1f);
    EXPECT_EQ(shownSeconds(), "7");
    EXPECT_NEAR(as<ProgressNode>(on_screen::find("timerfiller.png"))->percentage(), 55, 8);
}

TEST_F(Questions, QuestionThatArrivesEarlyShowsNothingOfThePreviousQuestion) {
    joinTable();
    // The next question arrives while the previous one is still open (-1), or in one of the animations after its
    // result.
    for (const float secondsAfterResult : {-1.0f, 0.1f, 1.0f, 1.85f, 3.0f, 4.1f}) {
        SCOPED_TRACE(testing::Message() << secondsAfterResult << " s after the result");
        world->tap("Rhine");
        if (secondsAfterResult > 0) sendRoundResult({{kMe, "false", ""}});
        // The value -1 means 0.95 s with the question still open and without a result, while 1.85
        // means 1.8 s after the result.
        world->run(std::abs(secondsAfterResult) - 0.05f);
        sendQuestionAndWait({.type = "audio"});
        world->run(1);
        EXPECT_EQ(countOptions(), 4);
        EXPECT_TRUE(world->shows("audio_on.png"));
        EXPECT_TRUE(isTicking());
        for (const char* old : {"Like", "Loading", "lock.png", kTimeUp}) EXPECT_FALSE(world->shows(old)) << old;
    }
    EXPECT_TRUE(world->waitFor(kTimeUp, 15)) << "the answer to the previous question must not count";
}

TEST_F(QuestionTimer, UsesTheServersClock) {
    joinTable();
    serverClockOffset = 1000;
    const auto now = static_cast<long>(unixTime());
    // The server's clock is 1000 s ahead of the phone's. The reply gives both times, so the game
    // can work out the difference. It must be prepared before the result, because the result
    // triggers the request.
    world->gameServer().answerOnce("getgameservertime",
                                   makeElement("server_time", std::to_string(now + serverClockOffset)) +
                                       makeElement("client_time", std::to_string(now)));
    // After a result, the game synchronizes its clock with the server.
    sendRoundResult({{kMe, "notanswered", ""}});
    sendQuestionAndWait({});
    EXPECT_NEAR(std::stoi(shownSeconds()), 13, 1);
}

TEST_F(QuestionTimer, IsNotChangedWhenThePhoneCorrectsItsClock) {
    joinTable();
    const std::string before = shownSeconds();
    // The phone's clock jumps ahead by 8 s while only 1.1 s of play pass. The shown number may
    // fall by about one, not by nine.
    const TestClock corrected(unixTime() + 8);
    world->run(1.1f);
    EXPECT_NEAR(std::stoi(shownSeconds()), std::stoi(before) - 1, 1);
}

TEST_F(Questions, ResultOfAnotherQuestionDoesNotEndTheCurrentQuestion) {
    struct Result {
        const char* questionId;
        const char* rightAnswer;
        bool ends;
    };
    joinTable();
    // The id q1 belongs to the first question, so that result is ignored even though its right
    // answer True fits. Without an id the right answer decides: False does not fit, TRUE does
    // because case is ignored, and a result with neither id nor answer is accepted.
    for (const auto& [questionId, rightAnswer, ends] :
         {Result{"q1", "True", false}, Result{"", "False", false}, Result{"", "TRUE", true}, Result{"", "", true}}) {
        SCOPED_TRACE(testing::Message() << "result of question '" << questionId << "' with the right answer '"
                                        << rightAnswer << "'");
        sendQuestionAndWait({.options = {"True", "False"}, .right = "True"});
        const std::string more = makeElement("questionid", questionId) + makeElement("correctans", rightAnswer);
        sendRoundResult({{kMe, "notanswered", "Y"}, {"Anna", "true", ""}}, "", more);
        EXPECT_EQ(countPictures("fill_bg.png"), ends) << "Anna's answer is shown with the result";
        // Answers add up over the loop, so the test compares with the number before the tap: it
        // must stay the same exactly when the question has ended.
        const std::size_t before = receivedAnswers().size();
        world->tap("True");
        EXPECT_EQ(receivedAnswers().size() == before, ends);
        EXPECT_EQ(isTicking(), !ends);
        world->run(4);
    }
}

TEST_F(Questions, EndWhenTheResultArrivesInTheSameFrameAsTheRejoin) {
    joinTable();
    // The empty reply replaces the server's own description of the table, so that the test can
    // choose the moment for it.
    world->gameServer().answerOnce("joinactivetable", "");
    world->game().seatManager().joinActiveTable(world->game().table().currentTableId());
    world->processUntilIdle();
    const std::string me = makeElement("playerid", idOf(kMe)) + makeElement("player_state", "playing");
    // No time passes between this table description and the result that follows, so both are
    // handled in the same frame. The result must not be lost although the question has not been
    // shown again yet.
    world->gameServer().push("yarvel:iq:tableinfo", makeElement("type", "public") +
                                                        makeElement("tablestate", "handle_answers") + "<player>" + me +
                                                        "</player>" + questionForTableInfo());
    sendRoundResult({{kMe, "notanswered", "Y"}});
    EXPECT_TRUE(world->waitFor("greenanswer.png", 1));
    EXPECT_FALSE(isTicking());
    world->tap("Rhine");
    EXPECT_THAT(receivedAnswers(), IsEmpty());
    EXPECT_TRUE(world->waitFor("Like", 3));
}

TEST_F(Questions, ResultEndsTheQuestionEvenWhenNoOptionIsRight) {
    joinTable();
    // Danube is not among the options, so no button can be marked as right. The id q2 in the
    // result names the open question, and that is enough to end it.
    sendQuestionAndWait({.options = {"Rhine", "Elbe"}, .right = "Danube"});
    sendRoundResult({{kMe, "notanswered", "Y"}}, "",
                    makeElement("questionid", "q2") + makeElement("correctans", "Danube"));
    EXPECT_FALSE(isTicking());
    for (const char* target : {"Rhine", "50-50"}) world->tap(target);
    EXPECT_THAT(receivedAnswers(), IsEmpty());
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), IsEmpty());
}

TEST_F(Questions, AnswerRejectedByTheServerIsSentAgainWhileTheQuestionIsOpen) {
    joinTable();
    world->gameServer().refuseOnce("answer", "busy");
    world->tap("Danube");
    // The refused answer is sent again within these 1.5 s.
    world->run(1.5f);
    EXPECT_THAT(receivedAnswers(), ElementsAre("Danube", "Danube"));

    sendQuestionAndWait({});
    world->gameServer().refuseOnce("answer", "busy");
    world->tap("Rhine");
    // This result ends the question, so the refused Rhine is dropped: even after 3 s it was
    // received only once.
    sendRoundResult({{kMe, "notanswered", "Y"}});
    world->run(3);
    EXPECT_THAT(receivedAnswers(), ElementsAre("Danube", "Danube", "Rhine"));

    sendQuestionAndWait({});
    world->gameServer().refuseOnce("answer", "busy");
    world->tap("Elbe");
    // The open question is q3, so a result for q2 does not end it and the refused Elbe is sent
    // again.
    sendRoundResult({{kMe, "notanswered", "YA"}}, "", makeElement("questionid", "q2"));
    world->run(1.5f);
    EXPECT_THAT(receivedAnswers(), ElementsAre("Danube", "Danube", "Rhine", "Elbe", "Elbe"))
        << "the result belongs to the previous question";
}

TEST_F(Questions, QuestionNumberAndFastestPlayerAreStillShownAfterRejoining) {
    joinTable();
    sendQuestionAndWait({});
    ASSERT_TRUE(world->shows("2/15"));
    const std::string players = "<player>" + makeElement("playerid", idOf("Anna")) + makeElement("playername", "Anna") +
                                makeElement("player_state", "playing") + "</player>";
    const auto rejoinIn = [&](const char* state) {
        rejoinTable(state, makeElement("maxnumofquestions", "15") + players + questionForTableInfo());
    };
    rejoinIn("handle_answers");
    EXPECT_TRUE(world->shows("2/15"));

    sendRoundResult({{kMe, "notanswered", "Y"}}, "Anna");
    // In the first pass the game has the result that names Anna. Before the second pass a new
    // question is sent without a result, so rejoining must not show the fastest player of the
    // earlier question.
    for (const bool isResultKnown : {true, false}) {
        rejoinIn("handle_question_feedback");
        ASSERT_TRUE(world->shows("Like"));
        EXPECT_EQ(world->shows("fastest_placeholder.png"), isResultKnown);
        sendQuestion({});  // The result of this question is lost with the connection.
    }
}

TEST_F(Questions, PreviousQuestionIsHiddenAfterRejoiningBetweenQuestions) {
    joinTable();
    for (const char* state : {"ask_question", "handle_question_feedback"}) {
        sendQuestionAndWait({});
        // The description contains the old question although the table's state says that none is
        // open. The state must decide.
        rejoinTable(state, questionForTableInfo());
        ASSERT_TRUE(world->waitFor("Loading..", 4)) << state;
        EXPECT_FALSE(world->shows("Which river")) << state;
    }
    sendQuestionAndWait({});
    EXPECT_TRUE(world->shows("Which river"));

    sendGameResult();
    rejoinTable("ask_question");
    EXPECT_TRUE(world->shows("Loading.."));
    EXPECT_FALSE(world->shows("Which river")) << "the result screen was removed";
}

TEST_F(Questions, PreviousQuestionIsHiddenWhileAPlayerWhoHasQuitWaitsForTheResult) {
    joinTable();
    // The empty handler swallows the request to leave, so the server does not confirm it and the
    // player stays in the scene, waiting for the result.
    world->gameServer().interceptOnce("leavetable", [](practice::ClientConnection&, const practice::Element&) {});
    world->pressBack();
    world->tap("Yes");
    sendRoundResult({{kMe, "notanswered", ""}});
    ASSERT_TRUE(world->waitFor("Loading..", 8));
    world->savePicture("quit-between-questions");
    EXPECT_FALSE(world->shows("Which river"));
}

TEST_F(Questions, OptionsKeepTheirRandomOrderWhenAQuestionIsShownAgain) {
    const auto optionsFromTop = [] {
        Texts texts{"Rhine", "Danube", "Vistula", "Elbe"};
        // The y axis points up, so descending y gives the order from the top.
        std::ranges::sort(texts, std::greater(), [](const std::string& text) { return buttonOf(text).y(); });
        return texts;
    };
    joinTable();
    std::set<Texts> orders;
    for (int number = 2; number <= 9; ++number) {
        const Texts before = optionsFromTop();
        rejoinTable("handle_answers", questionForTableInfo());
        world->run(1);
        EXPECT_EQ(optionsFromTop(), before);
        orders.insert(before);
        sendQuestionAndWait({});
    }
    // Four options have 24 orders, so eight shuffled questions are practically certain to differ
    // at least once. One single order would mean that the options are not shuffled.
    EXPECT_GT(orders.size(), 1u);
}

TEST_F(Questions, AreShownOneAfterAnotherWhenSeveralArriveTogether) {
    joinTable();
    sendQuestion({.text = "Second?", .options = {"Two"}});
    sendQuestion({.text = "Third?", .options = {"Three"}});
    sendQuestion({.text = "Fourth?", .options = {"Four"}});
    ASSERT_TRUE(world->waitFor("Three", 3));
    EXPECT_TRUE(world->shows("Third?"));
    world->run(0.3f);
    world->tap("Three");
    // The answer must carry the id of the question on the screen, q3, although q4 has already been
    // sent.
    EXPECT_THAT(receivedFields("yarvel:iq:answer", "id"), ElementsAre("q3"));
    EXPECT_TRUE(world->waitFor("Four", 3));
}

TEST_F(Questions, ResultIsShownEvenWhenThePreviousQuestionGotNoResult) {
    joinTable({"Anna"}, {.seconds = 3});
    ASSERT_TRUE(world->waitFor(kTimeUp, 5));
    // The first question ran out of time without a result. This must not make the game swallow the
    // result of the next one.
    sendQuestionAndWait({});
    world->tap("Danube");
    sendRoundResult({{kMe, "true", ""}});
    EXPECT_TRUE(world->waitFor("checkmark.png", 1));
    EXPECT_TRUE(world->waitFor("Like", 3));
}

TEST_F(Questions, ResultIsShownForTheQuestionAfterAnUnansweredSurvey) {
    joinTable();
    sendQuestionAndWait({.options = {"Fine", "Dull"}, .right = "", .extra = "survey", .seconds = 3});
    // The survey runs out unanswered and gets no result, which must not hold up the next question.
    world->run(3);
    sendQuestionAndWait({});
    sendRoundResult({{kMe, "notanswered", "Y"}});
    EXPECT_TRUE(world->waitFor("greenanswer.png", 1));
    EXPECT_TRUE(world->waitFor("Like", 3));
}

TEST_F(Questions, CanBeAnsweredUntilTheirResultIsShown) {
    joinTable();
    world->run(1.5f);
    sendQuestion({});
    world->run(0.7f);
    // The result arrives 0.7 s after the question and is not shown at once. Until it is, a tap
    // must still be sent, although the message already contains the player's elimination.
    sendRoundResult({{kMe, "false", "YARVEL"}});
    EXPECT_FALSE(world->shows("ELIMINATED"));
    world->tap("Danube");
    EXPECT_THAT(receivedAnswers(), ElementsAre("Danube"));
    EXPECT_TRUE(world->waitFor("ELIMINATED", 2));
}

TEST_F(Questions, GameMenuClosesWhenThePlayerCancelsQuitting) {
    joinTable();
    for (const char* target : {"backtolobbybtn.png", "backbutton.png", "No"}) world->tap(target);
    world->run(0.5f);
    EXPECT_FALSE(world->shows("gpsettingbg.png"));
}

TEST_F(Questions, DoubleTapOnADialogDoesNotAnswerTheQuestion) {
    joinTable();
    world->pressBack();
    world->run(0.5f);
    // The position is kept because the button is gone when the second and third tap are made at
    // the same place.
    const Vec2 no = TestStage::centerOf(*on_screen::find("No"));
    world->tapAt(no);
    // A tap 0.15 s after the first counts as part of a double tap and must be swallowed. The third
    // one, at least 0.45 s after the first, is a tap of its own.
    world->run(0.15f);
    ASSERT_FALSE(world->shows("No"));
    world->tapAt(no);
    EXPECT_THAT(receivedAnswers(), IsEmpty());

    world->run(0.3f);
    world->tapAt(no);
    EXPECT_THAT(receivedAnswers(), SizeIs(1)) << "the third tap must reach the option behind the dialog";
}

TEST_F(Questions, TouchHeldSinceThePreviousQuestionDoesNotAnswerTheNextQuestion) {
    joinTable();
    const Vec2 option = TestStage::centerOf(buttonOf("Rhine"));
    // The finger goes down in one question and up in the next. Only a touch that begins and ends
    // in the same question may count as an answer.
    world->stage().touch(option);
    sendRoundResult({{kMe, "notanswered", ""}});
    sendQuestionAndWait({});
    world->stage().endTouch(option);
    world->processUntilIdle();
    EXPECT_THAT(receivedAnswers(), IsEmpty());
    world->tapAt(option);
    EXPECT_THAT(receivedAnswers(), SizeIs(1));
}

TEST_F(Questions, AnswersAreComparedWithoutRegardToCase) {
    // The test sends no result, so after the 3 s the game must judge the answer by the right
    // answer it got with the question, where DANUBE matches Danube.
    joinTable({"Anna"}, {.right = "DANUBE", .seconds = 3});
    world->tap("Danube");
    ASSERT_TRUE(world->waitFor("checkmark.png", 5));
    EXPECT_EQ(world->playCount("CorrectAnswer"), 1);
}

TEST_F(Questions, OptionsThatDifferOnlyInCaseAreDistinguished) {
    joinTable();
    for (const auto& [right, wrong] : {std::pair{"Co", "CO"}, {"CO", "Co"}}) {
        // The poll names the wrong option, which differs from the right one only in case. Although
        // case is ignored elsewhere, an exact match must win for the poll as well as for the final
        // colours.
        sendQuestionAndWait({.options = {"Fe", "Co", "CO", "Cu"}, .right = right, .seconds = 4, .polled = wrong});
        world->tap("public poll");
        EXPECT_NE(buttonOf(wrong).color(), buttonOf(right).color());
        EXPECT_EQ(buttonOf(right).color(), buttonOf("Fe").color());
        world->tap(wrong);
        ASSERT_TRUE(world->waitFor("greenanswer.png", 5));
        EXPECT_EQ(pictureNameOf(right), "greenanswer.png");
        EXPECT_EQ(pictureNameOf(wrong), "redanswer.png");
    }
}

TEST_F(QuestionMedia, LatePictureOfAnEarlierQuestionIsNotShown) {
    joinTable();
    // A future from share() can be copied along with the handler. The handler waits for it, which
    // holds back the late picture until the newer question is open.
    std::promise<void> release;
    WebServer web([late = makePictureFile(31, 17), timely = makePictureFile(32, 18),
                   released = release.get_future().share()](WebServer::Connection& connection) {
        if (connection.target() == "/late") released.wait();
        connection.respond(connection.target() == "/late" ? late : timely);
    });
    sendQuestionAndWait({.type = "image", .link = web.url("/late")});
    sendQuestionAndWait({.type = "video", .link = web.url("/timely")});
    release.set_value();
    // The two pictures differ in size, 31 by 17 and 32 by 18, so the checks can tell which one is
    // shown.
    ASSERT_TRUE(world->waitUntil([] { return isDownloadShown({32, 18}); }));
    EXPECT_FALSE(isDownloadShown({31, 17}));
}

TEST_F(QuestionMedia, PictureIsDownloadedAgainAfterReconnecting) {
    joinTable();
    std::atomic<int> visits = 0;
    WebServer web([&, picture = makePictureFile(64, 36)](WebServer::Connection& connection) {
        // The first request gets no reply until the client gives up; later ones get the picture.
        // The counter is atomic because the handler runs while the test reads it.
        ++visits == 1 ? connection.waitUntilClientCloses() : connection.respond(picture);
    });
    sendQuestionAndWait({.type = "image", .link = web.url("/river")});
    ASSERT_TRUE(world->waitUntil([&] { return visits == 1; }));
    world->run(5);
    rejoinTable("handle_answers", questionForTableInfo());
    EXPECT_TRUE(world->waitUntil([] { return isDownloadShown({64, 36}); }));
}

TEST_F(QuestionMedia, SpecialOfferDoesNotCancelThePictureDownload) {
    joinTable();
    std::promise<void> release;
    WebServer web([picture = makePictureFile(64, 36),
                   released = release.get_future().share()](WebServer::Connection& connection) {
        released.wait();
        connection.respond(picture);
    });
    sendQuestionAndWait({.type = "image", .link = web.url("/river")});
    // The offer arrives while the picture's reply is held back, so a cancelled download could not
    // show up below.
    world->gameServer().triggerEvent(practice::ServerEvent::SpecialOffer);
    world->processUntilIdle();
    release.set_value();
    EXPECT_TRUE(world->waitUntil([] { return isDownloadShown({64, 36}); }));
}

TEST_F(QuestionMedia, EmptyPictureFileIsDownloadedAgain) {
    WebServer web(
        [picture = makePictureFile(64, 36)](WebServer::Connection& connection) { connection.respond(picture); });
    joinTable();
    push("tableinfo", makeElement("type", "tournament") + makeElement("tablestate", "ask_question"));
    const std::string file = writableFolder() + quobi::WebManager::encodeFilename(web.url("/river"));
    // An empty file is put where the download would be stored, under the name derived from its
    // address. Its mere existence must not count as a stored picture.
    ASSERT_TRUE(writeFile(file, ""));
    sendQuestionAndWait({.type = "image", .link = web.url("/river")});
    EXPECT_TRUE(world->waitUntil([] { return isDownloadShown({64, 36}); }));
}

TEST_F(QuestionMedia, SoundThatArrivesAfterTheQuestionIsNotPlayed) {
    joinTable();
    std::promise<void> release;
    WebServer web([tune = readFile("sounds/YQ_SD_UI_ButtonTap_v3.mp3"), marker = makePictureFile(32, 18),
                   released = release.get_future().share()](WebServer::Connection& connection) {
        if (connection.target() == "/late") released.wait();
        connection.respond(connection.target() == "/marker" ? marker : tune);
    });
    sendQuestionAndWait({.type = "audio", .link = web.url("/late")});
    sendRoundResult({{kMe, "notanswered", ""}});
    release.set_value();
    // Downloads are processed in their order. When this picture has arrived, the sound has arrived, too.
    roles::Downloads marker;
    bool markerArrived = false;
    marker.downloadImage(web.url("/marker"), [&markerArrived](const auto&) { markerArrived = true; });
    ASSERT_TRUE(world->waitUntil([&] { return markerArrived; }));
    EXPECT_THAT(loopingSounds(), IsEmpty());

    // This sound arrives in time and plays, which shows that the empty list above was not due to a
    // sound that cannot be played.
    sendQuestionAndWait({.type = "audio", .link = web.url("/timely")});
    EXPECT_TRUE(world->waitUntil([this] { return !loopingSounds().empty(); }));
}

TEST_F(QuestionMedia, SoundStopsAfterTheQuestionAndMutingAppliesToLaterQuestions) {
    joinTable();
    sendQuestionAndWait({.text = "Which song begins like this?", .type = "audio", .link = artUrl("tune_twinkle.mp3")});
    ASSERT_TRUE(world->waitUntil([this] { return !loopingSounds().empty(); }));
    world->savePicture("audio");
    sendQuestionAndWait({});
    EXPECT_THAT(loopingSounds(), IsEmpty());

    sendQuestionAndWait({.type = "audio", .link = artUrl("tune_jingle.mp3")});
    ASSERT_TRUE(world->waitUntil([this] { return !loopingSounds().empty(); }));
    world->tap("audio_on.png");
    EXPECT_TRUE(world->shows("audio_off.png"));
    sendRoundResult({{kMe, "notanswered", ""}});
    EXPECT_THAT(loopingSounds(), IsEmpty());
    sendQuestionAndWait({});
    // Muting during the sound question lasts beyond it: the volume is 0 and both settings are off
    // in the next question.
    EXPECT_EQ(effectsVolume(), 0);
    EXPECT_FALSE(settings().getBool("MUSIC") || settings().getBool("EFFECT"));

    world->tap("backtolobbybtn.png");
    world->tap("mutebtn.png");
    EXPECT_EQ(effectsVolume(), 1);
    EXPECT_TRUE(world->shows("soundbtn.png"));
    world->tap("Budapest");
    EXPECT_FALSE(world->shows("soundbtn.png"));
}

TEST_F(QuestionMedia, SoundPlaysAgainWhenThePlayerUsesASecondChance) {
    joinTable();
    sendQuestionAndWait({.type = "audio", .link = artUrl("tune_twinkle.mp3")});
    ASSERT_TRUE(world->waitUntil([this] { return !loopingSounds().empty(); }));
    // Both players have answered, so the sound stops. The second chance reopens the question, and
    // its sound must start again.
    reportAnswered("Anna");
    world->tap("Rhine");
    reportAnswered(kMe);
    ASSERT_THAT(loopingSounds(), IsEmpty());
    world->tap("2nd chance");
    EXPECT_TRUE(world->waitUntil([this] { return !loopingSounds().empty(); }));
}

TEST_F(QuestionMedia, SoundStopsWhenThePlayerRejoinsBetweenQuestions) {
    joinTable();
    sendQuestionAndWait({.type = "audio", .link = artUrl("tune_twinkle.mp3")});
    ASSERT_TRUE(world->waitUntil([this] { return !loopingSounds().empty(); }));
    rejoinTable("ask_question");
    EXPECT_THAT(loopingSounds(), IsEmpty());
}

TEST_F(Questions, BackgroundMusicRisesInPitchInSevenStepsDuringAQuestion) {
    joinTable({"Anna"}, {.seconds = 100});
    world->run(75);
    std::vector<int> hundredths;
    for (const PlayedSound& play : world->sounds.playedSounds()) {
        // The normal pitch of 1 is left out. The pitch rises by 0.01 each time up to 1.07 and then
        // stays there, which gives the three entries of 107; whole hundredths avoid comparing
        // rounded fractions.
        if (play.pitch > 1 && play.file.find("Music") != std::string::npos)
            hundredths.push_back(std::lround(100 * play.pitch));
    }
    EXPECT_THAT(hundredths, ElementsAre(101, 102, 103, 104, 105, 106, 107, 107, 107));
}

TEST_F(Advertisement, AppearsInsteadOfAQuestionOnlyAfterItsDownload) {
    joinTable();
    // Without a downloaded advertisement an ordinary question is shown instead, but without a
    // number.
    sendQuestionAndWait({.extra = "ad"});
    EXPECT_TRUE(world->shows("Budapest")) << "no advertisement was received yet";
    EXPECT_FALSE(world->shows("2/15"));

    WebServer web([cover = makePictureFile(60, 30), icon = makePictureFile(28, 28, colors::yellow)](auto& connection) {
        connection.respond(connection.target() == "/cover" ? cover : icon);
    });
    quobi::FacebookAdHandler::getInstance()->signalNativeAdsReceived(quobi::FacebookNativeAd(
        false, R"({"title":"Fizzy Water","callToAction":"Try it","adChoiceLink":"https://ads.example/why",)"
               R"("coverImageUrl":")" +
                   web.url("/cover") + R"(","adChoiceUrl":")" + web.url("/icon") + "\"}"));
    ASSERT_TRUE(world->waitUntil([this] {
        return world->game().nativeAds().isAdCoverDownloadedForKey(world->game().nativeAds().nativeAdPlacementId());
    }));
    sendQuestionAndWait({.options = {}, .extra = "ad"});
    ASSERT_TRUE(world->waitUntil([] { return isDownloadShown({28, 28}); }));
    EXPECT_TRUE(world->shows("Fizzy Water"));
    world->savePicture("advertisement");

    const Node& board = *on_screen::find("board_9patch.png");
    // The y axis points up, so this is 26 units left of and below the board's upper right corner,
    // where a tap opens the page given as adChoiceLink.
    world->tapAt(board.toWorld(board.at(1, 1) - Vec2{26, 26}));
    EXPECT_THAT(world->links.openedLinks(), ElementsAre("https://ads.example/why"));
    world->tap("Try it");
    EXPECT_THAT(receivedFields("nextround", "player_state"), ElementsAre("offline"));
}

TEST_F(Advertisement, DoesNotReplaceAQuestionThatIsAlreadyShown) {
    joinTable();
    WebServer web([cover = makePictureFile(60, 30)](auto& connection) { connection.respond(cover); });
    // The question in place of the advertisement is already open when the advertisement arrives.
    // Swapping the board then would take the options away from the player.
    sendQuestion({.extra = "ad"});
    quobi::FacebookAdHandler::getInstance()->signalNativeAdsReceived(quobi::FacebookNativeAd(
        false, R"({"title":"Fizzy Water","callToAction":"Try it","coverImageUrl":")" + web.url("/cover") + "\"}"));
    ASSERT_TRUE(world->waitUntil([this] {
        return world->game().nativeAds().isAdCoverDownloadedForKey(world->game().nativeAds().nativeAdPlacementId());
    }));
    world->run(1);
    EXPECT_TRUE(world->shows("Budapest"));
    EXPECT_TRUE(world->shows("Danube"));
    EXPECT_FALSE(world->shows("Try it"));
}

TEST_F(Advertisement, SendsNoAnswerWithoutATapOfThePlayer) {
    joinTable();
    sendQuestionAndWait({.extra = "ad"});
    WebServer web([cover = makePictureFile(60, 30)](auto& connection) { connection.respond(cover); });
    // The JSON has no callToAction, so there is no text for the button, and the question has no
    // options. A missing text must not be taken for a chosen answer.
    quobi::FacebookAdHandler::getInstance()->signalNativeAdsReceived(
        quobi::FacebookNativeAd(false, R"({"title":"Fizzy Water","coverImageUrl":")" + web.url("/cover") + "\"}"));
    ASSERT_TRUE(world->waitUntil([this] {
        return world->game().nativeAds().isAdCoverDownloadedForKey(world->game().nativeAds().nativeAdPlacementId());
    }));
    sendQuestionAndWait({.options = {}, .extra = "ad"});
    world->run(1);
    EXPECT_THAT(receivedAnswers(), IsEmpty()) << "an advertisement without text must not send an answer";
}

TEST_F(Questions, EliminatedPlayerCanAnswerASurvey) {
    joinTable();
    sendRoundResult({{kMe, "false", "YARVEL"}});
    // The elimination blocks normal answers but not a survey. Its right answer is empty, so after
    // the 4 s the chosen option keeps its neutral picture.
    sendQuestionAndWait({.options = {"Fine", "Dull"}, .right = "", .extra = "survey", .seconds = 4});
    world->tap("Dull");
    world->tap("2nd chance");
    EXPECT_THAT(receivedAnswers(), ElementsAre("Dull"));
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), IsEmpty());
    world->run(5);
    EXPECT_EQ(pictureNameOf("Dull"), "option_9patch.png") << "an answer to a survey is never wrong";
}

TEST_F(GameResult, ClosesWhenTheSceneResynchronizesWithARunningGame) {
    joinTable();
    sendGameResult();
    ASSERT_TRUE(scene().isResultShown());
    // A question that arrives now stays hidden behind the result. reSyncGame must close the result
    // and restore the board with question, topic, options and chat button.
    sendQuestionAndWait({.text = "Still there?"});
    EXPECT_FALSE(world->shows("Still there?"));

    scene().reSyncGame();
    world->run(1);
    EXPECT_FALSE(scene().isResultShown());
    for (const char* target : {"Still there?", "GEOGRAPHY", "Danube", "emo_msg_icon.png"})
        EXPECT_TRUE(world->shows(target)) << target;
}

TEST_F(GameResult, ClosesTheQuitConfirmation) {
    joinTable();
    world->pressBack();
    world->run(0.5f);
    ASSERT_TRUE(world->shows("want to quit?"));
    sendGameResult();
    world->run(0.5f);
    EXPECT_FALSE(world->shows("want to quit?"));
}

TEST_F(GameResult, PlayerReturnsToTheLobbyWhenTheNextGameIsAnnounced) {
    joinTable();
    sendGameResult();
    push("broadcast:gameinfo", "");
    EXPECT_TRUE(world->runUntil([this] { return world->game().screen().runningLobby() != nullptr; }, 5));
}

TEST_F(TableTheme, BackgroundPictureIsShownAndReportedToTheSponsor) {
    WebServer web(
        [sky = makePictureFile(33, 21, {60, 40, 120})](WebServer::Connection& connection) { connection.respond(sky); });
    start({.gameplay = {.robot_count = 0}, .config = {{"brand_impressions_url", web.url("/seen?")}}});
    join("public");
    push("tableinfo", makeElement("type", "public") + makeElement("tablestate", "ask_question") +
                          makeElement("bg_url", web.url("/sky")));
    world->game().navigation().showGamePlayScene();
    ASSERT_TRUE(world->waitUntil([] { return isDownloadShown({33, 21}); }));
    world->run(1);
    world->savePicture("theme");
    sendQuestion({});
    const auto isReported = testing::Contains(testing::EndsWith("&page_title=backGroundTheme"));
    // The report is a separate request from the picture's download, so the test waits for it.
    // Value turns the matcher into a bool that can be polled.
    EXPECT_TRUE(world->waitUntil([&] { return testing::Value(web.requestedTargets(), isReported); }))
        << testing::PrintToString(web.requestedTargets());
}

TEST_F(TableTheme, HousesAndCloudsAreShownAndReportedToTheSponsor) {
    WebServer web([near = makePictureFile(640, 250, {90, 40, 40}), far = makePictureFile(640, 330, {150, 110, 90}),
                   clouds = makePictureFile(700, 120, {255, 190, 230})](WebServer::Connection& connection) {
        connection.respond(connection.target() == "/near" ? near : connection.target() == "/far" ? far : clouds);
    });
    start({.gameplay = {.robot_count = 0},
           .config = {{"brand_impressions_url", web.url("/seen?")},
                      {"tournaments_cloud_image_url", web.url("/clouds")}}});
    ASSERT_TRUE(world->waitUntil(
        [&] { return world->game().tournamentContent().tournamentAssetReady(web.url("/clouds")) == true; }));
    join("public");
    push("tableinfo", makeElement("type", "public") + makeElement("tablestate", "ask_question") +
                          makeElement("housing1_url", web.url("/near")) + makeElement("housing2_url", web.url("/far")) +
                          makeElement("theme_cloud_url", web.url("/clouds")));
    for (const Size pixels : {Size{640, 250}, Size{640, 330}, Size{700, 120}}) {
        ASSERT_TRUE(world->waitUntil([pixels] { return isDownloadShown(pixels); }));
    }
    const Node& clouds = *on_screen::findNode<DriftingClouds>();
    const float before = clouds.x();
    world->run(3);
    EXPECT_LT(clouds.x(), before);
    world->savePicture("houses-and-clouds");
    sendQuestion({});
    EXPECT_TRUE(world->waitUntil([&] { return web.requestedTargets().back().ends_with("&page_title=cloudsTheme"); }));
}

TEST_F(QuestionMedia, VideoPlaysOnlyOnceAfterItsDownload) {
    WebServer web([still = makePictureFile(64, 36)](WebServer::Connection& connection) { connection.respond(still); });
    joinTable();
    const Question film{.type = "video", .link = web.url("/still"), .video = web.url("/film")};
    const auto downloadVideo = [&] {
        simulatePush(QuestionURLStruct{.links = {{.url = film.link, .videoUrl = film.video, .type = "video"}}});
        ASSERT_TRUE(
            world->waitUntil([&] { return world->game().questionMedia().findVideoInMapAndStauts(film.video); }));
    };
    // The video player removes a video after it was played.
    const auto isVideoStored = [&] { return quobi::QuobiVideoAdsHandler::getInstance()->isAdLoaded(film.video); };

    sendQuestionAndWait(film);
    EXPECT_TRUE(world->waitUntil([] { return isDownloadShown({64, 36}); }));
    world->savePicture("video");
    downloadVideo();
    ASSERT_TRUE(isVideoStored());
    // The film is stored now, so this question plays it and the store is empty afterwards.
    sendQuestionAndWait(film);
    EXPECT_FALSE(isVideoStored());
    downloadVideo();
    sendQuestionAndWait(film);
    // The same question came again with the film stored once more. If it had been played a second
    // time, it would be gone.
    EXPECT_TRUE(isVideoStored());
}

TEST_F(TournamentLeaderboard, ReplacesTheQuestionWhenTheResultArrivesLate) {
    // Ganges is not among the options. The leaderboard must replace the question in this case too,
    // where no button can be marked as right.
    for (const char* right : {"Danube", "Ganges"}) {
        SCOPED_TRACE(right + std::string(right == std::string("Danube") ? " is an option" : " is no option"));
        start({.gameplay = {.robot_count = 0}});
        join("public");
        push("tableinfo", makeElement("type", "tournament") + makeElement("tablestate", "wait_for_players"));
        sendQuestion({.right = right, .seconds = 4});
        world->game().navigation().showGamePlayScene();
        // The 8 s outlast the question's 4 s, so the result arrives after the time is up.
        world->run(8);
        ASSERT_FALSE(world->shows("PLAYER NAME"));
        push("broadcast:tourroundresult", makeElement("correctans", right) + "<mini_leaderboard/>");
        world->run(1);
        EXPECT_TRUE(world->shows("PLAYER NAME"));
        EXPECT_EQ(countOptions(), 0);
    }
}

TEST_F(TournamentLeaderboard, ShowsTheSponsorsLogoAtTheNextResultAfterItsDownload) {
    WebServer web([logo = makePictureFile(300, 100)](WebServer::Connection& connection) { connection.respond(logo); });
    start({.gameplay = {.question_kinds = {"text"}}, .config = {{"brand_impressions_url", web.url("/seen?")}}});
    join("tournament", "open");
    enterGame();
    world->tap(question().right_answer);
    ASSERT_TRUE(world->waitFor("PLAYER NAME"));
    const std::string list = "<mini_leaderboard>" + makeElement("title1", "a&b") +
                             makeElement("title_image_url", web.url("/logo")) + "</mini_leaderboard>";
    // The first list starts the logo's download. The logo must not pop up in the leaderboard that
    // is already shown; it is used from the next result on.
    push("broadcast:tourroundresult", list);
    ASSERT_TRUE(world->waitUntil([&] { return quobi::WebManager::getInstance()->isFileExist(web.url("/logo")); }));
    world->processUntilIdle();
    EXPECT_FALSE(isDownloadShown({300, 100}));

    push("broadcast:tourroundresult", list);
    ASSERT_TRUE(world->waitUntil([] { return isDownloadShown({300, 100}); }));
    world->savePicture("sponsor");
    // The & in the title is encoded as %26, since a bare one would begin a new parameter of the
    // address.
    EXPECT_TRUE(
        world->waitUntil([&] { return web.requestedTargets().back().ends_with("&page_title=miniLeaderBoard_a%26b"); }));
    EXPECT_THAT(web.requestedTargets().back(), testing::HasSubstr("userid=" + idOf(kMe)));
}

TEST_F(Questions, ShareButtonStaysHiddenAfterAQuestionThatCannotBeShared) {
    start();
    const PlayLayout layout(visibleSize(), 0);
    FeedbackPanel panel(*mainLayer(), layout);
    int shares = 0;
    panel.onShared = [&shares] { ++shares; };
    panel.show(true);
    world->savePicture("share");
    world->tap("Share");
    world->tap("Share");
    EXPECT_EQ(shares, 1);

    panel.show(false);
    panel.show(true);
    // After show(false) the button stays away even when show(true) follows, and Like takes the
    // middle.
    EXPECT_FALSE(world->shows("Share"));
    EXPECT_EQ(buttonOf("Like").x(), layout.centerX());
}

TEST_F(PowerUps, FiftyFiftyAndPollMarkOptionsAndAreSentToTheTable) {
    joinTable({"Anna"}, {.right = "DANUBE"});
    // The second chance is tapped before there is an answer and must do nothing. The repeated
    // 50-50 must count once, as the list of notifications below shows.
    for (const char* name : {"2nd chance", "50-50", "50-50"}) world->tap(name);
    world->run(0.3f);
    world->savePicture("fifty-fifty");
    int dimmed = 0;
    // Two of the three wrong options are dimmed. The right one is given as DANUBE, so Danube is
    // spared only if case is ignored.
    for (const char* wrong : {"Rhine", "Vistula", "Elbe"}) dimmed += on_screen::findText(wrong)->opacity() < 255;
    EXPECT_EQ(dimmed, 2);
    EXPECT_EQ(on_screen::findText("Danube")->opacity(), 255);

    // A power-up that is tapped before the options are shown takes effect when they appear.
    sendQuestion({});
    world->run(0.25f);
    world->tap("public poll");
    world->run(1);
    EXPECT_NE(buttonOf("Danube").color(), buttonOf("Rhine").color());
    world->savePicture("poll");
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), ElementsAre("50-50", "public poll"));
    EXPECT_THAT(receivedFields("message", "body"), ElementsAre("//50-50", "//public poll"));
    EXPECT_EQ(std::ranges::count(world->texts(), "2"), 2) << "both power-ups must fall from 3 to 2";
}

TEST_F(PowerUps, PowerUpThatTheServerRejectsIsNotDeducted) {
    joinTable({"Anna"});
    // A refused request must not cost a power-up: no count falls to 2. The accepted use in the
    // next question then lowers just one.
    world->gameServer().refuseOnce("notifypowerupused", "busy");
    world->tap("50-50");
    EXPECT_EQ(std::ranges::count(world->texts(), "2"), 0);
    sendQuestion({});
    world->run(1);
    world->tap("50-50");
    EXPECT_EQ(std::ranges::count(world->texts(), "2"), 1);
}

TEST_F(PowerUps, CannotBeUsedTwiceWhenAQuestionIsShownAgain) {
    const auto rejoinQuestion = [this] {
        std::string stock =
            "<player>" + makeElement("playerid", idOf(kMe)) + makeElement("player_state", "playing") + "</player>";
        for (const char* name : {"50-50", "public poll"}) {
            // The description offers both power-ups as enabled with a count of 3, so only the
            // game's own memory can prevent a second use in the same question.
            stock += "<powerup>" + makeElement("id", name) + makeElement("enable", "true") + makeElement("count", "3") +
                     "</powerup>";
        }
        rejoinTable("handle_answers", stock + questionForTableInfo());
    };
    const auto dimmed = [] {
        Texts texts{"Rhine", "Danube", "Vistula", "Elbe"};
        std::erase_if(texts, [](const std::string& text) { return on_screen::findText(text)->opacity() == 255; });
        return texts;
    };
    joinTable({"Anna"});
    world->tap("50-50");
    const Texts ruledOut = dimmed();
    rejoinQuestion();
    world->run(1);
    world->tap("50-50");
    // A second 50-50 could dim other options; the same ones must stay.
    EXPECT_EQ(dimmed(), ruledOut);

    sendQuestion({});
    world->run(0.25f);
    world->tap("public poll");
    rejoinQuestion();  // before the options are shown
    world->run(1);
    // The poll was tapped before the rejoin and takes effect only now, so the request must survive
    // the rejoin.
    EXPECT_NE(buttonOf("Danube").color(), buttonOf("Rhine").color());
    world->tap("public poll");
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), ElementsAre("50-50", "public poll"));
}

TEST_F(PowerUps, PollIsNotSpentWhenThePolledAnswerIsNotAmongTheOptions) {
    // Neither an empty poll answer nor Nile matches an option, so using the poll would mark
    // nothing and waste it. DANUBE matches when case is ignored.
    joinTable({"Anna"}, {.polled = ""});
    world->tap("public poll");
    sendQuestionAndWait({.polled = "Nile"});
    world->tap("public poll");
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), IsEmpty());

    sendQuestionAndWait({.polled = "DANUBE"});
    world->tap("public poll");
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), ElementsAre("public poll"));
    EXPECT_NE(buttonOf("Danube").color(), buttonOf("Rhine").color());
}

TEST_F(PowerUps, OptionChosenByThePollIsAlwaysAmongTheFourShownOptions) {
    joinTable();
    // The five questions each use up one poll, so the usual count of 3 would not last.
    world->gameServer().setPowerUps("public poll", 9);
    for (const char* polled : {"Po", "Ebro", "Seine", "Volga", "Tiber"}) {
        // Six options must shrink to four that include both the right answer and the polled one.
        // Choosing the wrong options purely at random would sometimes leave the polled one out.
        sendQuestionAndWait({.options = {"Po", "Ebro", "Seine", "Volga", "Tiber", "Danube"}, .polled = polled});
        ASSERT_TRUE(world->shows(polled));
        ASSERT_TRUE(world->shows("Danube"));
        world->tap("public poll");
        EXPECT_NE(buttonOf(polled).color(), buttonOf("Danube").color());
    }
}

TEST_F(PowerUps, BoughtPowerUpsAppearDuringTheGame) {
    joinTable();
    world->tap("50-50");
    const auto own = [this](const char* amount) {
        push("powerupupdate",
             "<powerup>" + makeElement("name", "50-50") + makeElement("amount", amount) + "</powerup>");
    };
    // The new amount replaces the count at once, but the 50-50 has already been used for this
    // question, so the next tap sends nothing.
    own("12");
    EXPECT_TRUE(world->shows("12"));
    world->tap("50-50");
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), ElementsAre("50-50"))
        << "each power-up works once for each question";
}

TEST_F(PowerUps, StayWhenTheTablesNewDescriptionListsNone) {
    joinTable();
    world->gameServer().setPowerUps("50-50", 7);
    world->processUntilIdle();
    world->tap("50-50");
    ASSERT_TRUE(world->shows("6"));
    // The description contains no powerup element. That must not be read as a count of 0; the 6
    // left after one use stay.
    rejoinTable("handle_answers", "<player>" + makeElement("playerid", idOf(kMe)) +
                                      makeElement("player_state", "playing") + "</player>" + questionForTableInfo());
    EXPECT_TRUE(world->shows("50-50"));
    EXPECT_TRUE(world->shows("6"));
}

TEST_F(PowerUps, AreHiddenUntilTheNextQuestionAfterRejoining) {
    joinTable();
    rejoinTable("ask_question", "<powerup>" + makeElement("id", "50-50") + makeElement("enable", "true") +
                                    makeElement("count", "3") + "</powerup>");
    ASSERT_TRUE(world->shows("Loading"));
    world->savePicture("rejoined-between-questions");
    EXPECT_FALSE(world->shows("50-50"));
    addPlayer(kMe);
    sendQuestionAndWait({});
    EXPECT_TRUE(world->shows("50-50"));
}

TEST_F(SecondChancePowerUp, KeepsTheTimerRunningForAnotherAnswer) {
    joinTable();
    world->tap("Rhine");
    reportAnswered(kMe);
    // The second chance withdraws the player's first answer. When Anna answers, only one of two
    // answers is in, and the timer goes on until the player answers again.
    world->tap("2nd chance");
    reportAnswered("Anna");
    EXPECT_TRUE(isTicking());
    world->savePicture("second-chance");
    world->tap("Danube");
    reportAnswered(kMe);
    EXPECT_FALSE(isTicking());
    EXPECT_THAT(receivedAnswers(), ElementsAre("Rhine", "Danube"));

    sendRoundResult({{kMe, "true", ""}});
    world->run(1);
    world->savePicture("second-chance-revealed");
    for (const char* other : {"Rhine", "Elbe"})
        EXPECT_EQ(pictureNameOf(other), "otheranswer.png") << "the other options must stay readable";
}

TEST_F(SecondChancePowerUp, AllowsChoosingTheSameOptionAgain) {
    joinTable();
    for (const char* target : {"Rhine", "2nd chance", "Rhine"}) world->tap(target);
    EXPECT_THAT(receivedAnswers(), ElementsAre("Rhine", "Rhine"));
}

TEST_F(SecondChancePowerUp, RestartsTheTimerWhenAllPlayersHadAnswered) {
    joinTable();
    const auto answerLast = [this] {
        reportAnswered("Anna");
        world->tap("Rhine");
        reportAnswered(kMe);
        ASSERT_FALSE(isTicking());
        world->tap("2nd chance");
        EXPECT_TRUE(isTicking());
    };
    answerLast();
    EXPECT_EQ(shownSeconds(), "12");
    world->savePicture("second-chance-of-the-last");
    world->tap("Danube");
    EXPECT_THAT(receivedAnswers(), ElementsAre("Rhine", "Danube"));

    // Two calls of isTicking use up 2.2 of the 7 s, so at most 4.8 s are left and the time must
    // run out within the 5 s. If the time stood still while the timer is stopped, up to 5.9 s
    // would be left.
    sendQuestionAndWait({.seconds = 7});
    answerLast();
    EXPECT_TRUE(world->waitFor(kTimeUp, 5));
    EXPECT_FALSE(isTicking());
}

TEST_F(PowerUps, CannotBeUsedAfterTheResultOfTheQuestion) {
    joinTable();
    sendRoundResult({{kMe, "notanswered", ""}});
    for (const char* name : {"50-50", "public poll"}) world->tap(name);
    EXPECT_THAT(receivedFields("notifypowerupused", "id"), IsEmpty());
}

TEST_F(PowerUps, CannotBeUsedAfterALateResultHasEliminatedThePlayer) {
    for (const bool hasAnswered : {false, true}) {
        joinTable();
        sendQuestionAndWait({});
        if (hasAnswered) world->tap("Rhine");
        const Texts answers = receivedAnswers();
        // The id q1 makes this the late result of the previous question, but its YARVEL still
        // eliminates the player in the open one. The second pass has an answer first, because a
        // second chance needs one.
        sendRoundResult({{kMe, "false", "YARVEL"}}, "", makeElement("questionid", "q1"));
        for (const char* target : {"50-50", "2nd chance", "Danube"}) world->tap(target);
        EXPECT_THAT(receivedFields("notifypowerupused", "id"), IsEmpty());
        EXPECT_EQ(receivedAnswers(), answers);
    }
}

TEST_F(SecondChancePowerUp, PreventsARejectedAnswerFromBeingSentAgain) {
    joinTable();
    world->gameServer().refuseOnce("answer", "busy");
    world->tap("Rhine");
    // The second chance must also cancel the repeat of the refused answer. The 1.5 s are long
    // enough for that repeat to show up.
    world->tap("2nd chance");
    world->run(1.5f);
    world->tap("Danube");
    EXPECT_THAT(receivedAnswers(), ElementsAre("Rhine", "Danube")) << "the rejected answer must not be sent again";
}

TEST_F(SecondChancePowerUp, SecondAnswerOfAnotherPlayerDoesNotEndTheQuestion) {
    joinTable();
    reportAnswered("Anna");
    // Counting messages would give two answers at a table of two and end the question before the
    // player has answered. Players must be counted instead.
    reportAnswered("Anna");
    world->tap("Danube");
    EXPECT_THAT(receivedAnswers(), ElementsAre("Danube"));
}

TEST_F(SecondChancePowerUp, AllowsNoAnswerAfterTheResultOrTheEndOfTheTimer) {
    joinTable();
    world->tap("Rhine");
    world->tap("2nd chance");
    sendRoundResult({{kMe, "false", "Y"}});
    EXPECT_FALSE(isTicking());
    EXPECT_EQ(pictureNameOf("Danube"), "greenanswer.png") << "the result must show whether the first answer was right";
    EXPECT_TRUE(world->waitFor("RATE THE QUESTION", 2));

    sendQuestionAndWait({.seconds = 4});
    world->tap("Rhine");
    ASSERT_TRUE(world->waitFor("greenanswer.png", 5));
    world->tap("2nd chance");
    world->tap("Danube");
    // Each question has sent one Rhine; the taps after its end added nothing.
    EXPECT_THAT(receivedAnswers(), ElementsAre("Rhine", "Rhine"));
    EXPECT_FALSE(isTicking());
}

TEST_F(Questions, AreHiddenOnlyWhileTheTimeUpMessageIsShown) {
    const auto timerPercentage = [] { return as<ProgressNode>(on_screen::find("timerfiller.png"))->percentage(); };
    joinTable({"Anna"}, {.seconds = 3});
    // The first pass gets a result message, while the second rejoins a table that is already in
    // its feedback phase. In both, the question must come back after the time-up message.
    for (const bool rejoins : {false, true}) {
        SCOPED_TRACE(rejoins ? "rejoins the table" : "stays at the table");
        ASSERT_TRUE(world->waitFor(kTimeUp, 5));
        EXPECT_FALSE(world->shows("Which river"));
        if (rejoins) {
            rejoinTable("handle_question_feedback", questionForTableInfo());
        } else {
            sendRoundResult({{kMe, "notanswered", ""}});
        }
        ASSERT_TRUE(world->waitFor("Like", 3));
        EXPECT_TRUE(world->shows("Which river"));
        // The bar is full again during the feedback and falls only with the next question.
        EXPECT_EQ(timerPercentage(), 100);
        sendQuestionAndWait({.seconds = 3});
        EXPECT_TRUE(world->shows("Which river"));
        EXPECT_LT(timerPercentage(), 100);
    }
}

}  // namespace
