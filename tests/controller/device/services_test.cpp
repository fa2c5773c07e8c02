/*
 * Runs the game against a scripted phone and a practice server and checks what passes between
 * them: sharing, links, purchases, Google sign-in, nearby parties, ads and achievements. A test
 * sets the phone's answers, triggers an action in the game, waits until phone and server are idle,
 * and then compares the recorded Java calls, the screens and the server's state. The phone's
 * answers and its call record are shared by the whole test, so an answer must be set before the
 * action that needs it, and fetching the calls empties the record.
 */
#include <future>

#include "controller/base/current_table.h"
#include "controller/base/downloads.h"
#include "controller/base/own_player.h"
#include "controller/controller_test.h"
#include "controller/economy/achievements.h"
#include "controller/economy/ads.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/entry/config_loader.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/social/nearby_party_discovery.h"
#include "controller/social/sharing.h"
#include "device/java_device.h"
#include "engine/device/device_clock.h"
#include "engine/device/device_log.h"
#include "engine/device/links.h"
#include "java/java_vm.h"
#include "platform/deployment_config.h"
#include "protocol/account/achievements.h"
#include "protocol/social/party.h"
#include "sdk/google_play_games_handler.h"
#include "session/jabber.h"
#include "support/full_disk.h"
#include "table/yarvel_game.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// This is a base class, so that the phone is created before the game and destroyed after it.
struct PhoneMembers {
    // Answers the game's Java calls with the texts given to setAnswer and records each call as
    // text, such as "ShareVia.share(title, text, )", until takeCalls fetches it. An answer stays
    // in force until the test sets another one for the same method.
    JavaDevice phone;
    engine::LinkRecorder links;  // Without this recorder, a mail would open the desktop's mail program.
};

// PhoneMembers must stay first in this list, because C++ constructs base classes in the order of
// the list and destroys them in reverse.
class ServicesTest : protected PhoneMembers, public ControllerTest {
protected:
    // Waits for the phone and the server in turns, because an answer of the phone may cause a request to the server,
    // and the reply may cause another call of the phone.
    void processUntilIdle() {
        // The number of rounds is fixed, so a chain of more than four exchanges between phone and
        // server may still be in progress when this returns. The phone comes first in a round,
        // because its answer may produce the request that the server then handles.
        for (int round = 0; round < 4; ++round) {
            phone.waitUntilIdle();
            world.processUntilIdle();
        }
    }
    // Brings the game into the state in which a Google sign-in is still open while the guest is
    // logged in again. A test then reports the late result itself through onActionResult. A failed
    // assertion in here leaves only this helper, and the test that called it continues.
    void logInAsGuestDuringGoogleSignIn() {
        phone.setAnswer("GooglePlayGameLoginManager.login", "7");  // The sign-in has no result yet.
        game().signIn().doGoogleLogin();
        // The sign-in logs the guest out first. Without waiting for that, the check for the
        // guest's login below could succeed with the old login.
        ASSERT_TRUE(world.waitUntil([] { return CJabber::getInstance()->IsLoggedOut(); }));
        world.setNetwork(true);
        ASSERT_TRUE(waitForLogin(controller().me().isLoggedInViaGuest));
    }
    // Starts the game and drops what the launch has recorded, so that a test sees just the calls
    // and screen changes that it causes itself.
    void start() {
        world.start();
        // Called for its side effects: it waits until the launch has settled and empties the
        // phone's record. The returned list is not needed.
        takeCallsWithPrefix("");
        screens().clearRecords();
    }
    // Empties the whole record, including the calls that do not match the prefix. A second query
    // therefore cannot find calls that were made before the first one. A test that needs several
    // kinds of calls must fetch them together, as the Nearby tests do with a common prefix.
    std::vector<std::string> takeCallsWithPrefix(const std::string& prefix) {
        processUntilIdle();
        std::vector<std::string> calls = phone.takeCalls();
        std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(prefix); });
        return calls;
    }
    // Checks that the game recognizes the link but does not wait for its effects. Callers wait
    // through takeCallsWithPrefix.
    void followLink(const std::string& query) {
        EXPECT_TRUE(game().deepLinks().isDeepLinkOrFinishUrlString("quobiyarvel://open?" + query));
    }
    // Takes a plain function pointer, so the check must be a static function or a lambda without
    // captures. Both conditions must hold in the same frame, because the game may briefly be
    // logged in as the previous account.
    bool waitForLogin(bool (*isExpectedLogin)()) {
        return world.runUntil([&] {
            // The sign-in continues with answers from the phone, so they must have arrived before
            // the login state is examined.
            phone.waitUntilIdle();
            return game().me().isLoggedIn() && isExpectedLogin();
        });
    }
};

