/*
 * Creates results by hand and shows them in a ResultLayer over empty scenes, to check one rule of
 * the result screen at a time. A typical test joins a table, builds a YarvelGameResult with
 * makeResult, changes some fields and passes it to showResult, which replaces the result shown
 * before. The test then moves time forward or presses something, and looks at the screen, the
 * client's table and the requests the server has received. Tests about leaving or replaying need
 * joinTable first, since the fixture itself takes no seat. Two tests without the fixture check
 * plain functions.
 */
#include "results/result_layer.h"

#include <gmock/gmock.h>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/economy/wallet.h"
#include "controller/entry/config_loader.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "controller/spare/store_extras.h"
#include "platform/settings_keys.h"
#include "protocol/store/store.h"
#include "results/outcome.h"
#include "results/spare/result_flourishes.h"
#include "results/treasure_animation.h"
#include "screens/screen_world.h"
#include "session/jabber.h"
#include "table/yarvel_game.h"
#include "widgets/kit.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

namespace {

// This picture can be found whether the box is ticked or not, so the tests use it to turn auto
// replay on as well as off.
constexpr char kCheckBox[] = "yq_win_autoreplay_box.png";

// All players made here share one id and differ only in name and result type. The time is in
// milliseconds.
YarvelOtherPlayer makeOtherPlayer(const std::string& name, const std::string& resultType) {
    return {.id = "pixel@bot.quiz.example",
            .name = name,
            .resultType = resultType,
            .trophy = "2",
            .time = "48200",
            .answer = "4"};
}

// Tests only the result screen, over an empty scene. The test itself creates the results.
class ResultScreen : public testing::Test {
protected:
    // Auto replay starts switched off, so a test that needs it has to turn it on before it shows
    // the result.
    ResultScreen() {
        world.start();
        settings().setBool(keys::kAutoReplay, false);
    }

    // Waits for the game object, which exists only after the server's answer. A failed wait ends
    // only this helper.
    void joinTable(const char* gameType = "public", const char* code = "") {
        world.game().seatManager().joinPublicTable(gameType, code);
        ASSERT_TRUE(world.runUntil([this] { return world.game().table().currentGame() != nullptr; }));
        world.run(0.5f);
    }

    // The player's own entry comes first and is recognised by the jid. The other values are chosen
    // to be visible later: 65400 milliseconds appear as 01:05, and 7 right answers of 12 as 7/12.
    // With the default of 0 seconds the result has no time left for a countdown.
    YarvelGameResult makeResult(const std::string& ownResultType, int secondsToNextGame = 0) {
        YarvelGameResult result{.nextXp = "65", .tableType = "public", .amountWon = 1250, .totalQuestions = 12};
        result.player.level = "14";
        result.otherPlayers = {{world.game().me().myJid(), "Robin", "", "", ownResultType, "25", "65400", "7"},
                               makeOtherPlayer("Pixel", "loss")};
        result.timeout = secondsToNextGame;
        // The same waiting time is given twice, as a duration and as a point in time. Tests that
        // move only the second one check what happens when the two disagree.
        result.autoReplayDeadlineUtc = static_cast<std::int64_t>(unixTime()) + secondsToNextGame;
        return result;
    }

    void showResult(const YarvelGameResult& result) {
        // Removes the previous result first, so that searches on the screen cannot find its texts
        // and buttons.
        if (layer) layer->removeFromParent();
        layer = world.add(ResultLayer::createResult(), 100);
        layer->setResultList(result);
        world.processUntilIdle();
    }

    // Counts from the start of the test, so the request sent by joinTable is included.
    std::size_t requestCount(const char* topic) { return world.gameServer().receivedStanzas(topic).size(); }
    // Lists the auto replay choices in the order in which the server received them, refused ones
    // included.
    std::vector<std::string> nextRoundStates() {
        std::vector<std::string> states;
        for (const auto& request : world.gameServer().receivedStanzas("nextround")) {
            states.push_back(request["query"]["player_state"].text);
        }
        return states;
    }
    void addStoreProduct() {
        // The tests that expect the energy store to open call this first, so that the store has
        // something to sell.
        const ProductInfoStruct tank{
            .productId = "com.quobi.energy.full", .price = "$1", .title = "Full Tank: 10 energy"};
        world.session().purchases().SignalProductList(
            std::make_shared<ProductAndOfferInfoStruct>(ProductAndOfferInfoStruct{.products = {tank}}));
    }

