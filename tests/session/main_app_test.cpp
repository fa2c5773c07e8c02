/*
 * Logs the app in and out on a practice server and checks which account it uses, what it saves and
 * which events the game receives. The saved settings and tokens are changed between a logout and
 * the next login, because each login reads them again. Events reach the recorder when a frame
 * runs, so the tests wait for them instead of checking at once. Some tests use the recorder's
 * callback to log in again from within the logout, as the game does.
 */
#include "app_world.h"

#include "engine/device/settings.h"
#include "platform/text/md5.h"
#include "protocol/game/table_requests.h"

namespace {

using engine::protectedStore;
using engine::settings;
using testing::ElementsAre;

std::string savedGuestName() { return settings().getText("GuestNickNameKey"); }

TEST(MainApp, LogsInAGuestOnTheFirstStart) {
    AppWorld world;
    practice::ClientConnection& player = world.logIn();
    EXPECT_TRUE(player.isEncrypted());
    const practice::Login login = player.login();
    // The user name is a hash of the device ID, and the device ID itself is the password. So the
    // ID must not appear in a name that other players can see.
    EXPECT_EQ(login.user, quobi::md5(AppWorld::kDeviceId));
    EXPECT_EQ(login.password, AppWorld::kDeviceId);
    EXPECT_EQ(login.domain + " " + login.resource + " " + login.platform, "guest.quiz.test Yarvel android");
    // The product list arrives after the login. Waiting for it before the events are cleared keeps
    // it out of the second comparison.
    ASSERT_TRUE(world.waitForEvent("OnGetProductListSuccess"));
    EXPECT_THAT(world.recorder.events, ElementsAre("OnLoggedIn", "OnGetProductListSuccess"));
    world.recorder.events.clear();

    world.app->DoLoginMainApp();  // has no effect, because the player is already logged in
    world.app->DoLogoutMainApp(true);
    ASSERT_TRUE(world.waitForEvent("OnLoggedOut 0 0 relogin"));
    EXPECT_THAT(world.recorder.events, ElementsAre("OnLoggingOut", "OnLoggedOut 0 0 relogin"));
    // There is no session to end any more, so the number of events stays at 2.
    world.app->DoLogoutMainApp(true);
    EXPECT_EQ(world.recorder.events.size(), 2u);
}

TEST(MainApp, GuestNameDoesNotContainTheDeviceId) {
    AppWorld world;
    // A name that ends with the device ID from its sixth character on. The login must replace such
    // a name, but keep the avatar that was saved with it.
    const std::string old_name = std::string("Yquiz_") + (AppWorld::kDeviceId + 5);
    settings().setText("GuestAvatarImageKey", "avtar_3");
    settings().setText("GuestNickNameKey", old_name);
    world.logIn();
    const std::string new_name = savedGuestName();
    EXPECT_THAT(new_name, testing::MatchesRegex("Yquiz_[0-9a-f]{11}"));
    EXPECT_NE(new_name, old_name);
    // "Yquiz_" has 6 characters, so the rest is the 11 hexadecimal digits that the login has
    // generated.
    EXPECT_THAT(AppWorld::kDeviceId, testing::Not(testing::HasSubstr(new_name.substr(6))))
        << "the device ID is the password";
    EXPECT_EQ(settings().getText("GuestAvatarImageKey"), "avtar_3");

    for (const char* chosen : {"Anna", ""}) {
        world.logOut();
        settings().setText("GuestNickNameKey", chosen);
        world.logIn();
        // A name that the player has chosen is kept. An empty one is replaced by the same
        // generated name as before, so the name does not change from login to login.
        EXPECT_EQ(savedGuestName(), *chosen ? chosen : new_name);
    }
    EXPECT_EQ(settings().getText("GuestAvatarImageKey"), "");
}

TEST(MainApp, LogsInWithGoogleOnlyIfATokenAndAUserIdAreSaved) {
    AppWorld world;
    world.app->account().SelectGoogleAccount("anna's id", "token");
    practice::Login login = world.logIn().login();
    EXPECT_EQ(login.user, quobi::md5("anna's id"));
    EXPECT_EQ(login.password + " " + login.domain, "token google.quiz.test");

    world.logOut();
    protectedStore().set("googleauthtoken", "");
    login = world.logIn().login();
    EXPECT_EQ(login.domain, "guest.quiz.test");
    // The login without a token has also given up the saved choice of Google. So the next case has
    // to set this key again, or it would not test the missing user ID.
    EXPECT_NE(settings().getText("LoginKey"), "google");

    world.logOut();
    protectedStore().set("googleauthtoken", "token");
    settings().setText("LoginKey", "google");
    settings().setText("googleuserid", "");
    EXPECT_EQ(world.logIn().login().domain, "guest.quiz.test");

    world.logOut();
    protectedStore().set("googleauthtoken", "token");
    settings().setText("googleuserid", "anna's id");
    // Token and user ID are complete here, but the key is compared with regard to case, so
    // "Google" leads to a guest login.
    settings().setText("LoginKey", "Google");
    EXPECT_EQ(world.logIn().login().domain, "guest.quiz.test");
}

TEST(MainApp, UsesTlsAgainAfterARestartEvenIfItWasSwitchedOff) {
    AppWorld world;
    // The switch lasts as long as this app object and is not saved.
    world.app->setUseTls(false);
    EXPECT_FALSE(world.logIn().isEncrypted());
    world.restartApp();
    EXPECT_TRUE(world.logIn().isEncrypted());
}

TEST(MainApp, DoesNotSaveThePasswordInTheSettings) {
    AppWorld world;
    world.app->GetClientSettings().user = "anna";
    world.app->GetClientSettings().password = talk_base::CryptString("secret");
    world.app->Configured(true);
    // The restart makes sure that the values below come from what was saved and not from memory.
    world.restartApp();
    EXPECT_EQ(world.app->GetClientSettings().user, "anna");
    EXPECT_EQ(world.app->GetClientSettings().password.PlainText(), "secret");
    // Joining the two texts checks both at once: the result is empty only if neither is in the
    // settings.
    EXPECT_EQ(settings().getText("pass") + settings().getText("user"), "");
}

// When the server does not reply, the client ends the login although the connection is still open. Data that the server
// sends after that must be ignored.
TEST(MainApp, IgnoresServerPushesAfterTheSessionHasTimedOut) {
    AppWorld world;
    world.recorder.onLoggedOut = [&](bool) { world.app->GetJabber().Clear(false); };
    practice::ClientConnection& player = world.logIn();
    world.app->GetJabber().StartNotifierTask([] {
        auto* request = new game_tasks::LeaveGameTask;
        request->LeaveGame(buzz::Jid("12@game.quiz.test"));
        request->Start();
    });
    player.expectStanza("yarvel:iq:leavetable");  // The server does not reply.
    const auto pass = [] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); };
    const CJabber& session = world.app->GetJabber();
    // Each poll moves the client's clock by 5 seconds and gives the other threads 50 real
    // milliseconds. So up to 1000 seconds pass for the client within about 10 real seconds. No
    // frame may run in this loop, because the push below has to arrive between the end of the
    // session and its report to the game.
    for (int polls = 0; polls < 200 && session.IsLoggedIn(); ++polls, pass()) world.clock.Advance(5000);
    // The game has not been notified yet, because no frame has run.
    ASSERT_FALSE(session.IsLoggedIn());

    player.push("<query xmlns='yarvel:iq:tableinfo'><name>late</name></query>", "12@game.quiz.test");
    pass();
    ASSERT_TRUE(world.waitForEvent("OnLoggedOut 0 0"));
    // Runs one more frame, so that anything left over from the late push would be handled before
    // the check.
    world.stage.step();
    EXPECT_EQ(world.recorder.events.back(), "OnLoggedOut 0 0");
}