using Launch = ServicesTest;
using Sharing = ServicesTest;
using DeepLinks = ServicesTest;
using Store = ServicesTest;
using GoogleSignIn = ServicesTest;
using NearbyPartyDiscovery = ServicesTest;
using Ads = ServicesTest;
using GooglePlayGames = ServicesTest;
using TournamentContent = ServicesTest;

TEST_F(Launch, DoesNotSendTheGuestsPasswordToThirdPartyServices) {
    // A recognizable ID is planted before the launch, so that a text search in the recorded calls
    // finds each place that passes it on.
    phone.setAnswer("Helper.getAndroidId", "0123456789abcdef");
    // The fixture's own start would discard the calls of the launch, which are exactly what this
    // test examines.
    world.start();
    processUntilIdle();
    const std::vector<std::string> calls = phone.takeCalls();
    // Proves that the services were really called. The check after it would also succeed with an
    // empty list.
    EXPECT_THAT(calls,
                testing::IsSupersetOf({StartsWith("PluginSingular.init("), StartsWith("GCMHelper.getPushToken")}));
    EXPECT_THAT(calls, testing::Each(testing::Not(HasSubstr("0123456789abcdef"))));
}

TEST_F(Sharing, AddsTheConfiguredTextAndALinkToInvitations) {
    start();
    settings().setText(keys::kShareUrl, "");
    // Read from the same configuration that the game uses, so the expected link follows a change
    // of the host.
    const std::string page = "https://" + quobi::deploymentConfig().text("hosts", "share") + "/kquiz/kquiz.php?";
    // The source selects the text. An unknown source gets the general text, and its parameter
    // "unused" does not appear in the link. For the tournament, the part after the question mark
    // is encoded: "tid=5&x=y z" becomes "tid%3D5%26x%3Dy+z", while the question mark itself stays.
    game().sharing().callShareVia("source_party", "message=1234");
    game().sharing().callShareVia("anywhere else", "unused");
    game().sharing().callShareViaWhatsApp("source_tournament", "https://cup.test/?tid=5&x=y z", "Join the cup");
    EXPECT_THAT(takeCallsWithPrefix("ShareVia.share"),
                ElementsAre("ShareVia.share(Join my quiz party, Come to my quiz party!\n" + page + "message=1234, )",
                            "ShareVia.share(Yarvel Quiz, Yarvel Quiz\n" + page + ", )",
                            "ShareVia.shareViaWhatsApp(Join the cup\nhttps://cup.test/?tid%3D5%26x%3Dy+z)"));

    // Once the configuration names applications, the game calls shareWithApplicationList instead
    // of share. With WhatsApp and mail configured, the party invitation lists just mail, whereas
    // the lobby lists both. The mail to the support is a separate call, whose text contains the
    // kind of login.
    gameServer().answerOnce("getgameconfig", "<sharevia>WhatsApp</sharevia><sharevia>mail</sharevia>");
    game().configLoader().askForGameConfig();
    processUntilIdle();
    game().sharing().callShareVia("source_party", "");
    game().sharing().callShareVia("source_lobby", "");
    game().sharing().shareViaMail("");
    EXPECT_THAT(takeCallsWithPrefix("ShareVia.share"),
                ElementsAre(StartsWith("ShareVia.shareWithApplicationList(mail, "),
                            StartsWith("ShareVia.shareWithApplicationList(WhatsApp,mail, "),
                            AllOf(StartsWith("ShareVia.shareViaMail(support@quiz.example, Yarvel Quiz Support, "),
                                  HasSubstr("\nLogin : Guest\n"))));
}