    // Without robots nobody joins the player, so no real game interferes with the results made by
    // hand.
    ScreenWorld world{
        {.serverOptions = {.gameplay = {.robot_count = 0}}, .hasEmptyLobby = true, .hasEmptyPlayScene = true}};
    Ref<ResultLayer> layer;
};

TEST(FormatDuration, ConvertsMillisecondsToMinutesAndSeconds) {
    // Fractions of a second are dropped, so 9999 gives 9 seconds. Minutes run past 59 instead of
    // turning into hours, and negative or unreadable input counts as zero.
    const std::pair<const char*, const char*> cases[] = {{"9999", "00:09"},      {"65400.5", "01:05"},
                                                         {"600000", "10:00"},    {"6000000", "100:00"},
                                                         {"no number", "00:00"}, {"-4000", "00:00"}};
    for (const auto& [milliseconds, shown] : cases) EXPECT_EQ(formatDuration(milliseconds), shown);
}

TEST(ExperiencePoints, AreGrantedForWinningOrPlayingLongEnough) {
    const struct {
        const char* letters;
        int questions, correct;
        bool won;
        // A win gives everything, even without letters. Otherwise 60 percent are reached with 15
        // questions, or with all letters, 7 questions and a right answer. All letters with 6
        // questions and no right answer leave 15, and five letters with 14 questions leave
        // nothing.
        int percent;
    } cases[] = {{"", 3, 0, true, 100},
                 {"YA", 15, 1, false, 60},
                 {"YARVEL", 7, 1, false, 60},
                 {"YARVEL", 6, 0, false, 15},
                 {"YARVE", 14, 9, false, 0}};
    for (const auto& [letters, questions, correct, won, percent] : cases) {
        EXPECT_EQ(getXPPercentageUnlocked(letters, questions, correct, won), percent) << letters << questions;
    }
}

TEST_F(ResultScreen, EachOutcomeOfAGameShowsItsBadgeAndPlaysItsSound) {
    struct Case {
        const char* type;
        int winSounds, lossSounds;
        const char* mark;  // shown in the ranking and on the player's card
        bool level, chest;
    };
    // The comparison of types is case-sensitive: the last case, Win, matches none of the known
    // types and is treated as an ordinary loss, without a mark. A player who left hears no sound
    // at all.
    const Case cases[] = {
        {"win", 1, 0, "yq_win_badge.png", false, true},
        {"runner_up", 1, 0, "yq_win_badge.png", false, true},
        {"second_runner_up", 1, 0, "yq_win_badge.png", false, true},
        {"draw", 1, 0, "", true, false},
        {"yarvel", 0, 1, "yarvelstamp.png", true, false},
        {"left", 0, 0, "player_left1.png", false, false},
        {"Win", 0, 1, "", true, false},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.type);
        // The play counts grow over the whole test, so each case compares with the values from
        // before its own result.
        const int wins = world.playCount("UI_Win");
        const int losses = world.playCount("UI_Loose");
        showResult(makeResult(expected.type));
        world.run(2.2f);
        EXPECT_EQ(world.playCount("UI_Win") - wins, expected.winSounds);
        EXPECT_EQ(world.playCount("UI_Loose") - losses, expected.lossSounds);
        // The marks must be strings here, because comparing two plain pointers would compare
        // addresses instead of texts.
        for (const std::string mark : {"yq_win_badge.png", "yarvelstamp.png", "player_left1.png"}) {
            // Two pictures are expected, one in the ranking and one on the card. A case with an
            // empty mark matches none of the three, so all must be absent.
            EXPECT_EQ(on_screen::findPictures(mark).size(), mark == expected.mark ? 2 : 0) << mark;
        }
        // At 2.2 seconds, the cases with a prize show the chest and its amount, and the level is
        // not visible.
        EXPECT_EQ(world.shows("14"), expected.level);
        EXPECT_EQ(world.shows("1250"), expected.chest);
        world.savePicture(std::string("outcome-") + expected.type);
    }
}

