/*
 * Checks the row of opponents by sending scripted server messages and taps and then reading the
 * screen. The Players tests work at a joined table, where round results, seat updates and chat
 * messages change the row. The PlayerStrip tests put a YarvelPageView on the screen themselves and
 * call its methods directly. Both share one fixture, whose helpers look at the names, positions,
 * colours and pictures of nodes instead of the game's data. The row changes through animations, so
 * many checks need a world->run of the right length before them.
 */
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
constexpr char kInactiveOverlay[] = "playerleft_overlay.png";

// Eight names fill two pages of four. visibleNames looks only for these names, so a player who is
// called something else does not appear in its result.
const std::vector<std::string> kPlayerNames{"Anna", "Bruno", "Chen", "Dara", "Emil", "Fay", "Gus", "Hana"};

class PlayersTest : public ScriptedTable {
protected:
    // Returns the names of the visible players, from left to right.
    static Texts visibleNames() {
        Texts names;
        std::ranges::copy_if(kPlayerNames, std::back_inserter(names),
                             [](const auto& name) { return on_screen::findText(name); });
        // The copy above follows kPlayerNames, so only this sort by the buttons' x positions turns
        // the result into the order on the screen.
        std::ranges::sort(names, {}, [](const auto& name) { return buttonOf(name).x(); });
        return names;
    }
    // With two pages, the arrow leads to the other page and back, so two calls return to the first
    // page. The 0.3 s let the page change finish before names are read.
    void turnPage(const char* arrow = kArrow) {
        world->tap(arrow);
        world->run(0.3f);
    }
    // Counts the letter pictures two levels below the player's button that are not white. An
    // opponent's letter is white until it is earned, so a player with YAR yields 3.
    static int countLetters(const std::string& name) {
        const auto isEarnedByPlayer = [holder = &buttonOf(name)](const Node* letter) {
            return letter->parent()->parent() == holder && letter->color() != colors::white;
        };
        return static_cast<int>(std::ranges::count_if(on_screen::findPictures("holder_90_new.png"), isEarnedByPlayer));
    }
    // Returns how much of the player's own penalty word is red, in percent.
    static float ownPenaltyPercentage() {
        float share = 0;
        for (const auto& child : on_screen::findNode<PenaltyWordFrame>()->directChildren()) {
            // Children of other types give null in the cast and are skipped. The largest value
            // counts, and without a bar the result stays 0.
            if (const auto* bar = as<const ProgressNode>(child.get())) share = std::max(share, bar->percentage());
        }
        return share;
    }
    // The id is derived from the name, so two calls with the same name give matching ids. The
    // tests rely on this when they pass makePlayer("Bruno").playerId to remove a player who was
    // added earlier.
    static YarvelPlayer makePlayer(const std::string& name) {
        return {nullptr,
                TableType::Ordinary,
                {.playerId = name + "@guest.quiz.example", .playerName = name, .status = STATUS_PLAYING}};
    }
};

using Players = PlayersTest;
using PlayerStrip = PlayersTest;

TEST_F(Players, AreSortedByTheirPenaltyLettersOnPagesOfFour) {
    joinTable({});
    world->savePicture("alone");
    for (const std::string& name : kPlayerNames) addPlayer(name);
    EXPECT_THAT(visibleNames(), ElementsAre("Anna", "Bruno", "Chen", "Dara"));
    EXPECT_EQ(countPictures(kArrow), 1);
    turnPage();
    EXPECT_THAT(visibleNames(), ElementsAre("Emil", "Fay", "Gus", "Hana"));
    turnPage();

    // The row is sorted by the length of the penalty words: Hana has no entry and thus 0 letters,
    // then come Gus with 1, Emil with 2 and Bruno with 3. Dara with 4, Anna and Fay with 5 and
    // Chen with 6 move to the second page. Bruno's word is in lower case and must count all the
    // same.
    sendRoundResult({{kMe, "notanswered", "YA"},
                     {"Anna", "false", "YARVE"},
                     {"Bruno", "false", "yar"},
                     {"Chen", "true", "YARVEL"},
                     {"Dara", "false", "YARV"},
                     {"Emil", "true", "YA"},
                     {"Fay", "false", "YARVE"},
                     {"Gus", "true", "Y"}});
    world->run(1.1f);
    EXPECT_THAT(visibleNames(), ElementsAre("Hana", "Gus", "Emil", "Bruno"));
    EXPECT_EQ(countLetters("Hana"), 0);
    EXPECT_EQ(countLetters("Bruno"), 3);
    world->savePicture("nine");
}

