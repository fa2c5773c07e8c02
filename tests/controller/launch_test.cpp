/*
 * Runs the whole game against a practice server and checks launch, background handling,
 * configuration loading and the server clock. Tests move the game forward through `world`: a
 * single stage step gets as far as the splash screen, `start()` goes on to the lobby, and `run()`
 * lets a number of seconds pass. They then compare the game's state with what the server, the
 * settings store or the recorded screen calls contain. Scripted replies, refusals and faults must
 * be set up before the request they are meant for, because `start()` itself asks for the time and
 * the configuration. The fixture aliases only give the tests separate suite names; they all share
 * `ControllerTest`.
 */
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/economy/wallet.h"
#include "controller/entry/config_loader.h"
#include "controller_test.h"
#include "engine/device/device_clock.h"
#include "engine/sound/audio.h"
#include "practice/server.h"

using testing::ElementsAre;

namespace {

using Launch = ControllerTest;

using Background = ControllerTest;

TEST_F(Launch, LogsInAGuestAndOpensTheLobby) {
    world.stage().step();
    EXPECT_TRUE(game().screen().runningSplash());
    EXPECT_EQ(game().screen().getCurrentRunningScene(), RunningScene::Other);

    world.start();
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
    EXPECT_EQ(game().me().myBareJid(), gameServer().playerInfo().id);
    // The same account under another resource, the part after the slash, must still count as this
    // player.
    EXPECT_TRUE(game().me().isMe(gameServer().playerInfo().id + "/elsewhere"));
    EXPECT_EQ(game().wallet().getMoneyInInt(), gameServer().playerInfo().coins);
    EXPECT_EQ(messageText(), "");
    // Exactly one request per topic is expected, so a launch that asks twice fails just like one
    // that never asks.
    for (const char* topic : {"getgameservertime", "getgameconfig", "activetable", "leaderboard", "invitations"}) {
        EXPECT_EQ(requestCount(topic), 1u) << topic;
    }
}

TEST_F(Launch, DoesNotResetSettingsThatThePlayerHasChanged) {
    const engine::SoundRecorder sound;
    world.stage().step();
    EXPECT_TRUE(settings().getBool("FIRSTTIMEUSER"));
    EXPECT_TRUE(settings().getBool("AUTOREPLAYCHECKBOXKEY"));
    // The fallback here is true, so false can only come from a value that the first launch really
    // stored.
    EXPECT_FALSE(settings().getBool("PAIDUSER", true));
    EXPECT_EQ(settings().getText("ENERGYRECHAGETIMEKEY"), "0");
    EXPECT_EQ(engine::musicVolume(), 1);

    // These values imitate a used installation. The next launch has to keep the two switches and
    // the real timestamp, set the round counter back to 0 and drop the timestamp of "-1".
    settings().setBool("MUSIC", false);
    settings().setBool("AUTOREPLAYCHECKBOXKEY", false);
    settings().setInt("GAMEROUNDSPERSESION", 4);
    settings().setText("anna_update_time_key", "-1");
    settings().setText("ben_update_time_key", "1700000000");
    world.restart();
    world.stage().step();
    EXPECT_FALSE(settings().getBool("FIRSTTIMEUSER"));
    EXPECT_FALSE(settings().getBool("AUTOREPLAYCHECKBOXKEY"));
    EXPECT_EQ(settings().getInt("GAMEROUNDSPERSESION"), 0);
    // The fallback "none" comes back only if the key is gone; a surviving "-1" would be returned
    // instead.
    EXPECT_EQ(settings().getText("anna_update_time_key", "none"), "none") << "a missing value has the same meaning";
    EXPECT_EQ(settings().getText("ben_update_time_key"), "1700000000");
    // Switching music off silences only the music, so the effects volume stays at 1.
    EXPECT_EQ(engine::musicVolume(), 0);
    EXPECT_EQ(engine::effectsVolume(), 1);
}

TEST_F(Launch, LogsInTheSameGuestAfterARestart) {
    world.start();
    const std::string jid = game().me().myBareJid();
    // The amount is larger than 32 bits can hold, so it also shows that the balance is not
    // truncated on its way from the server to the wallet.
    gameServer().setCoins(7'000'000'000);
    world.restart();
    world.start();
    EXPECT_EQ(game().me().myBareJid(), jid);
    EXPECT_EQ(game().wallet().getMoneyInInt(), 7'000'000'000);
}

// A 1080x2160 frame is scaled by 1080/640 = 1.6875, which gives a height of 1280. A 1536x2048
// frame is less tall in proportion, so the height is fixed at 960 and the width becomes 1536 * 960
// / 2048 = 720.
TEST(DesignResolution, HasAFixedWidthOnTallScreensAndAFixedHeightOnWideOnes) {
    const auto visibleSizeOf = [](engine::Size frame) {
        // The view has to be chosen before the world is built, so each frame size gets its own
        // world, and the size is read while that world still exists.
        GameWorld world({.makeView = [frame] { return std::make_unique<engine::HeadlessView>(frame); }});
        world.stage().step();
        return engine::visibleSize();
    };
    EXPECT_EQ(visibleSizeOf({1080, 2160}), (engine::Size{640, 1280}));
    EXPECT_EQ(visibleSizeOf({1536, 2048}), (engine::Size{720, 960}));
}

TEST_F(Background, DisconnectsDuringAGameButNotInTheLobby) {
    world.start();
    EXPECT_FALSE(settings().getBool("FLURRYCRASHKEY"));
    const engine::SoundRecorder sound;
    engine::playEffect("sounds/YQ_SD_UI_ButtonTap_v3.mp3", true);
    ASSERT_THAT(sound.playingEffects(), testing::SizeIs(1));
    game().onEnterBackground();
    EXPECT_THAT(sound.playingEffects(), testing::IsEmpty());
    EXPECT_TRUE(settings().getBool("FLURRYCRASHKEY"));
    EXPECT_TRUE(engine::director().isPaused());
    // Lets the server handle whatever the game has sent, since a disconnect still on its way would
    // make the online check pass too early.
    gameServer().waitUntilIdle();
    EXPECT_TRUE(gameServer().playerInfo().online);
    // Counted before the return to the foreground, so that exactly one further energy request is
    // expected.
    const std::size_t asked = gameServer().receivedStanzas("energyrefill").size();
    game().onEnterForeground();
    EXPECT_FALSE(settings().getBool("FLURRYCRASHKEY"));
    // The energy may have grown in the background.
    EXPECT_TRUE(world.waitUntil([&] { return gameServer().receivedStanzas("energyrefill").size() == asked + 1; }));

    playUntilFirstQuestion();
    const std::string table = game().table().currentTableId();
    game().onEnterBackground();
    // The server must have noticed the disconnect before the game returns; otherwise the
    // resynchronisation below would not be tested after a real loss of connection.
    ASSERT_TRUE(world.waitUntil([&] { return !gameServer().playerInfo().online; }));
    game().onEnterForeground();
    ASSERT_TRUE(world.waitUntil([&] { return screens().wasCalled("play.reSyncGame()"); }));
    EXPECT_EQ(game().table().currentTableId(), table);
}

using ConfigLoader = ControllerTest;

TEST_F(ConfigLoader, SavesTheServersSettingsAndUpdatesTheLobby) {
    world.start();
    // Drops the calls recorded during the launch, because the final check expects an exact list in
    // an exact order.
    screens().clearRecords();
    // Queued only after `start()`, whose own configuration request would otherwise use up this
    // reply. The reply mixes valid values with a capacity that is not a number, and it leaves out
    // the leave message and the PDMs.
    gameServer().answerOnce(
        "getgameconfig",
        "<max_energy>abc</max_energy><party_energy>3</party_energy><minimumbid>50</minimumbid>"
        "<faqurl>https://help.test/faq</faqurl><sharevia_home_text>Play!</sharevia_home_text>"
        "<energy_by_invite>true</energy_by_invite><rewarded_video><enable>True</enable></rewarded_video>"
        "<next_applaunch_webpage_url>https://news.test/</next_applaunch_webpage_url>");
    const std::vector<std::string> messages = game().config().getPDMs();
    game().configLoader().askForGameConfig();
    world.processUntilIdle();

    EXPECT_EQ(game().config().getEnergyCapacity(), 1);
    EXPECT_EQ(game().config().getEnergyForPublic(), 1);
    EXPECT_EQ(game().config().configValues().minimumBid, "50");
    EXPECT_EQ(game().config().configValues().ingameLeaveMessage, "Computing Results...");
    // The reply contains no PDMs, so the earlier ones must remain.
    EXPECT_EQ(game().config().getPDMs(), messages);
    EXPECT_EQ(settings().getText("FAQ URL"), "https://help.test/faq");
    EXPECT_EQ(settings().getText("sharevia_home_text"), "Play!");
    EXPECT_EQ(settings().getText("next_app_launch_webpageUrl"), "https://news.test/");
    EXPECT_THAT(screens().calls, ElementsAre("lobby.updateTournamentButton()", "lobby.updateRelearningButton()",
                                             "lobby.updateTournamentPromoButton()", "lobby.refreshFromGameConfig()",
                                             "lobby.configureRewardsButtons(0, 1)"));
}

TEST_F(ConfigLoader, RepeatsARejectedRequestForTheConfiguration) {
    gameServer().refuseOnce("getgameconfig", "busy");
    ASSERT_TRUE(world.waitUntil([&] { return game().me().isLoggedIn(); }));
    world.processUntilIdle();
    // Being logged in is not enough to leave the splash screen: the lobby opens only after the
    // repeated request has brought a configuration.
    EXPECT_TRUE(game().screen().runningSplash());
    EXPECT_EQ(requestCount("getgameconfig"), 1u);
    world.run(2);
    EXPECT_TRUE(game().screen().runningLobby());

    gameServer().refuseOnce("getgameconfig", "busy");
    game().configLoader().askForGameConfig();
    world.run(12);
    // Two requests come from the launch, one refused and one repeated, and two more from the
    // explicit call, which is refused once as well.
    EXPECT_EQ(requestCount("getgameconfig"), 4u);
}

using ServerClock = ControllerTest;

TEST_F(ServerClock, MeasuresItsDifferenceToTheDeviceClock) {
    // The difference is device time minus server time, so a server that is 500 seconds behind
    // gives +500. The margin of 1 covers whole-second rounding and the time the exchange takes.
    const std::string time = std::to_string(static_cast<std::int64_t>(engine::unixTime()) - 500);
    gameServer().answerOnce("getgameservertime", "<server_time>" + time + "</server_time>");
    world.start();
    EXPECT_NEAR(static_cast<double>(game().config().getTimeDiff()), 500, 1);
}

TEST_F(ServerClock, IgnoresADelayedTimeReplyAndRequestsTheTimeAgain) {
    world.start();
    const std::int64_t difference = game().config().getTimeDiff();
    gameServer().setFaultMode({.probability = 1, .faults = {practice::Fault::DelayRequest}});
    game().configLoader().syncServerTime();
    const std::size_t before = requestCount("getgameservertime");
    world.run(10);
    // Time spent in transit would look like a clock difference, so a late reply must leave the old
    // value exactly as it was.
    EXPECT_EQ(game().config().getTimeDiff(), difference);
    EXPECT_TRUE(world.runUntil([&] { return requestCount("getgameservertime") > before; }, 6));
}

TEST_F(ServerClock, IgnoresADelayedTimeReplyAfterALogin) {
    world.start();
    const std::int64_t difference = game().config().getTimeDiff();
    const std::size_t before = requestCount("getgameservertime");
    gameServer().setFaultMode({.probability = 1, .faults = {practice::Fault::DelayRequest}});
    // Losing the connection forces a new login, which asks for the time again, this time with the
    // delay in effect.
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([&] { return requestCount("getgameservertime") > before; }, 20));
    // Watches the full 12 seconds, so even a brief change of the difference makes the test fail.
    EXPECT_FALSE(world.runUntil([&] { return game().config().getTimeDiff() != difference; }, 12));
}

TEST_F(ServerClock, IgnoresATimeReplyThatArrivesAfterTheTimeout) {
    // The empty handler leaves time requests unanswered, so the test can send the reply itself
    // long after the request.
    world.xmppServer().on("game:iq:getgameservertime", [](practice::ClientConnection&, const practice::Element&) {});
    world.start();
    practice::ClientConnection& connection = world.xmppServer().waitForLogin();
    world.run(40);
    const std::string time = std::to_string(static_cast<std::int64_t>(engine::unixTime()));
    connection.answer(connection.expectStanza("game:iq:getgameservertime"),
                      "<query xmlns='game:iq:getgameservertime'><server_time>" + time + "</server_time></query>");
    world.processUntilIdle();
    EXPECT_NEAR(static_cast<double>(game().config().getTimeDiff()), 0, 2);
}

TEST_F(ServerClock, RemainsCorrectWhenTheDeviceClockChanges) {
    world.start();
    const double before = game().config().exactServerTimeSeconds();
    const engine::TestClock corrected(engine::unixTime() + 600);
    // Refusing the next request keeps the game from simply measuring the changed clock at once.
    // Server time must advance by the 3 seconds that pass, not by 603.
    gameServer().refuseOnce("getgameservertime", "busy");
    game().configLoader().syncServerTime();
    world.run(3);
    EXPECT_NEAR(game().config().exactServerTimeSeconds(), before + 3, 1.1);  // The server reports whole seconds.
}

TEST_F(ServerClock, KeepsThePreviousTimeWhenTheServerRejectsATimeRequest) {
    const std::string time = std::to_string(static_cast<std::int64_t>(engine::unixTime()) - 500);
    // Only the first reply is scripted. The difference therefore starts at 500, stays there
    // through the refusal, and falls to nearly 0 once the repeated request gets the server's real
    // time.
    gameServer().answerOnce("getgameservertime", "<server_time>" + time + "</server_time>");
    world.start();
    const auto difference = [this] { return static_cast<double>(game().config().getTimeDiff()); };
    gameServer().refuseOnce("getgameservertime", "busy");
    game().configLoader().syncServerTime();
    world.processUntilIdle();
    EXPECT_NEAR(difference(), 500, 1);
    EXPECT_TRUE(world.runUntil([&] { return difference() < 2; }, 2)) << "the game requests the time again";
}

}  // namespace
