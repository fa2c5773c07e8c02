#include "controller/base/current_screen.h"
#include "controller/social/nearby.h"
#include "controller/social/nearby_parties.h"
#include "engine/web/web_view.h"
#include "tour/tour.h"

namespace {

practice::GameOptions gamesOf(int questions, const char* kind = "text", double robotsSkill = 0) {
    return {.shape = {.skill = robotsSkill, .slowest_answer = 8, .questions = questions, .kinds = {kind}}};
}

// Waits until the options of this question can be tapped.
practice::OpenQuestion awaitQuestion(ScreenWorld& world, int number) {
    const auto isUp = [&] {
        const auto open = world.house().question();
        return open && open->number == number && world.shows(open->text) && world.shows(open->right);
    };
    EXPECT_TRUE(world.runUntil(isUp)) << "question " << number;
    world.run(1);
    return world.house().question().value();
}

}  // namespace

TEST_F(Tour, PublicGameThatIsWon) {
    arriveAsGuest(gamesOf(3));
    house().setExperience(95);
    tap(kPlayButton);
    see("public-searching", "FINDING PLAYERS", 2.5f);
    for (int bid = 0; bid < 2; ++bid) tap("categories.png");
    see("public-bidding", "BID NOW", 3);
    see("public-categories", "SELECTED CATEGORIES", 1.5f);
    ASSERT_TRUE(world->runUntil([this] { return game().screen().isCloudsAnimating(); }));
    world->run(0.6f);
    takePicture("public-clouds");

    const practice::OpenQuestion first = awaitQuestion(*world, 1);
    see("public-question", first.text, 2);
    tap(first.right);
    see("public-answered", "lock.png");
    see("public-right", "greenanswer.png", 1.1f);
    see("public-feedback", "RATE THE QUESTION");
    see("public-between", "Loading..", 0.1f);

    const practice::OpenQuestion second = awaitQuestion(*world, 2);
    tap("50-50");
    see("public-fifty-fifty", second.right);
    tap("emo_msg_icon.png");
    see("public-emoticons", "yarvel_emoji_punch1.png", 0.3f);
    tap("yarvel_emoji_punch1.png");
    tap(second.right);

    const practice::OpenQuestion third = awaitQuestion(*world, 3);
    tap("public poll");
    see("public-poll", third.right);
    tap(third.right);
    see("result-chest", "GAME STATS", 2.6f);
    see("result-level", "levelled up");
    see("result-won", "GAME STATS", 3);
    tap("home.png");
    reach(kPlayButton);
}

TEST_F(Tour, PublicGameThatIsLost) {
    arriveAsGuest(gamesOf(7, "text", 1));
    tap(kPlayButton);
    awaitQuestion(*world, 1);
    see("public-time-up", "timeup_txt.png", 0.5f);
    for (int number = 2; number <= 6; ++number) {
        tap(awaitQuestion(*world, number).wrong);
        if (number == 4) see("public-wrong", "redanswer.png", 1.1f);
    }
    awaitQuestion(*world, 7);
    see("public-eliminated", "ELIMINATED! PLEASE WAIT");
    see("result-lost", "GAME STATS", 4);
}

TEST_F(Tour, PictureQuestionAndQuitting) {
    arriveAsGuest(gamesOf(2, "image"));
    tap(kPlayButton);
    see("public-picture", awaitQuestion(*world, 1).right);
    tap("backtolobbybtn.png");
    see("public-menu", "backbutton.png");
    tap("backbutton.png");
    see("public-quit", "Yes");
    tap("Yes");
    see("result-left", "GAME STATS", 4);
}

TEST_F(Tour, SoundQuestion) {
    arriveAsGuest(gamesOf(2, "audio"));
    tap(kPlayButton);
    see("public-sound", awaitQuestion(*world, 1).right);
}

bool isVideoPlaying() {
    const auto* video = sight::findNode<engine::WebView>();
    return video && video->isShown();
}

TEST_F(Tour, VideoQuestion) {
    phone.letVideosPlay();
    arriveAsGuest(gamesOf(1, "video"));
    tap(kPlayButton);
    const practice::OpenQuestion question = awaitQuestion(*world, 1);
    ASSERT_TRUE(world->until(isVideoPlaying));
    sight::findNode<engine::WebView>()->ask("");  // returns when the video is drawn
    takePicture("public-video");
    ASSERT_TRUE(world->until([] { return !isVideoPlaying(); }));
    tap(question.right);
    see("public-video-answered", question.right);
}

// The time of the game passes faster than the real time in which the video plays.
TEST_F(Tour, VideoLongerThanItsQuestion) {
    phone.letVideosPlay();
    arriveAsGuest(gamesOf(1, "video"));
    tap(kPlayButton);
    awaitQuestion(*world, 1);
    ASSERT_TRUE(world->until(isVideoPlaying));
    see("public-video-over", "timeup_txt.png", 0.5f);
    EXPECT_FALSE(isVideoPlaying());
}