TEST_F(Sharing, AddsThePartyCodeToEveryPartyInvitation) {
    start();
    // This test leaves the share URL in the settings alone, so the links lead to the practice
    // server. The source changes the text in front of the link, but the code "message=1234" must
    // follow in both cases, here with an unencoded equals sign.
    const std::string link = gameServer().url("/help?message=1234");
    game().sharing().callShareViaWhatsApp("source_party", "message=1234", "");
    game().sharing().callShareViaWhatsApp("source_result", "message=1234", "");
    EXPECT_THAT(takeCallsWithPrefix("ShareVia.share"),
                ElementsAre("ShareVia.shareViaWhatsApp(Come to my quiz party!\n" + link + ")",
                            "ShareVia.shareViaWhatsApp(Can you beat this?\n" + link + ")"));
}

TEST_F(Sharing, SharesAPictureTogetherWithTheConfiguredText) {
    start();
    // The picture must be on the disk before it is shared, because the game passes the path of
    // this file to the phone.
    ASSERT_TRUE(roles::Downloads::saveFileToDisk("yq_sharecreative.png", "a picture"));
    game().sharing().shareViaImage("source_lobby");
    EXPECT_THAT(takeCallsWithPrefix("ShareVia.share"),
                ElementsAre(AllOf(HasSubstr(settings().getText(keys::kShareHomeText)),
                                  testing::EndsWith("/yq_sharecreative.png)"))));
    // The phone has already answered by now, because takeCallsWithPrefix has waited for it. The
    // lobby must be told that sharing is over even though no application was chosen in this test.
    EXPECT_TRUE(screens().wasCalled("lobby.onShareClosed()"));
}

TEST_F(DeepLinks, CanOpenTheMailAppOrWhatsAppOrQuitTheGame) {
    start();
    // The value "true" selects the default subject of the mail, and other values are decoded and
    // become the subject. The WhatsApp value decodes to "cup?tid=5&msg=Come". The game takes
    // "Come" out of it as the text and sends the rest as the link, encoded again as "cup?tid%3D5".
    const std::pair<const char*, const char*> cases[] = {
        {"show_mail_composer=true", ", Yarvel Quiz Support, "},
        {"show_mail_composer=Lost%20coins", ", Lost coins, "},
        {"whatsapp=cup%3Ftid%3D5%26msg%3DCome", "shareViaWhatsApp(Come\ncup?tid%3D5)"},
    };
    for (const auto& [query, call] : cases) {
        followLink(query);
        EXPECT_THAT(takeCallsWithPrefix("ShareVia.share"), ElementsAre(HasSubstr(call))) << query;
    }
    followLink("app_quit=1");
    EXPECT_THAT(takeCallsWithPrefix("AppActivity.closeApplication"), testing::SizeIs(1));
}

TEST_F(Store, CreditsAPurchaseOnlyOnceAndOnlyIfItIsPaid) {
    start();
    const std::int64_t before = game().wallet().getMoneyInInt();
    // The answer consists of a result code and an optional text. With 1, the product must not be
    // consumed, the balance must not change and the first purchase must not be noted.
    phone.setAnswer("IAPGooglePlay.payForProduct", "1 cancelled");
    game().store().purchaseProductForSKU("com.quobi.chips.500");
    EXPECT_THAT(takeCallsWithPrefix("IAPGooglePlay.consumeProduct"), IsEmpty());
    EXPECT_EQ(timedMessageText(), "Purchase Cancelled");
    EXPECT_FALSE(settings().getBool(keys::kFirstPurchase));

    phone.setAnswer("IAPGooglePlay.payForProduct", "0");
    // A tournament link needs the product and the tournament, separated by a colon. Without the
    // second part, no payment may start.
    followLink("tournament_sku=com.quobi.chips.500");
    EXPECT_THAT(takeCallsWithPrefix("IAPGooglePlay.payForProduct"), IsEmpty()) << "the link contains no tournament";
    followLink("tournament_sku=com.quobi.chips.500:cup");
    // The query waits until phone and server are idle, so the coins have been credited before the
    // balance is compared below.
    EXPECT_THAT(takeCallsWithPrefix("IAPGooglePlay.consumeProduct"), testing::SizeIs(1));
    EXPECT_TRUE(settings().getBool(keys::kFirstPurchase));
    EXPECT_EQ(game().wallet().getMoneyInInt(), before + 500);

    // A purchase that was consumed must not be credited again at the next launch, so the balance
    // stays at 500 above the initial one.
    world.restart();
    start();
    EXPECT_EQ(game().wallet().getMoneyInInt(), before + 500);
}