TEST(MainApp, AcceptsMessagesFromTablesInADomainOfTheirOwn) {
    AppWorld world;
    quobi::deploymentConfig().set("domains", "tables", "tables.quiz.test");
    practice::ClientConnection& player = world.logIn();
    // The session has taken over the domain during the login. So the push is still accepted
    // although the configuration no longer contains it.
    quobi::deploymentConfig().set("domains", "tables", "");
    player.expectAcknowledgement(player.push("<query xmlns='game:iq:fbpost'/>", "12@tables.quiz.test"));
}

TEST(MainApp, WaitsLongerAfterEachFailedLogin) {
    AppWorld world;
    world.server.setLoginHandler([](practice::ClientConnection& player) { player.refuseLogin(); });
    int tries = 0;
    std::vector<bool> relogins;
    // Logs in again, as the game does.
    world.recorder.onLoggedOut = [&](bool relogin) {
        ++tries;
        relogins.push_back(relogin);
        world.app->GetJabber().Clear(false);
        world.app->DoLoginMainApp();
    };
    const auto refused = [&](int times) { return world.waitUntil([&] { return tries == times; }); };

    world.app->DoLoginMainApp();
    ASSERT_TRUE(refused(2));  // The first retry has no delay.
    // The first failure announces a new login at once, the second one does not.
    EXPECT_THAT(relogins, ElementsAre(true, false));
    int expected = 2;
    // The pause doubles from 1 to 32 seconds and then stays at 60. For a pause of 4, the client is
    // still logged out after 3.9 seconds and has been refused again after 4.1 seconds.
    for (const float pause : {1, 2, 4, 8, 16, 32, 60, 60}) {
        world.stage.run(pause - 0.1f);
        EXPECT_TRUE(world.app->GetJabber().IsLoggedOut()) << pause;
        world.stage.run(0.2f);
        ASSERT_TRUE(refused(++expected)) << pause;
    }

    // The player can log in without waiting for the next retry.
    world.app->DoLoginMainApp();
    ASSERT_TRUE(refused(++expected));

    world.server.setLoginHandler([](practice::ClientConnection& player) { player.acceptLogin(); });
    world.app->DoLoginMainApp();
    ASSERT_TRUE(world.waitForEvent("OnLoggedIn"));
    world.app->DoLogoutMainApp(false);
    // The logout runs the same callback, so it counts as one more try. The login that follows
    // succeeds without the long pause, because the successful login before it has ended the series
    // of failures.
    EXPECT_TRUE(world.waitUntil([&] { return tries == expected + 1 && world.app->GetJabber().IsLoggedIn(); }));
}

// The screens show the data of the account. So the game is notified as soon as the account changes, even if the next
// login is delayed.
TEST(MainApp, ReportsAnAccountChangeWithoutWaitingForTheNextLogin) {
    AppWorld world;
    world.app->account().SelectGoogleAccount("anna's id", "token");
    world.server.setLoginHandler([](practice::ClientConnection& player) { player.refuseLogin(); });
    int ends = 0;
    world.recorder.onLoggedOut = [&](bool) {
        world.app->GetJabber().Clear(false);
        // The logout was recorded just before this callback. Clearing the list here leaves the
        // events that follow the last logout.
        world.recorder.events.clear();
        // The first retry has no delay, so the account is changed after the second failure, when
        // the next login has to wait.
        if (++ends == 2) world.app->account().SelectGuestAccount();
        world.app->DoLoginMainApp();
    };
    world.app->DoLoginMainApp();
    ASSERT_TRUE(world.waitUntil([&] { return ends == 2; }));
    EXPECT_TRUE(world.app->GetJabber().IsLoggedOut());
    EXPECT_THAT(world.recorder.events, ElementsAre("OnAccountChanged"));
}

}  // namespace