TEST_F(Players, KeepTheirPlacesWhenNoneOfFourOpponentsGetsALetter) {
    const Texts opponents{"Anna", "Bruno", "Chen", "Dara"};
    joinTable(opponents);
    // All four opponents have empty words, so sorting finds only ties, and ties must leave the
    // order of joining unchanged.
    std::vector<Row> rows{{kMe, "true", ""}};
    for (const std::string& name : opponents) rows.push_back({name, "true", ""});
    sendRoundResult(rows);
    EXPECT_EQ(visibleNames(), opponents);
}

TEST_F(Players, InactivePlayersAreGreyedOutOnlyOnceAfterResynchronizing) {
    joinTable({"Anna", "Chen"});
    addPlayer("Bruno", "not-playing");
    sendRoundResult({{"Chen", "false", "YAR"}});
    push("updateseat", makeElement("leave", idOf("Anna")));
    world->run(1.1f);
    scene().reSyncGame();
    world->run(1);
    // The baseline is taken after the first resynchronization, so the comparison shows only what
    // the second one adds. An overlay put on top of an existing one would raise the number of
    // nodes.
    const on_screen::ObjectCounts before = world->countObjects();
    scene().reSyncGame();
    world->run(1);
    EXPECT_EQ(world->countObjects().nodes, before.nodes);
    EXPECT_EQ(countPictures(kInactiveOverlay), 2);
    world->savePicture("greyed");

    push("broadcast:activatepartyjoin", makeElement("player", idOf("Bruno")) + makeElement("activate", "true") +
                                            makeElement("player_state", "playing"));
    world->run(1.1f);
    EXPECT_EQ(countPictures(kInactiveOverlay), 1);
    EXPECT_EQ(countLetters("Bruno"), 3) << "as many letters as the worst player";
}

TEST_F(Players, KeepTheirPenaltyLettersWhenTheServerAddsAPlayerTwice) {
    joinTable();
    sendRoundResult({{kMe, "false", "YA"}, {"Anna", "false", "YAR"}});
    for (const char* player : {kMe, "Anna"}) addPlayer(player);
    world->run(0.5f);
    // In the player's own word the colours are reversed compared with countLetters: here an earned
    // letter is white. YA must still show its A after the repeated announcement.
    EXPECT_EQ(on_screen::findText("A")->color(), colors::white);
    EXPECT_EQ(countLetters("Anna"), 3);
}

TEST_F(Players, WatcherWhoBecomesAPlayerCanAnswerAndUsePowerUps) {
    joinTable();
    rejoinTable("ask_question", "<powerup>" + makeElement("id", "50-50") + makeElement("enable", "true") +
                                    makeElement("count", "3") + "</powerup>");
    const auto sendActivation = [this](const char* activate) {
        push("broadcast:activatepartyjoin", makeElement("player", idOf(kMe)) + makeElement("activate", activate) +
                                                makeElement("player_state", "playing"));
    };
    sendActivation("false");
    sendQuestionAndWait({});
    ASSERT_TRUE(world->shows("WATCHING"));
    EXPECT_FALSE(world->shows("50-50"));
    sendActivation("true");
    EXPECT_FALSE(world->shows("WATCHING"));
    world->tap("50-50");
    EXPECT_THAT(receivedFields("yarvel:iq:notifypowerupused", "id"), ElementsAre("50-50"));
    world->tap("Danube");
    EXPECT_THAT(receivedAnswers(), ElementsAre("Danube"));

    // Here the activation arrives 0.25 s after the question, before its options are shown. The
    // power-up must work in this order as well.
    sendActivation("false");
    sendQuestion({});
    world->run(0.25f);
    sendActivation("true");
    world->run(1);
    world->tap("50-50");
    EXPECT_THAT(receivedFields("yarvel:iq:notifypowerupused", "id"), ElementsAre("50-50", "50-50"));
}