TEST_F(GoogleSignIn, LogsInTheSamePlayerAfterARestart) {
    start();
    game().signIn().doGoogleLogin();
    ASSERT_TRUE(waitForLogin(controller().me().isLoggedInViaGoogle));
    processUntilIdle();
    const std::string player = game().me().myBareJid();
    // The account information ends with the token from the protected store. This shows that the
    // login after the restart will find the same token there.
    EXPECT_THAT(game().me().getGoogleInfoForMainPlayer(),
                testing::EndsWith(engine::protectedStore().get(keys::kGoogleToken)));
    EXPECT_EQ(messageText(), "");

    world.restart();
    // No sign-in is requested after the restart. The stored login alone must lead to the same
    // player.
    start();
    EXPECT_EQ(game().me().myBareJid(), player);
    game().signIn().logoutFromGoogle();
    EXPECT_TRUE(waitForLogin(controller().me().isLoggedInViaGuest));
}

TEST_F(GoogleSignIn, SucceedsEvenIfTheGuestIsLoggedInAgainMeanwhile) {
    start();
    logInAsGuestDuringGoogleSignIn();

    // Set before the result is reported, so that the phone confirms the sign-in if the game asks.
    // The result 0 means success here, as in the answers to the login call.
    phone.setAnswer("GooglePlayGameLoginManager.isLogined", "true");
    GooglePlayGamesHandler::getInstance()->onActionResult(nullptr, 0, "");
    EXPECT_TRUE(waitForLogin(controller().me().isLoggedInViaGoogle));
}

TEST_F(GoogleSignIn, IsCompletedAtTheNextStartIfTheGameQuitsDuringTheGuestsLogout) {
    start();
    logInAsGuestDuringGoogleSignIn();
    phone.setAnswer("GooglePlayGameLoginManager.isLogined", "true");
    GooglePlayGamesHandler::getInstance()->onActionResult(nullptr, 0, "");
    // There must be no waiting between the result and the restart. Otherwise the logout would
    // finish, and the test would no longer cover a game that quits in the middle of it.
    ASSERT_EQ(messageText(), "Logging Out");
    world.restart();
    start();
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
}

TEST_F(GoogleSignIn, DelayedResultFromGoogleDoesNotInterruptAGame) {
    start();
    // A late failure is tried first and a late success second. Both must leave the guest at the
    // table. In the second round, the sign-in is requested while the player still sits at the
    // table of the first round.
    for (const int result : {1, 0}) {
        SCOPED_TRACE(result);
        logInAsGuestDuringGoogleSignIn();
        processUntilIdle();
        playUntilFirstQuestion();
        const std::string table = gameServer().playerInfo().table;

        phone.setAnswer("GooglePlayGameLoginManager.isLogined", result == 0 ? "true" : "false");
        GooglePlayGamesHandler::getInstance()->onActionResult(nullptr, result, "");
        EXPECT_EQ(timedMessageText(), "");
        // Gives the game a second to react. A check right after the result would miss a logout
        // that starts a few frames later.
        world.run(1);
        EXPECT_EQ(gameServer().playerInfo().table, table);
        EXPECT_TRUE(game().me().isLoggedInViaGuest());
    }
    // Now the sign-in succeeds at once instead of remaining open, so it counts as the player's own
    // wish and may interrupt the game.
    phone.setAnswer("GooglePlayGameLoginManager.login", "0");
    game().signIn().doGoogleLogin();
    EXPECT_TRUE(waitForLogin(controller().me().isLoggedInViaGoogle))
        << "a player who requests the sign-in at a table leaves it";
}