TEST_F(ResultScreen, TreasureChestOpensAndDisappears) {
    showResult(makeResult("win", 20));
    // The checks come at 1.0, 2.7, 3.1 and 4.7 seconds: the chest is shut, pays six coins, stands
    // open and is gone.
    world.run(1.0f);
    EXPECT_TRUE(world.shows("yarvelquiz_treasurechest_1.png"));
    world.savePicture("chest-shut");
    world.run(1.7f);
    EXPECT_EQ(on_screen::findPictures("coins.png").size(), 6);
    world.savePicture("chest-paying");
    world.run(0.4f);
    EXPECT_TRUE(world.shows("yarvelquiz_treasurechest_13.png"));
    world.savePicture("chest-open");
    world.run(1.6f);
    EXPECT_FALSE(world.shows("yarvelquiz_treasurechest_13.png"));
    EXPECT_FALSE(world.shows("coins.png"));
    world.savePicture("chest-gone");
}

TEST_F(ResultScreen, ShowsNoTreasureChestWithoutAPrize) {
    YarvelGameResult result = makeResult("second_runner_up");
    result.amountWon = 0;
    showResult(result);
    world.run(1.5f);
    EXPECT_TRUE(world.shows("yq_win_trophy.png"));
    // The winner's trophy is still shown, so it is the missing prize and not the result type that
    // suppresses the chest.
    EXPECT_FALSE(on_screen::findNode<TreasureAnimation>());
    world.savePicture("no-chest");
}

TEST_F(ResultScreen, RankingKeepsTheServersOrderWhenTheTableCloses) {
    joinTable();
    {
        // The result lives only inside this block. Rows that are filled later, while scrolling,
        // must therefore not depend on the test's object.
        YarvelGameResult result = makeResult("left", 2);
        // The own name is cleared before the others are inserted, while the own entry is still at
        // index 0. The row must then take the name from the table.
        result.otherPlayers[0].name = "";
        result.otherPlayers.insert(
            result.otherPlayers.begin(),
            {makeOtherPlayer("Wilhelmina Wiggleworth", "win"), makeOtherPlayer("Александра", "runner_up"),
             makeOtherPlayer("山田太郎と愉快な仲間たち", "second_runner_up")});
        for (const char* name : {"WWWWWWWWWW", "प्रिया शर्मा", "محمد عبد الله"}) {
            result.otherPlayers.push_back(makeOtherPlayer(name, "draw"));
        }
        result.otherPlayers.push_back({"x@guest.quiz.example", "Last", "", "", "yarvel", "-1200", "6000000", "0"});
        showResult(result);
    }
    // The name must be read now, because the game object disappears when the 2 seconds of the
    // countdown are over.
    const std::string seatedName =
        world.game().table().currentGame()->getPlayerInfoForId(world.game().me().myJid())->playerName;
    // Long names are cut to 8 characters and two dots, while the ten letters of the second name
    // still fit.
    EXPECT_THAT(world.texts(), IsSupersetOf({"Wilhelmi..", "Александра", "7/12", "01:05"}));
    EXPECT_TRUE(world.shows(seatedName.substr(0, 8)));
    // A larger y is higher on the screen, so the first player in the list has to be above the
    // second.
    EXPECT_GT(TestStage::centerOf(*on_screen::find("Wilhelmi..")).y,
              TestStage::centerOf(*on_screen::find("Александра")).y);
    world.run(1);
    world.savePicture("nine-top");

    // From here on the table is gone. The list must still be able to fill the rows that scrolling
    // brings into view.
    ASSERT_TRUE(world.runUntil([this] { return !world.game().table().currentGame(); }, 3));
    world.run(0.2f);
    ASSERT_TRUE(on_screen::scrollTo("Last"));
    EXPECT_THAT(world.texts(), IsSupersetOf({"0/12", "100:00", "-1200"}));
    world.savePicture("nine-bottom");
}