TEST_F(Players, EliminatedOpponentHasAllPenaltyLettersAfterRejoiningTheTable) {
    joinTable();
    sendRoundResult({{"Anna", "false", "YARVE"}});
    // The last round result left Anna with five letters. The sixth can come only from the word in
    // this table description.
    rejoinTable("ask_question", "<player>" + makeElement("playerid", idOf("Anna")) + makeElement("playername", "Anna") +
                                    makeElement("player_state", "yarvel") + makeElement("yarvel", "YARVEL") +
                                    "</player>");
    EXPECT_EQ(countLetters("Anna"), 6);
}

TEST_F(Players, OpponentsWhoLeftMeanwhileAreRemovedAfterRejoiningTheTable) {
    joinTable({"Anna", "Bruno"});
    // Anna is missing from the description and must go. Bruno's entry has no name, so the name on
    // the screen must come from what the game knew before.
    rejoinTable("ask_question", "<player>" + makeElement("playerid", idOf("Bruno")) +
                                    makeElement("player_state", "playing") + "</player>");
    EXPECT_THAT(visibleNames(), ElementsAre("Bruno"));
}

TEST_F(Players, LateJoinerStartsWithThePenaltyLettersOfTheWorstPlayer) {
    joinTable({"Anna", "Bruno"});
    // Bruno is already eliminated with six letters, so Anna's YA is the longest word of a player
    // still in the game, and the later offer is YA.
    sendRoundResult({{"Anna", "false", "YA"}, {"Bruno", "false", "YARVEL"}});
    addPlayer(kMe, "not-playing");
    sendRoundResult({{kMe, "notanswered", "YA"}, {"Anna", "true", "YA"}});
    world->run(0.5f);
    world->savePicture("late-offer");
    EXPECT_EQ(ownPenaltyPercentage(), 0) << "the player has not accepted the letters yet";
    world->tap("Start with YA");
    world->run(0.5f);
    sendQuestionAndWait({});
    world->savePicture("late-join");
    EXPECT_FALSE(world->shows("ELIMINATED"));
    EXPECT_EQ(on_screen::findText("A")->color(), colors::white);
    EXPECT_NE(on_screen::findText("R")->color(), colors::white);
    EXPECT_GT(ownPenaltyPercentage(), 0);
    world->tap("Danube");
    EXPECT_THAT(receivedAnswers(), ElementsAre("Danube"));
}

TEST_F(Players, EmoticonsAndUsedPowerUpsAppearAtThePlayerWhoSentThem) {
    joinTable({"Anna", "Bruno", "Chen"});
    // A number as the text selects an emoticon and a leading // announces a used power-up; Chen's
    // text is neither and is ignored. That makes two bubbles from three messages.
    sendChatMessage("Anna", "3");
    sendChatMessage("Bruno", "//2nd chance");
    sendChatMessage("Chen", "rubbish");
    world->run(2.6f);
    EXPECT_EQ(countPictures(kBubble), 2);
    world->savePicture("emoticons");
    world->run(1);
    EXPECT_EQ(countPictures(kBubble), 0);
    EXPECT_EQ(on_screen::find("2ndChance_75x75.png")->parent(), &buttonOf("Bruno"));

    sendRoundResult({{"Bruno", "true", ""}}, "Bruno");
    ASSERT_TRUE(world->waitFor("fastest_placeholder.png"));
    EXPECT_EQ(std::ranges::count(world->texts(), "Bruno"), 2);
}