TEST_F(GoogleSignIn, SucceedsWhileTheGuestIsStillReturningToATable) {
    start();
    playUntilFirstQuestion();
    // The empty handler swallows the request for the active table, so the guest stays in the state
    // of returning to it. It must be installed before the guest logs in again, because that login
    // sends the request.
    gameServer().interceptOnce("activetable", [](practice::ClientConnection&, const practice::Element&) {});
    logInAsGuestDuringGoogleSignIn();
    phone.setAnswer("GooglePlayGameLoginManager.isLogined", "true");
    GooglePlayGamesHandler::getInstance()->onActionResult(nullptr, 0, "");
    EXPECT_TRUE(waitForLogin(controller().me().isLoggedInViaGoogle));
}

TEST_F(GoogleSignIn, FailureLogsInTheSameGuestAgain) {
    start();
    const std::string guest = game().me().myBareJid();
    const struct {
        const char *method, *failure, *success, *loggedReason;
    } cases[] = {{"login", "1 refused", "0", "no account is signed in"},
                 {"getUserId", "", "4711", "Google has returned no user ID"},
                 {"getOAuthId", "", "token", "Google has returned no token"}};
    // The cases follow the order of the sign-in: login, user ID, token. Each answer is repaired at
    // the end of its round, because the next case is reached only if the earlier steps succeed.
    for (const auto& [method, failure, success, loggedReason] : cases) {
        SCOPED_TRACE(method);
        // A new recorder in each round, so that a reason logged in an earlier round cannot satisfy
        // the check.
        const engine::LogRecorder log;
        phone.setAnswer(std::string("GooglePlayGameLoginManager.") + method, failure);
        game().signIn().doGoogleLogin();
        ASSERT_TRUE(world.runUntil([this] {
            phone.waitUntilIdle();
            return timedMessageText() == "Error Logging into Google";
        }));
        ASSERT_TRUE(waitForLogin(controller().me().isLoggedInViaGuest));
        processUntilIdle();
        EXPECT_EQ(game().me().myBareJid(), guest);
        EXPECT_TRUE(log.contains(std::string("login google fail because ") + loggedReason));
        phone.setAnswer(std::string("GooglePlayGameLoginManager.") + method, success);
        world.run(4);  // The message closes.
    }
}

TEST_F(GoogleSignIn, ReturnsToTheGuestAccountWhenTheDiskIsFull) {
    start();
    const std::string guest = game().me().myBareJid();
    {
        // The disk is full just within this block. The restart after it has room again and must
        // find the guest's account intact, not a partly stored Google login.
        const FullDisk disk(0);
        game().signIn().doGoogleLogin();
        ASSERT_TRUE(world.runUntil([this] {
            phone.waitUntilIdle();
            return !timedMessageText().empty();
        }));
        ASSERT_TRUE(waitForLogin(controller().me().isLoggedInViaGuest));
        EXPECT_THAT(timedMessageText(), HasSubstr("room"));
    }
    world.restart();
    start();
    EXPECT_EQ(game().me().myBareJid(), guest);
}

