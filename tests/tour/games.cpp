/*
 * Plays whole games against the practice server: public ones, parties, a tournament and
 * relearning. makeGameOptions fixes the number and kind of the questions, and waitForQuestion
 * joins server and screen: it returns the question that the server has open once the game shows
 * it, so a test can tap the right or wrong answer by its text. Waits for the state of a game use
 * runUntil, while waits for a video to appear or end use waitUntil, because videos play in real
 * time.
 */
#include "controller/base/current_screen.h"
#include "controller/social/nearby_parties.h"
#include "controller/social/nearby_party_discovery.h"
#include "engine/web/web_view.h"
#include "tour/tour.h"

namespace {

// robotsSkill is the probability that a robot answers correctly. With the default 0 the robots
// miss, so a player who answers correctly wins, and with 1 they are never wrong. The list holds a
// single kind, so a game does not mix kinds.
practice::GameOptions makeGameOptions(int questions, const char* kind = "text", double robotsSkill = 0) {
    return {.gameplay = {.robot_right_answer_probability = robotsSkill,
                         .max_robot_answer_seconds = 8,
                         .max_questions_per_game = questions,
                         .question_kinds = {kind}}};
}

// Waits until the options of this question can be tapped.
practice::CurrentQuestion waitForQuestion(ScreenWorld& world, int number) {
    // Needs both sides: the server may open a question before the screen shows it, and the text
    // alone does not prove that the options are there.
    const auto isUp = [&] {
        const auto open = world.gameServer().currentQuestion();
        return open && open->number == number && world.shows(open->text) && world.shows(open->right_answer);
    };
    EXPECT_TRUE(world.runUntil(isUp)) << "question " << number;
    world.run(1);
    // Asks the server again after the extra second. If no question is open by then, value() throws
    // and the test ends here instead of tapping an answer that does not exist.
    return world.gameServer().currentQuestion().value();
}

}  // namespace

TEST_F(Tour, PlayerCanWinAPublicGame) {
    startAsGuest(makeGameOptions(3));
    // Puts the player close enough to the next level for this one game to reach it, which the
    // picture of the level below depends on.
    gameServer().setExperience(95);
    tap(kPlayButton);
    waitAndCapture("public-searching", "FINDING PLAYERS", 2.5f);
    for (int bid = 0; bid < 2; ++bid) tap("categories.png");
    waitAndCapture("public-bidding", "BID NOW", 3);
    waitAndCapture("public-categories", "SELECTED CATEGORIES", 1.5f);
    // The clouds are recognized by the state of the screen and not by a text. The picture follows
    // 0.6 seconds into their animation.
    ASSERT_TRUE(world->runUntil([this] { return game().screen().isCloudsAnimating(); }));
    world->run(0.6f);
    takePicture("public-clouds");

    const practice::CurrentQuestion first = waitForQuestion(*world, 1);
    waitAndCapture("public-question", first.text, 2);
    tap(first.right_answer);
    // From here the waits follow the course of one question: the chosen option is locked, marked
    // as right, the question is rated and the next one loads. These states pass by themselves, so
    // the order must stay as it is.
    waitAndCapture("public-answered", "lock.png");
    waitAndCapture("public-right", "greenanswer.png", 1.1f);
    waitAndCapture("public-feedback", "RATE THE QUESTION");
    waitAndCapture("public-between", "Loading..", 0.1f);

    const practice::CurrentQuestion second = waitForQuestion(*world, 2);
    tap("50-50");
    // Whatever the joker takes away, the right answer has to remain, since it is tapped below.
    waitAndCapture("public-fifty-fifty", second.right_answer);
    tap("emo_msg_icon.png");
    waitAndCapture("public-emoticons", "yarvel_emoji_punch1.png", 0.3f);
    tap("yarvel_emoji_punch1.png");
    tap(second.right_answer);

    const practice::CurrentQuestion third = waitForQuestion(*world, 3);
    tap("public poll");
    waitAndCapture("public-poll", third.right_answer);
    tap(third.right_answer);
    waitAndCapture("result-chest", "GAME STATS", 2.6f);
    waitAndCapture("result-level", "levelled up");
    waitAndCapture("result-won", "GAME STATS", 3);
    tap("home.png");
    waitFor(kPlayButton);
}

TEST_F(Tour, PlayerCanLoseAPublicGame) {
    startAsGuest(makeGameOptions(7, "text", 1));
    tap(kPlayButton);
    waitForQuestion(*world, 1);
    waitAndCapture("public-time-up", "timeup_txt.png", 0.5f);
    // Question 1 passed without an answer and 2 to 6 are answered wrongly, which makes six misses
    // against robots that are always right. The seventh question is needed to show the player as
    // eliminated.
    for (int number = 2; number <= 6; ++number) {
        tap(waitForQuestion(*world, number).wrong_answer);
        if (number == 4) waitAndCapture("public-wrong", "redanswer.png", 1.1f);
    }
    waitForQuestion(*world, 7);
    waitAndCapture("public-eliminated", "ELIMINATED! PLEASE WAIT");
    waitAndCapture("result-lost", "GAME STATS", 4);
}