TEST_F(Players, PlayerCanSendAnEmoticonFromThePicker) {
    joinTable();
    world->tap(kChatButton);
    world->savePicture("picker");
    world->pressBack();
    EXPECT_FALSE(world->shows("quit")) << "the back key must only close the picker";
    world->tap("Danube");
    EXPECT_FALSE(world->shows("emo_bg_2.png"));
    EXPECT_EQ(receivedAnswers().size(), 1) << "the touch that closes the picker must also reach the option";

    world->tap(kChatButton);
    world->tap("yarvel_emoji_punch1.png");
    EXPECT_THAT(receivedFields("message", "body"), ElementsAre("3"));
    world->run(0.4f);
    world->savePicture("own-emoticon");
    EXPECT_FALSE(world->shows(kChatButton));
    world->pressBack();
    EXPECT_TRUE(world->shows("quit")) << "the animation must not block the back key";
    world->run(2.2f);
    world->tap("No");
    EXPECT_FALSE(world->shows(kBubble));

    world->tap(kChatButton);
    world->tap("yarvel_emoji_cry1.png");
    // The game ends while the emoticon is still animated. The end of the animation must not bring
    // the chat button back onto the result screen.
    sendGameResult();
    world->run(3);
    EXPECT_FALSE(world->shows(kChatButton));
}

TEST_F(Players, ChatButtonIsHiddenWhileAProfileIsOpen) {
    joinTable();
    world->tapAt({320, 160});
    world->run(0.6f);
    EXPECT_FALSE(world->shows(kChatButton));
    world->savePicture("profile");
    world->game().dialogs().removeInfoDialog();
    world->run(0.6f);
    EXPECT_TRUE(world->shows(kChatButton));

    // The profile request for Anna gets a prepared answer with her id. The tap at the start of the
    // test opened the player's own profile, which is why the requests below are for kMe first and
    // Anna second.
    world->gameServer().answerOnce("playerinfo", makeElement("playerid", idOf("Anna")));
    world->tap(buttonOf("Anna"));
    EXPECT_FALSE(world->shows(kChatButton));
    const auto asked = world->gameServer().receivedStanzas("playerinfo");
    ASSERT_EQ(asked.size(), 2);
    EXPECT_THAT(asked[0].source, testing::HasSubstr(idOf(kMe)));
    EXPECT_THAT(asked[1].source, testing::HasSubstr(idOf("Anna")));
}

TEST_F(Players, AchievementBannerClosesAutomaticallyAfterAFewSeconds) {
    joinTable();
    world->gameServer().triggerEvent(practice::ServerEvent::Achievement);
    world->run(1);
    EXPECT_TRUE(world->shows("ACHIEVEMENT UNLOCKED"));
    world->savePicture("achievement");
    world->run(2.2f);
    EXPECT_FALSE(world->shows("ACHIEVEMENT UNLOCKED"));
}

TEST_F(PlayerStrip, ShowsPlayersOneAfterAnotherAndClosesTheGapWhenAPlayerLeaves) {
    start();
    const auto strip = world->add(YarvelPageView::createYarvelPageView());
    for (int i = 0; i < 5; ++i) strip->addNewPlayer(makePlayer(kPlayerNames[i]));
    // addNewPlayer only registers the players; they appear when animatePlayers brings them in one
    // after another. After 0.35 s only the first one is there.
    EXPECT_THAT(visibleNames(), IsEmpty());
    strip->animatePlayers(true);
    world->run(0.35f);
    EXPECT_THAT(visibleNames(), ElementsAre("Anna"));
    world->run(1.5f);
    turnPage();
    EXPECT_THAT(visibleNames(), ElementsAre("Emil"));
    EXPECT_EQ(strip->getplayerCountCurPage(), 1);

    // Four players remain, which fit on one page. The strip must therefore close the gap, return
    // to a single page with Emil on it and drop the arrow.
    strip->removePlayer(makePlayer("Bruno").playerId);
    EXPECT_THAT(visibleNames(), ElementsAre("Anna", "Chen", "Dara", "Emil"));
    EXPECT_EQ(countPictures(kArrow), 0);

    // Clearing the strip while Fay's entry animation runs must cancel it, so that Fay does not
    // come back. Only Gus, who was added afterwards, counts.
    strip->addAndAnimatePlayer(makePlayer("Fay"));
    strip->ErasePageViewDataAndCLeanUp(true);
    strip->addAndAnimatePlayer(makePlayer("Gus"));
    world->run(1);
    EXPECT_EQ(strip->getTotalPlayerCount(), 1);
    EXPECT_EQ(countPictures("player.png"), 0);
}