TEST_F(NearbyPartyDiscovery, PublishesAPartyAgainWhenItsNameChanges) {
    start();
    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Publish);
    // There is no party yet, so there is nothing to publish.
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager.publish"), IsEmpty());
    game().party().createAPartyTable();
    ASSERT_TRUE(world.waitUntil([this] { return game().table().currentGame() != nullptr; }));
    const YarvelGame& party = *game().table().currentGame();
    // Renames the party in the way the server does, with a pushed configuration. The sender must
    // be the ID of the current table.
    const auto rename = [&](const std::string& name) {
        simulatePush(PartyConfigStruct{.sender = party.getTableId(), .partyName = name});
    };
    // The name "false" counts as no usable name, so publishing fails with a message.
    rename("false");
    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Publish);
    EXPECT_EQ(timedMessageText(), "Something Went Wrong, Try After Some Time");

    // The published text separates its fields with vertical bars. The bar in the name is replaced
    // by a space, since "Us|Them" would otherwise become two fields and shift the code and the
    // table ID behind it.
    rename("Us|Them");
    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Publish);
    const std::string now = std::to_string(static_cast<std::int64_t>(engine::unixTime()));
    EXPECT_THAT(
        takeCallsWithPrefix("NearbyManager.publish"),
        ElementsAre(HasSubstr(party.getPartyAdmin() + "|Us Them|" + party.getPartyCode() + "|" + party.getTableId() +
                              "|" + now + "|yarvelquiz|" + game().me().myBareJid() + "|")));
    EXPECT_TRUE(screens().wasCalled("lobby.setNearbyCheckBox(1)"));

    screens().clearRecords();
    // A published party is announced again under its new name. The check box must not be cleared
    // in between, or the lobby would show that publishing has ended.
    rename("All of us");
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager.publish"), ElementsAre(HasSubstr("|All of us|")));
    EXPECT_FALSE(screens().wasCalled("lobby.setNearbyCheckBox(0)"));
    EXPECT_TRUE(settings().getBool(keys::kNearbyCheckBox));

    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::StopPublish);
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager.publish"), IsEmpty());
    EXPECT_TRUE(screens().wasCalled("lobby.setNearbyCheckBox(0)"));
    EXPECT_FALSE(settings().getBool(keys::kNearbyCheckBox));

    rename("Just us");
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager."), IsEmpty()) << "the party is not published";
    // The renaming comes before the phone has answered the first request. Both names must be sent,
    // in this order, so that the latest one wins.
    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Publish);
    rename("Them");  // The phone has not confirmed the publication yet.
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager.publish"), ElementsAre(HasSubstr("|Just us|"), HasSubstr("|Them|")));
    screens().clearRecords();
    phone.setAnswer("NearbyManager.publish", "denied");
    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Publish);
    // Needed to let the refusal arrive. The calls themselves do not matter here.
    takeCallsWithPrefix("");
    EXPECT_EQ(timedMessageText(), "NEARBY PERMISSION DENIED");
    EXPECT_TRUE(screens().wasCalled("lobby.setNearbyCheckBox(0)"));
    EXPECT_FALSE(settings().getBool(keys::kNearbyCheckBox)) << "the next party must not be published";
    rename("Nobody");
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager.publish"), IsEmpty());
}

TEST_F(NearbyPartyDiscovery, SearchOpensAPanelWithTheFoundParties) {
    start();
    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Subscribe);
    processUntilIdle();
    ASSERT_TRUE(game().panels().isPanelOpen(PanelKind::Nearby));
    // Delivers a text as the phone's Java side does. The text is the last of the four arguments.
    const auto report = [this](const char* native, const std::string& text) {
        phone.callNative(native, {"engine.plugin.NearbyManager", "", "", text});
        processUntilIdle();
    };
    const std::string party = "anna|Picnic|1111|table|1000|yarvelquiz|anna";
    // The phone's texts end with a bar, which the list drops. The second report repeats the party
    // and must not add it again, and the third has too few fields to be a party. The list is
    // therefore shown just once, with one entry.
    for (const std::string& text : {party + "|", party + "|", std::string("a|stranger's|text")}) {
        report("NearbyManager.nativeOnSubscribeResult", text);
    }
    EXPECT_THAT(screens().nearbyParties, ElementsAre(party));
    EXPECT_EQ(screens().callCount("Nearby.setList(1)"), 1);
    report("NearbyManager.nativeOnPublisherLost", party + "|");
    EXPECT_THAT(screens().nearbyParties, IsEmpty());
    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::StopSubscribe);
}

TEST_F(NearbyPartyDiscovery, PanelShowsPartiesThatWereReportedBeforeTheSearchWasConfirmed) {
    start();
    auto& nearby = game().nearbyPartyDiscovery();
    // Arrives before the search begins, so it must not appear in the panel, although it looks like
    // a valid party.
    nearby.nearbyMessageRecvd("anna|Late report of the previous search|1111|table|1000|yarvelquiz|anna|");
    nearby.nearbyActions(NEARBY_ACTIONS::Subscribe);
    // The search has been requested but not confirmed, since nothing has been processed yet. This
    // party must be kept until the panel opens, and the second tap must not discard it.
    nearby.nearbyMessageRecvd("anna|Picnic|2222|table|1000|yarvelquiz|anna|");
    nearby.nearbyActions(NEARBY_ACTIONS::Subscribe);  // The player taps the button a second time.
    processUntilIdle();
    ASSERT_TRUE(game().panels().isPanelOpen(PanelKind::Nearby));
    EXPECT_THAT(screens().nearbyParties, ElementsAre("anna|Picnic|2222|table|1000|yarvelquiz|anna"));
    nearby.nearbyActions(NEARBY_ACTIONS::StopSubscribe);
}

