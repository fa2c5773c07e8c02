#include "controller/overlays/dialogs.h"
#include "engine/engine.h"
#include "play/penalty_word_frame.h"
#include "play_test.h"
#include "table/yarvel_game.h"
#include "widgets/kit.h"
#include "widgets/players/yarvel_page_view.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

// Tests the row of players in the game scene, in the lobby and in the invite panel.
namespace {

constexpr char kArrow[] = "playerlist_arrow.png";
constexpr char kChatButton[] = "emo_msg_icon.png";
constexpr char kBubble[] = "yarvel_emoji_placeholder.png";
constexpr char kGreyed[] = "playerleft_overlay.png";

const std::vector<std::string> kEight{"Anna", "Bruno", "Chen", "Dara", "Emil", "Fay", "Gus", "Hana"};

class Players : public ScriptedTable {
protected:
    // Returns the names of the visible players, from left to right.
    static Texts namesShown() {
        Texts names;
        std::ranges::copy_if(kEight, std::back_inserter(names), [](const auto& name) { return sight::findText(name); });
        std::ranges::sort(names, {}, [](const auto& name) { return buttonOf(name).x(); });
        return names;
    }
    void turnPage(const char* arrow = kArrow) {
        world->tap(arrow);
        world->run(0.3f);
    }
    static int lettersOf(const std::string& name) {
        const auto isEarnedByThem = [holder = &buttonOf(name)](const Node* piece) {
            return piece->parent()->parent() == holder && piece->color() != colors::white;
        };
        return static_cast<int>(std::ranges::count_if(sight::findPictures("holder_90_new.png"), isEarnedByThem));
    }
    // Returns how much of the player's own penalty word is red, in percent.
    static float redShareOfOwnWord() {
        float share = 0;
        for (const auto& child : sight::findNode<PenaltyWordFrame>()->ownChildren()) {
            if (const auto* bar = as<const ProgressNode>(child.get())) share = std::max(share, bar->percentage());
        }
        return share;
    }
    static YarvelPlayer player(const std::string& name) {
        return {nullptr,
                TableType::Ordinary,
                {.playerId = name + "@guest.quiz.example", .playerName = name, .status = STATUS_PLAYING}};
    }
};

TEST_F(Players, StandFourToAPageWithTheBestFirst) {
    sitDown({});
    world->savePicture("alone");
    for (const std::string& name : kEight) seat(name);
    EXPECT_THAT(namesShown(), ElementsAre("Anna", "Bruno", "Chen", "Dara"));
    EXPECT_EQ(countOf(kArrow), 1);
    turnPage();
    EXPECT_THAT(namesShown(), ElementsAre("Emil", "Fay", "Gus", "Hana"));
    turnPage();

    tellResult({{kMe, "notanswered", "YA"},
                {"Anna", "false", "YARVE"},
                {"Bruno", "false", "yar"},
                {"Chen", "true", "YARVEL"},
                {"Dara", "false", "YARV"},
                {"Emil", "true", "YA"},
                {"Fay", "false", "YARVE"},
                {"Gus", "true", "Y"}});
    world->run(1.1f);
    EXPECT_THAT(namesShown(), ElementsAre("Hana", "Gus", "Emil", "Bruno"));
    EXPECT_EQ(lettersOf("Hana"), 0);
    EXPECT_EQ(lettersOf("Bruno"), 3);
    world->savePicture("nine");
}

TEST_F(Players, AreGreyedOnceHoweverOftenTheTableIsReadAnew) {
    sitDown({"Anna", "Chen"});
    seat("Bruno", "not-playing");
    tellResult({{"Chen", "false", "YAR"}});
    push("updateseat", field("leave", idOf("Anna")));
    world->run(1.1f);
    scene().reSyncGame();
    world->run(1);
    const sight::Counts before = world->counts();
    scene().reSyncGame();
    world->run(1);
    EXPECT_EQ(world->counts().nodes, before.nodes);
    EXPECT_EQ(countOf(kGreyed), 2);
    world->savePicture("greyed");

    push("broadcast:activatepartyjoin",
         field("player", idOf("Bruno")) + field("activate", "true") + field("player_state", "playing"));
    world->run(1.1f);
    EXPECT_EQ(countOf(kGreyed), 1);
    EXPECT_EQ(lettersOf("Bruno"), 3) << "as many as the worst player has";
}

TEST_F(Players, WhoAreAnnouncedAgainKeepTheirLetters) {
    sitDown();
    tellResult({{kMe, "false", "YA"}, {"Anna", "false", "YAR"}});
    for (const char* player : {kMe, "Anna"}) seat(player);
    world->run(0.5f);
    EXPECT_EQ(sight::findText("A")->color(), colors::white);
    EXPECT_EQ(lettersOf("Anna"), 3);
}

TEST_F(Players, WhoAreLetInMayAnswerThoughTheTableHasNotListedThem) {
    sitDown();
    comeBack("ask_question",
             "<powerup>" + field("id", "50-50") + field("enable", "true") + field("count", "3") + "</powerup>");
    const auto tellActivated = [this](const char* activate) {
        push("broadcast:activatepartyjoin",
             field("player", idOf(kMe)) + field("activate", activate) + field("player_state", "playing"));
    };
    tellActivated("false");
    askAndWait({});
    ASSERT_TRUE(world->shows("WATCHING"));
    EXPECT_FALSE(world->shows("50-50"));
    tellActivated("true");
    EXPECT_FALSE(world->shows("WATCHING"));
    world->tap("50-50");
    EXPECT_THAT(heard("yarvel:iq:notifypowerupused", "id"), ElementsAre("50-50"));
    world->tap("Danube");
    EXPECT_THAT(answersHeard(), ElementsAre("Danube"));

    tellActivated("false");
    ask({});
    world->run(0.25f);
    tellActivated("true");
    world->run(1);
    world->tap("50-50");
    EXPECT_THAT(heard("yarvel:iq:notifypowerupused", "id"), ElementsAre("50-50", "50-50"));
}

TEST_F(Players, WhoWereEliminatedWhileTheLineWasCutHaveAllTheirLetters) {
    sitDown();
    tellResult({{"Anna", "false", "YARVE"}});
    comeBack("ask_question", "<player>" + field("playerid", idOf("Anna")) + field("playername", "Anna") +
                                 field("player_state", "yarvel") + field("yarvel", "YARVEL") + "</player>");
    EXPECT_EQ(lettersOf("Anna"), 6);
}

TEST_F(Players, WhoLeftWhileTheLineWasCutAreGone) {
    sitDown({"Anna", "Bruno"});
    comeBack("ask_question",
             "<player>" + field("playerid", idOf("Bruno")) + field("player_state", "playing") + "</player>");
    EXPECT_THAT(namesShown(), ElementsAre("Bruno"));
}

TEST_F(Players, WhoComeLateBeginWithTheLettersOfTheWorstWhoStillPlays) {
    sitDown({"Anna", "Bruno"});
    tellResult({{"Anna", "false", "YA"}, {"Bruno", "false", "YARVEL"}});
    seat(kMe, "not-playing");
    tellResult({{kMe, "notanswered", "YA"}, {"Anna", "true", "YA"}});
    world->run(0.5f);
    world->savePicture("late-offer");
    EXPECT_EQ(redShareOfOwnWord(), 0) << "the letters are only on offer";
    world->tap("Start with YA");
    world->run(0.5f);
    askAndWait({});
    world->savePicture("late-join");
    EXPECT_FALSE(world->shows("ELIMINATED"));
    EXPECT_EQ(sight::findText("A")->color(), colors::white);
    EXPECT_NE(sight::findText("R")->color(), colors::white);
    EXPECT_GT(redShareOfOwnWord(), 0);
    world->tap("Danube");
    EXPECT_THAT(answersHeard(), ElementsAre("Danube"));
}

TEST_F(Players, ShowTheFastestAndWhatOthersSend) {
    sitDown({"Anna", "Bruno", "Chen"});
    chat("Anna", "3");
    chat("Bruno", "//2nd chance");
    chat("Chen", "rubbish");
    world->run(2.6f);
    EXPECT_EQ(countOf(kBubble), 2);
    world->savePicture("emoticons");
    world->run(1);
    EXPECT_EQ(countOf(kBubble), 0);
    EXPECT_EQ(sight::find("2ndChance_75x75.png")->parent(), &buttonOf("Bruno"));

    tellResult({{"Bruno", "true", ""}}, "Bruno");
    ASSERT_TRUE(world->waitFor("fastest_placeholder.png"));
    EXPECT_EQ(std::ranges::count(world->texts(), "Bruno"), 2);
}

TEST_F(Players, SendAnEmoticonFromThePicker) {
    sitDown();
    world->tap(kChatButton);
    world->savePicture("picker");
    world->pressBack();
    EXPECT_FALSE(world->shows("quit")) << "the picker keeps the keys";
    world->tap("Danube");
    EXPECT_FALSE(world->shows("emo_bg_2.png"));
    EXPECT_EQ(answersHeard().size(), 1) << "the touch that closes it goes on";

    world->tap(kChatButton);
    world->tap("yarvel_emoji_punch1.png");
    EXPECT_THAT(heard("message", "body"), ElementsAre("3"));
    world->run(0.4f);
    world->savePicture("own-emoticon");
    EXPECT_FALSE(world->shows(kChatButton));
    world->run(2.2f);
    EXPECT_FALSE(world->shows(kBubble));

    world->tap(kChatButton);
    world->tap("yarvel_emoji_cry1.png");
    tellGameResult();
    world->run(3);
    EXPECT_FALSE(world->shows(kChatButton));
}

TEST_F(Players, OpenTheirProfileInPlaceOfTheOwnPanel) {
    sitDown();
    world->tapAt({320, 160});
    world->run(0.6f);
    EXPECT_FALSE(world->shows(kChatButton));
    world->savePicture("profile");
    world->game().dialogs().removeInfoDialog();
    world->run(0.6f);
    EXPECT_TRUE(world->shows(kChatButton));

    world->house().answerOnce("playerinfo", field("playerid", idOf("Anna")));
    world->tap(buttonOf("Anna"));
    EXPECT_FALSE(world->shows(kChatButton));
    const auto asked = world->house().heard("playerinfo");
    ASSERT_EQ(asked.size(), 2);
    EXPECT_THAT(asked[0].source, testing::HasSubstr(idOf(kMe)));
    EXPECT_THAT(asked[1].source, testing::HasSubstr(idOf("Anna")));
}

TEST_F(Players, SeeTheirAchievementComeAndGo) {
    sitDown();
    world->house().send(practice::Surprise::Achievement);
    world->run(1);
    EXPECT_TRUE(world->shows("ACHIEVEMENT UNLOCKED"));
    world->savePicture("achievement");
    world->run(2.2f);
    EXPECT_FALSE(world->shows("ACHIEVEMENT UNLOCKED"));
}

TEST_F(Players, InTheLobbyComeInOneAfterTheOtherAndCloseTheGapOfOneWhoLeaves) {
    start();
    const auto strip = world->add(YarvelPageView::createYarvelPageView());
    for (int i = 0; i < 5; ++i) strip->addNewPlayer(player(kEight[i]));
    EXPECT_THAT(namesShown(), IsEmpty());
    strip->animatePlayers(true);
    world->run(0.35f);
    EXPECT_THAT(namesShown(), ElementsAre("Anna"));
    world->run(1.5f);
    turnPage();
    EXPECT_THAT(namesShown(), ElementsAre("Emil"));
    EXPECT_EQ(strip->getplayerCountCurPage(), 1);

    strip->removePlayer(player("Bruno").playerId);
    EXPECT_THAT(namesShown(), ElementsAre("Anna", "Chen", "Dara", "Emil"));
    EXPECT_EQ(countOf(kArrow), 0);

    strip->addAndAnimatePlayer(player("Fay"));
    strip->ErasePageViewDataAndCLeanUp(true);
    strip->addAndAnimatePlayer(player("Gus"));
    world->run(1);
    EXPECT_EQ(strip->getTotalPlayerCount(), 1);
    EXPECT_EQ(countOf("player.png"), 0);
}

TEST_F(Players, InTheLobbyAllComeInAlthoughOneLeavesMeanwhile) {
    start();
    for (const char* leaving : {"Anna", "Bruno"}) {
        const auto strip = world->add(YarvelPageView::createYarvelPageView());
        for (int i = 0; i < 4; ++i) strip->addNewPlayer(player(kEight[i]));
        strip->animatePlayers(true);
        world->run(0.3f);  // Bruno's animation is running.
        strip->removePlayer(player(leaving).playerId);
        world->run(1.5f);
        EXPECT_EQ(namesShown().size(), 3) << "without " << leaving;
        strip->removeFromParent();
    }
}

TEST_F(Players, WhoAreInvitedAreRemovedByATap) {
    start();
    const auto strip = world->add(YarvelPageView::createYarvelPageView());
    Texts removed;
    strip->setRemoveCallback([&removed](const std::string& id) { removed.push_back(id); });
    strip->resizePageView(432, 70);
    strip->hideMockView(false);
    strip->CreateInviteMockView();
    EXPECT_EQ(countOf("inviteblank.png"), 4);
    for (const char* id : {"a@x", "b@x", "c@x", "d@x", "e@x"}) strip->addInvitedPlayerToPageView(id);
    EXPECT_EQ(countOf("arrow_ui.png"), 1);

    world->tapAt(strip->getInviteHolderpos(1));
    EXPECT_THAT(removed, ElementsAre("b@x"));
    EXPECT_THAT(strip->getVectorOfPlayerIDs(), ElementsAre("a@x", "c@x", "d@x", "e@x"));
    EXPECT_EQ(countOf("arrow_ui.png"), 0);
    for (int taps = 0; taps < 4; ++taps) world->tapAt(strip->getInviteHolderpos(0));
    EXPECT_EQ(countOf("player.png"), 0);
    EXPECT_EQ(countOf("inviteblank.png"), 4);
}

}  // namespace