TEST_F(Tour, PlayerCanQuitDuringAPictureQuestion) {
    startAsGuest(makeGameOptions(2, "image"));
    tap(kPlayButton);
    waitAndCapture("public-picture", waitForQuestion(*world, 1).right_answer);
    tap("backtolobbybtn.png");
    waitAndCapture("public-menu", "backbutton.png");
    tap("backbutton.png");
    // Leaving takes a confirmation, and a player who leaves still gets to the result.
    waitAndCapture("public-quit", "Yes");
    tap("Yes");
    waitAndCapture("result-left", "GAME STATS", 4);
}

TEST_F(Tour, QuestionWithASoundShowsItsAnswerOptions) {
    startAsGuest(makeGameOptions(2, "audio"));
    tap(kPlayButton);
    waitAndCapture("public-sound", waitForQuestion(*world, 1).right_answer);
}

bool isVideoPlaying() {
    // Takes a visible web view as the sign of a video. The pointer is tested first because there
    // may be no web view at all, and one that is hidden does not count.
    const auto* video = on_screen::findNode<engine::WebView>();
    return video && video->isVisibleInTree();
}

TEST_F(Tour, VideoQuestionCanBeAnsweredAfterItsVideo) {
    phone.playVideosInRealTime();
    startAsGuest(makeGameOptions(1, "video"));
    tap(kPlayButton);
    const practice::CurrentQuestion question = waitForQuestion(*world, 1);
    ASSERT_TRUE(world->waitUntil(isVideoPlaying));
    on_screen::findNode<engine::WebView>()->evaluateAndWait("");  // returns when the video is drawn
    takePicture("public-video");
    // The video has to end and close by itself before the answer is tapped, so this wait lasts as
    // long as the video does.
    ASSERT_TRUE(world->waitUntil([] { return !isVideoPlaying(); }));
    tap(question.right_answer);
    waitAndCapture("public-video-answered", question.right_answer);
}

// The time of the game passes faster than the real time in which the video plays.
TEST_F(Tour, VideoClosesWhenTheTimeOfItsQuestionIsUp) {
    phone.playVideosInRealTime();
    startAsGuest(makeGameOptions(1, "video"));
    tap(kPlayButton);
    waitForQuestion(*world, 1);
    ASSERT_TRUE(world->waitUntil(isVideoPlaying));
    // Nothing is tapped in this test, so the end of the question's time is what has to remove the
    // video.
    waitAndCapture("public-video-over", "timeup_txt.png", 0.5f);
    EXPECT_FALSE(isVideoPlaying());
}

// Waits for the video and makes it repeat without end, so that only the game can close it.
void waitForLoopingVideo(ScreenWorld& world) {
    waitForQuestion(world, 1);
    // Also protects the use of the pointer below: without a video the helper returns here. The
    // calling test goes on nevertheless.
    ASSERT_TRUE(world.waitUntil(isVideoPlaying));
    on_screen::findNode<engine::WebView>()->evaluateAndWait("document.querySelector('video').loop = true");
}

TEST_F(Tour, VideoPlaysAgainWhenItsQuestionIsShownAgain) {
    phone.playVideosInRealTime();
    startAsGuest(makeGameOptions(1, "video"));
    tap(kPlayButton);
    waitForLoopingVideo(*world);
    // The first pass cuts the connection, the second sends the app to the background for a second.
    // Both must bring back the same question together with its video.
    for (const bool isConnectionLost : {true, false}) {
        // The old question may still be on the screen, so its text cannot prove a return. A new
        // description of the table, counted against this number, does.
        const auto descriptions = gameServer().sentPushes("tableinfo").size();
        if (isConnectionLost) {
            gameServer().disconnect();
        } else {
            engine::director().enterBackground();
            world->run(1);
            engine::director().enterForeground();
        }
        ASSERT_TRUE(world->runUntil([&] { return gameServer().sentPushes("tableinfo").size() > descriptions; }));
        waitAndCapture(isConnectionLost ? "public-video-after-cut" : "public-video-after-other-app",
                       gameServer().currentQuestion()->text);
        EXPECT_TRUE(isVideoPlaying());
    }
    // A text question written by hand replaces the one with the video. The video repeats without
    // end, so it can disappear only if the game closes it.
    gameServer().push("yarvel:iq:question", "<id>another</id><question>What else?</question><type>text</type>");
    waitAndCapture("public-video-over-with-next", "What else?");
    EXPECT_FALSE(isVideoPlaying());
}

TEST_F(Tour, VideoClosesWhenItsQuestionEndsInTheBackground) {
    phone.playVideosInRealTime();
    startAsGuest(makeGameOptions(2, "video"));
    tap(kPlayButton);
    waitForLoopingVideo(*world);
    engine::director().enterBackground();
    // Lets the question end on the server while the app is away. After the return the rating must
    // appear with no video left over it.
    ASSERT_TRUE(world->runUntil([this] { return !gameServer().currentQuestion(); }));
    engine::director().enterForeground();
    waitAndCapture("public-video-over-while-away", "RATE THE QUESTION");
    EXPECT_FALSE(isVideoPlaying());
}