TEST_F(PlayerStrip, ShowsTheRemainingPlayersWhenAPlayerLeavesDuringTheEntryAnimation) {
    start();
    // Anna has already entered when she leaves, while Bruno is the player being animated. Neither
    // case may stop Chen and Dara from entering.
    for (const char* leaving : {"Anna", "Bruno"}) {
        const auto strip = world->add(YarvelPageView::createYarvelPageView());
        for (int i = 0; i < 4; ++i) strip->addNewPlayer(makePlayer(kPlayerNames[i]));
        strip->animatePlayers(true);
        world->run(0.3f);  // Bruno's animation is running.
        strip->removePlayer(makePlayer(leaving).playerId);
        world->run(1.5f);
        EXPECT_EQ(visibleNames().size(), 3) << "without " << leaving;
        strip->removeFromParent();
    }
}

TEST_F(PlayerStrip, TapOnAnInvitedPlayerRemovesThatPlayer) {
    start();
    const auto strip = world->add(YarvelPageView::createYarvelPageView());
    Texts removed;
    strip->setRemoveCallback([&removed](const std::string& id) { removed.push_back(id); });
    strip->resizePageView(432, 70);
    strip->hideMockView(false);
    strip->CreateInviteMockView();
    EXPECT_EQ(countPictures("inviteblank.png"), 4);
    // Five players need a second page, so the arrow appears; after one is removed, four fit and it
    // goes away.
    for (const char* id : {"a@x", "b@x", "c@x", "d@x", "e@x"}) strip->addInvitedPlayerToPageView(id);
    EXPECT_EQ(countPictures("arrow_ui.png"), 1);

    world->tapAt(strip->getInviteHolderpos(1));
    EXPECT_THAT(removed, ElementsAre("b@x"));
    EXPECT_THAT(strip->getVectorOfPlayerIDs(), ElementsAre("a@x", "c@x", "d@x", "e@x"));
    EXPECT_EQ(countPictures("arrow_ui.png"), 0);
    // After each removal the others move up, so index 0 holds the next player until the strip is
    // empty.
    for (int taps = 0; taps < 4; ++taps) world->tapAt(strip->getInviteHolderpos(0));
    EXPECT_EQ(countPictures("player.png"), 0);
    EXPECT_EQ(countPictures("inviteblank.png"), 4);
}

TEST_F(Players, FriendWhoJoinsWhileAQuestionArrivesIsShownAsPlaying) {
    joinTable();
    sendQuestion({});
    addPlayer("Bruno", "not-playing");
    // No time passes between the question, the seat message and this activation. Bruno must lose
    // the overlay of a waiting player even when all three arrive together.
    push("broadcast:activatepartyjoin", makeElement("player", idOf("Bruno")) + makeElement("activate", "true") +
                                            makeElement("player_state", "playing"));
    world->run(2.5f);
    EXPECT_THAT(visibleNames(), ElementsAre("Anna", "Bruno"));
    EXPECT_EQ(countPictures(kInactiveOverlay), 0);
}

}  // namespace