TEST_F(ResultScreen, WatcherSeesTheRankingWithoutAnOwnResult) {
    joinTable();
    YarvelGameResult result = makeResult("win", 10);
    // Replacing the list removes the own entry, although the result type given to makeResult was a
    // win. Without an own entry there is no card, no sound and no button to play again.
    result.otherPlayers = {makeOtherPlayer("Pixel", "win")};
    result.tableType = "party";
    showResult(result);
    world.run(1);
    EXPECT_THAT(world.texts(), IsSupersetOf({"Pixel", "Auto Replay Is Disabled."}));
    EXPECT_FALSE(world.shows("player_gl_black.png"));
    EXPECT_FALSE(world.shows("AGAIN"));
    EXPECT_EQ(world.playCount("UI_Win"), 0);
    world.savePicture("party-watcher");
}

TEST_F(ResultScreen, TapsOnTheEnergyAndCoinBalancesDoNothing) {
    addStoreProduct();
    world.game().screen().setSafeArea(0, 60, 0, 0);
    world.gameServer().setEnergy(3);
    world.processUntilIdle();
    showResult(makeResult("draw"));
    world.savePicture("under-a-notch");
    world.tap("3/10");
    world.tap(world.game().wallet().getMoneyInFormat());
    EXPECT_EQ(world.playCount("ButtonTap"), 0);
}

TEST_F(ResultScreen, DoubleTapOnHomeSendsOnlyOneRequestToLeaveTheTable) {
    joinTable();
    // Auto replay is on, so a countdown that survived leaving would try to start another game.
    settings().setBool(keys::kAutoReplay, true);
    showResult(makeResult("win", 3));
    EXPECT_EQ(settings().getInt(keys::kGamesPerSession), 1);
    world.run(1);  // The treasure chest is shown.

    world.tap("home.png");
    world.tap("home.png");
    world.pressBack();
    // Runs past the end of the 3 second countdown, so that a late second request would be counted.
    world.run(4);
    EXPECT_EQ(requestCount("leavetable"), 1);
    EXPECT_FALSE(world.game().table().currentGame());
    // Leaving through the button ends the session, which resets the number of games that the
    // result had raised to 1.
    EXPECT_EQ(settings().getInt(keys::kGamesPerSession), 0);
    // The matcher compares whole texts, so it finds a countdown standing at 0 but not a number
    // that merely contains a zero.
    EXPECT_THAT(world.texts(), testing::Not(testing::Contains("0"))) << "the countdown must stop";
}

TEST_F(ResultScreen, BackKeyLeavesTheTableAndDoesNotReachTheLayersBehind) {
    joinTable();
    int keyCountBehind = 0;
    // Listens behind the result screen and counts the keys that get through.
    const auto keys = create<KeyListener>();
    keys->released = [&](KeyEvent&) { ++keyCountBehind; };
    world.add(create<Node>())->addListener(keys);
    showResult(makeResult("draw"));

    // A key other than the back key must not leave the table.
    world.stage().releaseKey(42);
    EXPECT_TRUE(world.game().table().currentGame());
    world.pressBack();
    // The second press comes after the table has been left, and even then the key may not reach
    // the layers behind.
    world.pressBack();
    EXPECT_EQ(keyCountBehind, 0);
    EXPECT_EQ(world.gameServer().playerInfo().table, "");
    EXPECT_FALSE(world.game().table().currentGame());
}

TEST_F(ResultScreen, BackKeyClosesOnlyAMessageThatCoversTheResult) {
    joinTable();
    showResult(makeResult("draw"));
    world.game().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, "You have levelled up", 3);
    // The first press belongs to the message on top, and only the second one may leave the table.
    world.pressBack();
    EXPECT_FALSE(world.shows("You have levelled up"));
    EXPECT_TRUE(world.game().table().currentGame());
    world.pressBack();
    EXPECT_FALSE(world.game().table().currentGame());
}

// The player can be asked during the bidding, for example, and the game then ends because all others have left.
TEST_F(ResultScreen, ShowsNoQuitConfirmationDuringTheCountdown) {
    constexpr char kQuestion[] = "Are you sure, you want to quit?";
    joinTable();
    // The result has to close the question without confirming it, so the callback fails the test
    // if it runs.
    world.game().dialogs().askToQuit([] { ADD_FAILURE(); });
    ASSERT_TRUE(world.shows(kQuestion));
    showResult(makeResult("draw", 60));
    EXPECT_FALSE(world.shows(kQuestion));

    // With the activetable request unanswered, the seat stays unconfirmed after the reconnection.
    // The back key must still leave without a question, because no game is running.
    world.gameServer().interceptOnce("activetable", nullptr);  // The server does not answer.
    world.gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([this] { return !world.game().table().seatState().isSeatConfirmed; }));
    world.pressBack();
    EXPECT_FALSE(world.shows(kQuestion));
    EXPECT_FALSE(world.game().table().currentGame());
}