// Waits for the video and makes it repeat without end, so that only the game can close it.
void awaitEndlessVideo(ScreenWorld& world) {
    awaitQuestion(world, 1);
    ASSERT_TRUE(world.until(isVideoPlaying));
    sight::findNode<engine::WebView>()->ask("document.querySelector('video').loop = true");
}

TEST_F(Tour, VideoWhoseQuestionIsShownAgain) {
    phone.letVideosPlay();
    arriveAsGuest(gamesOf(1, "video"));
    tap(kPlayButton);
    awaitEndlessVideo(*world);
    for (const bool isCut : {true, false}) {
        const auto descriptions = house().told("tableinfo").size();
        if (isCut) {
            house().cutLine();
        } else {
            engine::director().toBackground();
            world->run(1);
            engine::director().toForeground();
        }
        ASSERT_TRUE(world->runUntil([&] { return house().told("tableinfo").size() > descriptions; }));
        see(isCut ? "public-video-after-cut" : "public-video-after-other-app", house().question()->text);
        EXPECT_TRUE(isVideoPlaying());
    }
    house().push("yarvel:iq:question", "<id>another</id><question>What else?</question><type>text</type>");
    see("public-video-over-with-next", "What else?");
    EXPECT_FALSE(isVideoPlaying());
}

TEST_F(Tour, VideoWhoseQuestionEndsWhileThePhoneIsAway) {
    phone.letVideosPlay();
    arriveAsGuest(gamesOf(2, "video"));
    tap(kPlayButton);
    awaitEndlessVideo(*world);
    engine::director().toBackground();
    ASSERT_TRUE(world->runUntil([this] { return !house().question(); }));
    engine::director().toForeground();
    see("public-video-over-while-away", "RATE THE QUESTION");
    EXPECT_FALSE(isVideoPlaying());
}

TEST_F(Tour, OwnParty) {
    arriveAsGuest(gamesOf(1));
    tap(kPartyButton);
    see("party-dialog", "NEW PARTY");
    tap("NEW PARTY");
    see("party-room", "FINDING FRIENDS", 12);
    tap("player.png");
    see("party-profile", "YOUR SCORE");
    goBack();
    tap("chatbtn.png");
    tap("chat_inputbox.png");
    world->type("Good luck, everybody!");
    tap("SEND");
    see("party-chat", "Good luck, everybody!", 3);
    tap("chat_addpdm.png");
    see("party-chat-phrases", "Well done!");
    goBack();
    goBack();
    tap("START NOW");
    const practice::OpenQuestion question = awaitQuestion(*world, 1);
    see("party-question", question.right);
    tap("pc_infoicon.png");
    see("party-info", house().person().party_code);
    tap("pc_crossbtb.png");
    tap(question.right);
    see("party-result", "GAME STATS", 5);
}

TEST_F(Tour, PartyNearby) {
    arriveAsGuest();
    tap(kPartyButton);
    tap("SEARCH ");
    see("party-nearby-searching", "Searching For Nearby Parties");
    const NearbyPartyInfoStruct party{
        .partyAdmin = "pixel@bot.quiz.example", .partyName = "Quiz night", .partyCode = "1111", .tableId = "1111"};
    game().nearby().nearbyMessageRecvd(party.text());
    see("party-nearby", "Quiz night");
    tap("Quiz night");
    see("party-as-guest", "FINDING FRIENDS", 3);
    world->pressBack();
    see("party-quit", "quit the party");
}

TEST_F(Tour, PartyThatHasBegun) {
    arriveAsGuest(gamesOf(15));
    tap(kPartyButton);
    tap("party_joineditbox.png");
    world->type("2222");
    tap("JOIN ");
    see("party-late", "Watch till next round");
    tap("Watch till next round");
    see("party-watching", "WATCHING MODE!", 1.5f);
}

TEST_F(Tour, Tournament) {
    arriveAsGuest(gamesOf(2));
    tap("yq_tournament_frame.png");
    seePage("tournament-page", "/tournaments");
    tapLink("Pay for a ticket");
    see("tournament-ticket", "OK");
    tap("OK");
    reachPage("/tournaments");
    tapLink("Register");
    tapLink("Enter The Open");
    see("tournament-starting", "STARTING TOURNAMENT");
    const practice::OpenQuestion first = awaitQuestion(*world, 1);
    see("tournament-question", first.right);
    tap(first.right);
    see("tournament-leaders", "PLAYER NAME");
    tap(awaitQuestion(*world, 2).right);
    seePage("tournament-result", "/result");
    goBack();
    reach(kPlayButton);
}

// The server sends a summary after every third game.
TEST_F(Tour, Relearning) {
    arriveAsGuest(gamesOf(2));
    tap("yq_rl_icon.png");
    see("relearning-meter", "START LEARNING");
    for (int round = 1; round <= 3; ++round) {
        tap("START LEARNING");
        tap(awaitQuestion(*world, 1).wrong);
        if (round == 1) see("relearning-wrong", "redanswer.png");
        tap(awaitQuestion(*world, 2).right);
        if (round == 1) see("relearning-meter-after", "START LEARNING");
    }
    see("relearning-summary", "Come back again after...");
}