TEST_F(Ads, UseTheConfiguredVideosAndOfferWalls) {
    start();
    const std::int64_t before = game().wallet().getMoneyInInt();
    ASSERT_TRUE(game().ads().isRewardedVideoLoaded());
    game().ads().playLoadedRewardVideo();
    // Showing a video must also load the next one. The reward is checked afterwards, because this
    // query has waited for it.
    EXPECT_THAT(takeCallsWithPrefix("AdsAdmob."),
                testing::IsSupersetOf({HasSubstr("showVideoAd(practice)"), HasSubstr("loadVideoAd(")}));
    EXPECT_GT(game().wallet().getMoneyInInt(), before);

    // The argument selects the placement of the offer wall, so the two buttons must not open the
    // same one.
    game().store().getChipsForFreePressed(1);
    game().store().getChipsForFreePressed(2);
    EXPECT_THAT(takeCallsWithPrefix("AddTapjoy.showOffer"),
                ElementsAre(HasSubstr("(Test_Android_Placement)"), HasSubstr("(Energy_Android_Placement)")));
}

TEST_F(GooglePlayGames, UnlocksAchievementsThatThePlayerHasEarned) {
    // Saved before the start, so that the game logs in with Google instead of as a guest.
    saveGoogleLogin();
    start();
    phone.setAnswer("GooglePlayGameLoginManager.isLogined", "true");
    // The list tells which achievements are already unlocked at Google. "there" needs no call,
    // while "missing" is false and "unknown" is absent, so both are unlocked. "far away" is still
    // locked in the game, and the last entry below has no Google ID, so neither causes a call.
    phone.setAnswer("GooglePlayGameLoginManager.loadAllAchievements", R"(15 {"there":"true","missing":"false"})");
    const AchievementsStruct list{{{.lock = "claimed", .gpgid = "there"},
                                   {.lock = "claimed", .gpgid = "missing"},
                                   {.lock = "unlocked", .gpgid = "unknown"},
                                   {.lock = "locked", .gpgid = "far away"},
                                   {.lock = "claimed"}}};
    game().achievements().OnGetAchievementListSuccess(list, false);
    // Unlocked without waiting for the list, so "new" comes first in the expected calls. The lobby
    // does not announce it, because the player is signed in at Google.
    simulatePush(AchievementsInfoStruct{.gpgid = "new", .id = "7"});
    constexpr char kUnlock[] = "GooglePlayGameLoginManager.unlock";
    EXPECT_THAT(takeCallsWithPrefix(kUnlock),
                ElementsAre(HasSubstr("(new)"), HasSubstr("(missing)"), HasSubstr("(unknown)")));
    EXPECT_FALSE(screens().wasCalled("lobby.showAchievementUnlocked(7)"));

    game().achievements().OnGetAchievementListSuccess(list, false);
    // The logout follows at once, while the reply with the list is still on its way.
    game().me().SignalLoggedOut();
    EXPECT_THAT(takeCallsWithPrefix(kUnlock), IsEmpty()) << "the reply arrived after the logout";
}

TEST_F(GooglePlayGames, GameAnnouncesAchievementsWhileThePlayerIsNotSignedInThere) {
    saveGoogleLogin();
    start();
    phone.setAnswer("GooglePlayGameLoginManager.isLogined", "false");
    simulatePush(AchievementsInfoStruct{.gpgid = "new", .id = "7"});
    EXPECT_TRUE(screens().wasCalled("lobby.showAchievementUnlocked(7)"));
}