// The result closes the player's profile, for example. The player may be about to close it with a tap or the back key.
TEST_F(ResultScreen, IgnoresTapsAndTheBackKeyAtFirst) {
    joinTable();
    showResult(makeResult("draw", 20));
    // Both positions are taken once, so that every press hits the same points, whatever the screen
    // does in between.
    const Vec2 checkBox = TestStage::centerOf(*on_screen::find(kCheckBox));
    const Vec2 home = TestStage::centerOf(*on_screen::find("home.png"));
    const auto pressAll = [&] {
        world.tapAt(checkBox);
        world.tapAt(home);
        world.stage().releaseKey(kBackKey);
        world.processUntilIdle();
    };
    // The presses at 0 and about 0.2 seconds must be ignored, and the one at about 0.5 seconds
    // must work.
    for (int press = 0; press < 2; ++press) {
        pressAll();
        EXPECT_TRUE(world.game().table().currentGame());
        EXPECT_THAT(nextRoundStates(), IsEmpty());
        world.run(0.2f);
    }
    world.run(0.1f);
    pressAll();
    EXPECT_FALSE(world.game().table().currentGame());
    // Exactly one choice arrives, so the ignored taps were not kept and carried out later.
    EXPECT_THAT(nextRoundStates(), ElementsAre("online"));
}

TEST_F(ResultScreen, HomeButtonDoesNotAskAPlayerWhoHasAlreadyQuit) {
    joinTable();
    // The request stays unanswered, which leaves the client with a game but without a confirmed
    // seat when the result arrives.
    world.gameServer().interceptOnce("leavetable", nullptr);  // The server does not answer.
    world.game().seatManager().leaveShownTableIfAny();
    showResult(makeResult("left"));
    ASSERT_FALSE(world.game().table().seatState().isSeatConfirmed);
    world.tap("home.png");
    EXPECT_FALSE(world.shows("Are you sure, you want to quit?"));
    EXPECT_FALSE(world.game().table().currentGame());
}

TEST_F(ResultScreen, ClosesAStoreThatALinkHasOpenedDuringTheGame) {
    joinTable();
    addStoreProduct();
    world.game().deepLinks().onDataFromDeepIntegrationReceived({{"open_energy_store", "1"}});
    world.processUntilIdle();
    ASSERT_TRUE(roles::isEnergyPurchaseLayerVisible(world.game().panels()));
    showResult(makeResult("draw"));
    EXPECT_TRUE(world.game().panels().getOpenLayers().empty());
}

TEST_F(ResultScreen, PlayAgainButtonTurnsAutoReplayOnDuringTheCountdown) {
    joinTable();
    showResult(makeResult("draw", 20));
    // After 3.2 of 20 seconds the display has ticked three times and shows 17.
    world.run(3.2f);
    EXPECT_THAT(world.texts(), IsSupersetOf({"17", "Auto Replay Is Disabled.", "Turn Auto Replay On."}));
    world.savePicture("replay-off");

    world.tap("AGAIN");
    // The second tap must not send the choice again or turn it off.
    world.tap("AGAIN");
    EXPECT_THAT(world.texts(), IsSupersetOf({"Auto Replay Is Active.", "Next Round Will Start In"}));
    EXPECT_TRUE(world.shows("yq_win_playagain_btn_disabled.png"));
    world.savePicture("replay-on");

    showResult(makeResult("draw", 20));
    world.tap(kCheckBox);
    showResult(makeResult("draw", 20));
    // The first entry comes from the two taps, the second from the next result, which reports the
    // active choice by itself, and the third from the tap on the box. The last result sends
    // nothing, because auto replay is off.
    EXPECT_THAT(nextRoundStates(), ElementsAre("online", "online", "offline"));
    // The one request is that of joinTable. During the countdown the button keeps the seat instead
    // of searching for another table.
    EXPECT_EQ(requestCount("jointable"), 1);
}