TEST_F(Tour, PlayerCanCreateAndPlayAParty) {
    startAsGuest(makeGameOptions(1));
    tap(kPartyButton);
    waitAndCapture("party-dialog", "NEW PARTY");
    tap("NEW PARTY");
    waitAndCapture("party-room", "FINDING FRIENDS", 12);
    tap("player.png");
    waitAndCapture("party-profile", "YOUR SCORE");
    goBack();
    tap("chatbtn.png");
    tap("chat_inputbox.png");
    world->type("Good luck, everybody!");
    tap("SEND");
    waitAndCapture("party-chat", "Good luck, everybody!", 3);
    tap("chat_addpdm.png");
    waitAndCapture("party-chat-phrases", "Well done!");
    // Goes back twice, first from the phrases and then from the chat, to reach the button of the
    // room again.
    goBack();
    goBack();
    tap("START NOW");
    const practice::CurrentQuestion question = waitForQuestion(*world, 1);
    waitAndCapture("party-question", question.right_answer);
    tap("pc_infoicon.png");
    // The code is read from the server, so the test also checks that the game shows the code of
    // this very party.
    waitAndCapture("party-info", gameServer().playerInfo().party_code);
    tap("pc_crossbtb.png");
    tap(question.right_answer);
    waitAndCapture("party-result", "GAME STATS", 5);
}

TEST_F(Tour, PlayerCanFindAndJoinANearbyParty) {
    startAsGuest();
    tap(kPartyButton);
    tap("SEARCH ");
    waitAndCapture("party-nearby-searching", "Searching For Nearby Parties");
    const NearbyPartyInfoStruct party{
        .partyAdmin = "pixel@bot.quiz.example", .partyName = "Quiz night", .partyCode = "1111", .tableId = "1111"};
    // Hands the announcement straight to the discovery, as if it had come from a device nearby, so
    // no second player is needed.
    game().nearbyPartyDiscovery().nearbyMessageRecvd(party.toMessage());
    waitAndCapture("party-nearby", "Quiz night");
    tap("Quiz night");
    waitAndCapture("party-as-guest", "FINDING FRIENDS", 3);
    // Back does not leave the party at once but asks first. The test ends at that question.
    world->pressBack();
    waitAndCapture("party-quit", "quit the party");
}

TEST_F(Tour, PlayerCanWatchARunningParty) {
    // With 15 questions the party is still running when the player enters its code, so the game
    // offers to watch.
    startAsGuest(makeGameOptions(15));
    tap(kPartyButton);
    tap("party_joineditbox.png");
    world->type("2222");
    tap("JOIN ");
    waitAndCapture("party-late", "Watch till next round");
    tap("Watch till next round");
    waitAndCapture("party-watching", "WATCHING MODE!", 1.5f);
}

TEST_F(Tour, PlayerCanRegisterForAndPlayATournament) {
    startAsGuest(makeGameOptions(2));
    tap("yq_tournament_frame.png");
    waitAndCapturePage("tournament-page", "/tournaments");
    tapLink("Pay for a ticket");
    waitAndCapture("tournament-ticket", "OK");
    tap("OK");
    // Paying leads from the web page to a dialog of the game. The page has to be back before its
    // next link can be tapped.
    waitForPage("/tournaments");
    tapLink("Register");
    tapLink("Enter The Open");
    waitAndCapture("tournament-starting", "STARTING TOURNAMENT");
    const practice::CurrentQuestion first = waitForQuestion(*world, 1);
    waitAndCapture("tournament-question", first.right_answer);
    tap(first.right_answer);
    waitAndCapture("tournament-leaders", "PLAYER NAME");
    tap(waitForQuestion(*world, 2).right_answer);
    // A tournament ends on a web page, unlike the other games here, which show their result on a
    // screen of the game.
    waitAndCapturePage("tournament-result", "/result");
    goBack();
    waitFor(kPlayButton);
}

// The server sends a summary after every third game.
TEST_F(Tour, ThirdRelearningGameEndsWithALearningSummary) {
    startAsGuest(makeGameOptions(2));
    tap("yq_rl_icon.png");
    waitAndCapture("relearning-meter", "START LEARNING");
    // Each round consists of one wrong and one right answer. The first two lead back to START
    // LEARNING, which opens the next round, and the third leads to the summary. Pictures are taken
    // in the first round only, as the others look alike.
    for (int round = 1; round <= 3; ++round) {
        tap("START LEARNING");
        tap(waitForQuestion(*world, 1).wrong_answer);
        if (round == 1) waitAndCapture("relearning-wrong", "redanswer.png");
        tap(waitForQuestion(*world, 2).right_answer);
        if (round == 1) waitAndCapture("relearning-meter-after", "START LEARNING");
    }
    waitAndCapture("relearning-summary", "Come back again after...");
}