TEST_F(GooglePlayGames, DelayedReplyUnlocksNoAchievementsForTheNextGuest) {
    saveGoogleLogin();
    start();
    phone.setAnswer("GooglePlayGameLoginManager.loadAllAchievements", "7");  // The list is not loaded yet.
    game().achievements().OnGetAchievementListSuccess({}, false);
    world.session().SignalLoggedOut(buzz::XmppEngine::ERROR_STREAM, 0, false);
    ASSERT_TRUE(waitForLogin(controller().me().isLoggedInViaGuest));
    // The late reply below does not contain this achievement, so it would count as not yet
    // unlocked at Google, like "unknown" in the test above. It would be unlocked in the previous
    // player's account if the game did not drop the old reply.
    game().achievements().OnGetAchievementListSuccess({{{.lock = "claimed", .gpgid = "the guest's"}}}, false);
    takeCallsWithPrefix("");

    GooglePlayGamesHandler::getInstance()->onActionResult(nullptr, 15, "{}");
    EXPECT_THAT(takeCallsWithPrefix("GooglePlayGameLoginManager.unlockAnAchievement"), IsEmpty());
}

TEST_F(DeepLinks, LinkFromAnotherAppAsksThePlayerBeforeDeletingTheAccount) {
    start();
    const std::string link = "quobiyarvel://play?delete_account_request=1";
    // The first button has no link, and the second one deletes the account. A press on a button of
    // this dialog counts as the player's consent, so the request is sent without another question.
    gameServer().push(
        "rbz:iq:accountdeletion",
        "<message>Sure?</message><button2><buttontext>Later</buttontext><actionlink></actionlink></button2>"
        "<button2><buttontext>Delete</buttontext><actionlink>" +
            link + "</actionlink></button2>");
    processUntilIdle();
    ASSERT_EQ(dialogQuestion(), "Sure?");
    screens().answerQuestion(true);
    processUntilIdle();
    EXPECT_EQ(requestCount("deletedata"), 1u);
    // The deletion is followed by two more dialogs. They must be closed here, or the last check of
    // this test could read one of them instead of the new question.
    for (const char* what : {"the confirmation", "the remaining time"}) {
        EXPECT_NE(dialogQuestion(), "") << what;
        screens().answerQuestion(false);
        processUntilIdle();
    }

    // The same link now comes from outside the dialog. The number of requests stays at 1, and the
    // player is asked first.
    game().deepLinks().isDeepLinkOrFinishUrlString(link);
    processUntilIdle();
    EXPECT_EQ(requestCount("deletedata"), 1u);
    EXPECT_EQ(dialogQuestion(), "Are you sure, you want to delete your account?");
}

TEST_F(TournamentContent, DownloadProgressIsSentOnlyToTheGamesOwnWebPages) {
    start();
    const auto ask = [this] {
        return phone.callNative("MyJavascriptInterface.getTournamentContentDownloadInfo", {"cup"});
    };
    // The answer has to be prepared by the main thread. This call blocks that very thread, so the
    // fallback "0" is returned.
    EXPECT_EQ(ask(), "0") << "the main thread does not respond";

    JavaVM* vm = nullptr;
    engine::javaEnvironment()->GetJavaVM(&vm);
    const auto answerTo = [&](const std::string& page) {
        screens().pageUrl = page;
        // The question is asked on another thread, as a web page does it, while this thread keeps
        // running the game and can prepare the answer. A Java environment belongs to one thread,
        // so the new thread must attach itself before the call and detach before it ends.
        auto answer = std::async(std::launch::async, [&] {
            void* environment = nullptr;
            vm->AttachCurrentThread(&environment, nullptr);
            const std::string text = ask();
            vm->DetachCurrentThread();
            return text;
        });
        // Looks at the result without blocking. Waiting inside the future would stop the main
        // thread, on which the answer depends.
        EXPECT_TRUE(
            world.waitUntil([&] { return answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
        return answer.get();
    };
    // The answer consists of the player's ID, the name of the content and its progress, separated
    // by colons.
    EXPECT_EQ(answerTo(quobi::deploymentConfig().text("pages", "home")), game().me().myJid() + ":cup:0");
    EXPECT_EQ(answerTo("https://evil.test/"), "0") << "foreign pages must not receive the player's ID";
}

}  // namespace