TEST_F(ResultScreen, AutoReplayChoiceThatTheServerRejectedIsSentAgain) {
    joinTable();
    showResult(makeResult("draw", 20));
    world.gameServer().refuseOnce("nextround", "Busy");
    world.tap(kCheckBox);
    // Leaves time for the client to notice the refusal and repeat the request, which gives two
    // equal entries.
    world.run(1.5f);
    EXPECT_THAT(nextRoundStates(), ElementsAre("online", "online"));
    // This refusal hits the offline request of the first tap. By then the second tap has turned
    // auto replay on again, so the repeated request has to carry the latest choice and not the
    // refused one.
    world.gameServer().refuseOnce("nextround", "Busy");
    world.tapAt(engine::TestStage::centerOf(*on_screen::find(kCheckBox)));
    world.tapAt(engine::TestStage::centerOf(*on_screen::find(kCheckBox)));
    world.run(3);
    EXPECT_THAT(nextRoundStates(), ElementsAre("online", "online", "offline", "online"));
}

TEST_F(ResultScreen, PlayerLeavesTheTableWhenTheCountdownEndsWithoutAutoReplay) {
    joinTable();
    showResult(makeResult("draw", 3));
    // The seat must last until the countdown ends: it is still there after 1.5 seconds of 3 and
    // gone after 3.5.
    world.run(1.5f);
    EXPECT_NE(world.gameServer().playerInfo().table, "");
    world.run(2);
    EXPECT_EQ(world.gameServer().playerInfo().table, "");
    EXPECT_FALSE(world.shows("Auto Replay"));
    world.savePicture("replay-over");

    world.tap("AGAIN");
    EXPECT_NE(world.gameServer().playerInfo().table, "");
    // Being off is the default and is not reported. The new seat comes from an ordinary search.
    EXPECT_THAT(nextRoundStates(), IsEmpty());
}

TEST_F(ResultScreen, CountdownIsCorrectWhenThePhonesClockIsAhead) {
    joinTable();
    // The server's clock is set 300 seconds behind the phone's, and the difference must come out
    // as phone minus server. The tolerance of 1 covers a change of the second during the test.
    const auto serverTime = static_cast<std::int64_t>(unixTime()) - 300;
    world.gameServer().answerOnce("getgameservertime", "<server_time>" + std::to_string(serverTime) + "</server_time>");
    world.game().configLoader().syncServerTime();
    world.processUntilIdle();
    ASSERT_NEAR(world.game().config().getTimeDiff(), 300, 1);
    YarvelGameResult result = makeResult("draw", 20);
    // The deadline is in server time. Measured on the phone's clock it would be 280 seconds in the
    // past, and adding the difference of 300 gives the expected 20.
    result.autoReplayDeadlineUtc -= 300;
    showResult(result);
    EXPECT_THAT(world.texts(), IsSupersetOf({"20", "Sec"}));
}

TEST_F(ResultScreen, PlayAgainButtonStaysEnabledAfterTheAutoReplayDeadline) {
    settings().setBool(keys::kAutoReplay, true);
    YarvelGameResult result = makeResult("draw", 10);
    // The deadline is now 50 seconds in the past although the duration still says 10. The deadline
    // decides, so no countdown appears.
    result.autoReplayDeadlineUtc -= 60;
    showResult(result);
    EXPECT_FALSE(world.shows("Auto Replay"));
    world.tap("AGAIN");
    // The fixture has taken no seat in this test, so the one request comes from the button.
    EXPECT_EQ(requestCount("jointable"), 1);
}

TEST_F(ResultScreen, PlayAgainAndAutoReplayOpenTheStoreWhenThePlayerHasNoEnergy) {
    joinTable();
    addStoreProduct();
    world.gameServer().setEnergy(0);
    // Lets the new energy value reach the client before the result is shown.
    world.processUntilIdle();
    showResult(makeResult("draw"));
    world.tap("AGAIN");
    EXPECT_TRUE(roles::isEnergyPurchaseLayerVisible(world.game().panels()));
    world.run(1);
    world.savePicture("store-over-result");
    world.pressBack();
    EXPECT_TRUE(world.game().table().currentGame()) << "the back key must only close the store";

    settings().setBool(keys::kAutoReplay, true);
    showResult(makeResult("draw", 3));
    // The missing energy must not open the store at once, but only when the countdown ends and
    // auto replay would start a game.
    EXPECT_FALSE(roles::isEnergyPurchaseLayerVisible(world.game().panels()));
    world.run(4);
    EXPECT_TRUE(roles::isEnergyPurchaseLayerVisible(world.game().panels()));
    // Still only the request of joinTable: neither the button nor auto replay asked for a table
    // without energy.
    EXPECT_EQ(requestCount("jointable"), 1);
}

TEST_F(ResultScreen, ShowsTheServersWebPageAfterATournament) {
    joinTable("tournament", "open");
    YarvelGameResult result = makeResult("win");
    // The address alone makes the result a web page; the table type in the result is still public
    // here.
    result.resultPageUrl = world.gameServer().url("/help");
    showResult(result);
    // The reference keeps the first page alive after its removal, so it can still be asked whether
    // it is on the stage.
    const Ref<WebViewLayer> first = WebViewLayer::current();
    ASSERT_TRUE(first);
    world.stage().releaseKey(kBackKey);
    world.processUntilIdle();
    EXPECT_TRUE(first->isOnStage()) << "a new page ignores the back key at first, as any other result does";

    showResult(result);
    EXPECT_TRUE(WebViewLayer::current());
    EXPECT_FALSE(first->isOnStage());
    EXPECT_FALSE(world.shows("GAME STATS"));
    // Each of the two results counts as a game, although both were shown as web pages.
    EXPECT_EQ(settings().getInt(keys::kGamesPerSession), 2);

    WebViewLayer::current()->removeFromParent();
    result.resultPageUrl = "";
    // Now the type says tournament but the address is empty, and the ordinary result screen must
    // appear.
    result.tableType = "tournament";
    showResult(result);
    EXPECT_TRUE(world.shows("GAME STATS")) << "without a result page";
}

TEST_F(ResultScreen, RequestsTheStatisticsOnlyOnceAfterARelearningGame) {
    joinTable("relearning");
    showResult(makeResult("win"));
    EXPECT_TRUE(world.shows("KNOWLEDGE METER"));
    EXPECT_FALSE(world.shows("GAME STATS"));

    // A second layer is added beside the first one, not in its place, and must find that the
    // statistics have already been requested. The result itself says public, so the type of the
    // joined table decides.
    world.add(ResultLayer::createResult())->setResultList(makeResult("win"));
    world.processUntilIdle();
    EXPECT_EQ(requestCount("relearning"), 1);
}

TEST_F(ResultScreen, UnusedAnimationsStillShowTheirPictures) {
    bool collected = false;
    world.add(levelUp(7, 500, [&collected] { collected = true; }));
    world.add(showTheYarvel(true));
    world.add(showTheYarvel(false));
    world.add(animateCoinsToPlayerPic({320, 800}));
    world.run(2);
    world.savePicture("spare");
    // The animation keeps changing its picture, so either of two frames may be visible after 2
    // seconds.
    EXPECT_TRUE(world.shows("yarvel_laugh17.png") || world.shows("yarvel_laugh18.png"));
    world.tap("Collect Now");
    EXPECT_TRUE(collected);
}

TEST_F(ResultScreen, OwnRankingRowIsFullyVisibleWhenThePlayerIsLastOfFive) {
    YarvelGameResult result = makeResult("yarvel");
    // Reversing puts the player behind Pixel, and three more entries in front make five rows with
    // the own one at index 4.
    std::ranges::reverse(result.otherPlayers);
    result.otherPlayers.insert(result.otherPlayers.begin(), 3, makeOtherPlayer("Byte", "win"));
    showResult(result);
    const auto& list = *on_screen::findNode<ListView>();
    // The row must exist before it is dereferenced below.
    ASSERT_TRUE(list.row(4));
    // The origin of a node is its lower edge. The row's edge may not lie below the edge of the
    // list, or the row would be cut off.
    EXPECT_GE(list.row(4)->toWorld(Vec2{}).y, list.toWorld(Vec2{}).y);
    world.savePicture("last-of-five");
}

}  // namespace
