// Tests links into the game, and the deletion of an account, which a link requests.

#include "engine/device/links.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/entry/account_deletion.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "platform/deployment.h"
#include "platform/web/web_address.h"
#include "written_table.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Link = roles::DeepLinks::Link;

class Links : public ControllerTest {
protected:
    void follow(const Link& link) {
        game().deepLinks().onDataFromDeepIntegrationReceived(link);
        world.settle();
    }
    // Opens the lobby, and processes the saved links twice. The second time must have no effect.
    void goOnToTheLobby() {
        game().navigation().showGameSelection();
        world.settle();
        game().deepLinks().processDeeplinksIfAny();
        world.settle();
    }

    const engine::LinkRecorder browser;
};

struct Opening {
    const char* name;
    Link link;
    std::string call;  // the call of a fake screen that the link must cause
};

void PrintTo(const Opening& opening, std::ostream* out) { *out << opening.name; }

class Openings : public Links, public testing::WithParamInterface<Opening> {};

TEST_P(Openings, AreFollowedAtOnceAfterTheLogin) {
    world.start();
    stockTheStore();
    follow(GetParam().link);
    EXPECT_EQ(screens().count(GetParam().call), 1) << testing::PrintToString(screens().calls);
}

TEST_P(Openings, WaitForTheLobbyBeforeItAndAreFollowedOnce) {
    game().deepLinks().onDataFromDeepIntegrationReceived(GetParam().link);
    logInUnderTheSplash();
    game().deepLinks().processDeeplinksIfAny();
    world.settle();
    EXPECT_FALSE(screens().heard(GetParam().call));

    goOnToTheLobby();
    EXPECT_EQ(screens().count(GetParam().call), 1) << testing::PrintToString(screens().calls);
}

TEST_P(Openings, AreNotLostWithTheSplash) {
    logInUnderTheSplash();
    follow(GetParam().link);
    EXPECT_FALSE(screens().heard(GetParam().call));
    EXPECT_TRUE(game().screen().runningSplash());

    goOnToTheLobby();
    EXPECT_EQ(screens().count(GetParam().call), 1) << testing::PrintToString(screens().calls);
}

TEST_P(Openings, AreFollowedOnceHoweverOftenTheyAreTappedDuringTheSplash) {
    game().deepLinks().onDataFromDeepIntegrationReceived(GetParam().link);
    logInUnderTheSplash();
    follow(GetParam().link);
    follow(GetParam().link);

    goOnToTheLobby();
    EXPECT_EQ(screens().count(GetParam().call), 1) << testing::PrintToString(screens().calls);
}

TEST_P(Openings, OutlastALineThatIsCutDuringTheSplash) {
    logInUnderTheSplash();
    follow(GetParam().link);
    game().me().SignalLoggedOut();
    stockTheStore();

    goOnToTheLobby();
    EXPECT_EQ(screens().count(GetParam().call), 1) << testing::PrintToString(screens().calls);
}

INSTANTIATE_TEST_SUITE_P(
    Links, Openings,
    testing::Values(
        Opening{"Party", {{"message", "1111"}, {"join_table", "1"}}, "dialog.setMessage(Joining party . . .)"},
        Opening{"Table", {{"join_table", "1"}, {"create_party", "1"}}, "dialog.setMessage(Searching for game)"},
        Opening{"NewParty", {{"create_party", "1"}}, "party.enter()"},
        Opening{"Coins", {{"open_product_store", "1"}}, "CoinStore.setProductList()"},
        Opening{"Energy", {{"open_energy_store", "1"}}, "EnergyStore.setProductList()"},
        Opening{"PowerUps", {{"open_powerup_store", "1"}}, "PowerUpStore.setProductList()"},
        Opening{"Purchase", {{"coin_sku", "chips_1"}}, "dialog.setMessage(Processing Your Request)"},
        Opening{"Login", {{"logintype", "google"}}, "login.showLoginPopupButtons(0, )"},
        Opening{"Page", {{"openweb", "internal"}, {"url", "https://quiz.test/a"}}, "openWebView(https://quiz.test/a)"},
        Opening{"Leaderboard",
                {{"open_window", "leaderboard"}},
                "login.showLoginPopupButtons(1, Login to get Leaderboard)"},
        Opening{"Achievements", {{"open_window", "achievement"}}, "Achievements.setList()"}),
    testing::PrintToStringParamName());

TEST_F(Links, APartyLinkOutlastsTheProgramAndSeatsThePlayerOnce) {
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    world.restart();
    world.start();
    ASSERT_NE(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().table().currentGame()->getPartyCode(), "1111");

    follow({{"message", "1111"}, {"create_party", "1"}, {"open_product_store", "1"}});
    EXPECT_EQ(asked("jointable"), 1u);
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::CoinStore));
}

TEST_F(Links, WhatIsNeverParkedOutlastsTheSplashAndIsDoneOnce) {
    logInUnderTheSplash();
    house().answerOnce("deletedata", "<message1>Noted</message1>");
    const Link link{{"delete_account_request", "1"}, {"tournament", "start:open"}};
    game().deepLinks().onDataFromDeepIntegrationReceived(link);
    follow(link);
    EXPECT_EQ(asked("deletedata") + asked("jointable"), 0u);

    goOnToTheLobby();
    EXPECT_EQ(asked("jointable"), 1u);
    game().joining().leave();
    game().navigation().goBackToGameSelection();
    world.settle();
    EXPECT_EQ(question(), "Are you sure, you want to delete your account?");
    screens().answer(true);
    world.settle();
    EXPECT_EQ(asked("deletedata"), 1u);
    EXPECT_EQ(question(), "Noted");
}

TEST_F(Links, ADeletionThatWaitsForTheLobbyEndsWithItsAccount) {
    logInUnderTheSplash();
    follow({{"delete_account_request", "1"}});
    game().me().SignalAccountChanged();
    goOnToTheLobby();
    EXPECT_EQ(question(), "");
}

TEST_F(Links, ToAPartyEndsWithTheAccountOnlyIfThePlayerLeavesIt) {
    for (const bool isRefused : {false, true}) {
        SCOPED_TRACE(isRefused ? "the server refuses it" : "the player leaves it");
        beGooglePlayer();
        world.server().onLogin([isRefused](practice::Player& line) {
            isRefused&& line.login().domain.starts_with("google") ? line.refuseLogin() : line.acceptLogin();
        });
        world.restart();
        if (isRefused) follow({{"message", "1111"}});
        ASSERT_TRUE(world.runUntil([this] { return game().screen().runningLobby() && game().me().isLoggedIn(); }, 20));
        if (!isRefused) {
            settings().setText(keys::kParkedPartyCode, "1111");
            game().signIn().logoutFromGoogle();
        }
        ASSERT_TRUE(
            world.runUntil([this] { return game().me().isLoggedIn() && game().me().isLoggedInViaGuest(); }, 20));
        world.run(3);
        EXPECT_EQ(game().table().currentGame() != nullptr, isRefused);
    }
}

TEST_F(Links, ToAPartyOutlastsASignInThatFails) {
    world.start();
    house().cutLine();
    ASSERT_TRUE(world.until([this] { return !game().me().isLoggedIn(); }));
    follow({{"message", "1111"}});
    game().signIn().doGoogleLogin();
    game().signIn().socialLoginDone(false);
    EXPECT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }, 20));
}

TEST_F(Links, ANewLinkTakesThePlaceOfAParkedJoin) {
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    game().deepLinks().onDataFromDeepIntegrationReceived({{"open_window", "alert"}});
    world.start();
    EXPECT_EQ(asked("jointable"), 0u);
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Alerts));
}

TEST_F(Links, AJoinFromAGameIsNotRepeatedByTheNextLobby) {
    world.start();
    play();
    follow({{"message", "1111"}});
    world.run(2);
    game().navigation().goBackToGameSelection();
    game().deepLinks().processDeeplinksIfAny();
    world.run(2);
    EXPECT_NE(game().screen().runningLobby(), nullptr);
    EXPECT_EQ(asked("jointable"), 2u);
}

TEST_F(Links, WithoutAPartysCodeTakeNobodyFromTheirParty) {
    world.start();
    game().party().createAPartyTable();
    world.settle();
    const std::string table = game().table().currentTableId();
    ASSERT_NE(table, "");
    follow({{"message", ""}});
    EXPECT_TRUE(game().table().isCurrentTable(table));
    EXPECT_EQ(asked("jointable"), 1u);
}

// The order matters, because the last dialog covers the others.
TEST_F(Links, AreCarriedOutInOneOrderWhenTheyHaveWaited) {
    game().deepLinks().onDataFromDeepIntegrationReceived({{"open_window", "leaderboard"},
                                                          {"openweb", "internal"},
                                                          {"url", "https://quiz.test/a"},
                                                          {"logintype", "google"}});
    world.start();
    std::vector<std::string> opened;
    for (const std::string& call : screens().calls) {
        if (call.starts_with("login.show") || call.starts_with("openWebView")) opened.push_back(call);
    }
    EXPECT_THAT(opened, ElementsAre("login.showLoginPopupButtons(0, )", "openWebView(https://quiz.test/a)",
                                    "login.showLoginPopupButtons(1, Login to get Leaderboard)"));
}

TEST_F(Links, ATournamentLinkLeavesTheTableForIt) {
    world.start();
    sitDown();
    follow({{"tournament", "watch:cup"}});
    EXPECT_EQ(asked("leavetable"), 0u);
    follow({{"tournament", "start:cup"}});
    EXPECT_EQ(asked("leavetable"), 1u);
    const practice::Element join = house().heard("jointable").back()["query"];
    EXPECT_EQ(join["type"].text, "tournament");
    EXPECT_EQ(join["game_id"].text, "cup");
}

TEST_F(Links, OnlyAddressesOfTheWebAndTheStoreAreOpened) {
    world.start();
    screens().forget();
    for (const char* url :
         {"javascript:alert(1)", "file:///data/secrets", "intent://x", "content://contacts", "http"}) {
        follow({{"openweb", "internal"}, {"url", url}});
        follow({{"openweb", "external"}, {"url", url}});
    }
    follow({{"openweb", "internal"}, {"url", "market://details?id=quiz"}});
    EXPECT_THAT(screens().calls, IsEmpty());

    follow({{"openweb", "external"}, {"url", "market://details?id=quiz"}});
    follow({{"openweb", "external"}, {"url", "HTTPS://quiz.test"}});
    EXPECT_THAT(browser.opened(), ElementsAre("market://details?id=quiz", "HTTPS://quiz.test"));
}

TEST_F(Links, OnlyTheGamesOwnPageOfATournamentIsToldWhoPlays) {
    world.start();
    screens().forget();
    const std::string home = quobi::deployment().text("pages", "home");
    for (const std::string& url :
         {home + "?tid=1", home + "?tid=1&uid=2", home, std::string("https://evil.test/?tid=1")})
        follow({{"openweb", "internal"}, {"url", url}});
    EXPECT_THAT(screens().calls, ElementsAre("openWebView(" + home + "?tid=1&uid=" + game().me().myJid() + ")",
                                             "openWebView(" + home + "?tid=1&uid=2)", "openWebView(" + home + ")",
                                             "openWebView(https://evil.test/?tid=1)"));
}

TEST_F(Links, APageIsClosedByItsLastAddressOrByALinkIntoTheGame) {
    world.start();
    EXPECT_TRUE(game().deepLinks().isDeepLinkOrFinishUrlString(quobi::finishAddress() + "?done"));
    EXPECT_TRUE(game().deepLinks().isDeepLinkOrFinishUrlString("quobiyarvel://open"));
    EXPECT_FALSE(game().deepLinks().isDeepLinkOrFinishUrlString("https://quiz.test/help"));
}

TEST(DeletionTime, IsWrittenInDaysHoursMinutesAndSeconds) {
    for (const auto& [milliseconds, text] :
         std::initializer_list<std::pair<double, const char*>>{{-5000, "00h 00m 00s"},
                                                               {3'725'999, "01h 02m 05s"},
                                                               {86'400'000, "01d 00h 00m 00s"},
                                                               {172'799'999, "01d 23h 59m 59s"},
                                                               {200'000'000, "2d 07h 33m 20s"}}) {
        EXPECT_EQ(roles::AccountDeletion::humanReadableTimeFromMillisecond(milliseconds), text);
    }
}

// Only Java can parse the URL of a link. So in these tests, the link of a button consists only of the key.
class Deletion : public WrittenTable {
protected:
    void SetUp() override {
        WrittenTable::SetUp();
        game().accountDeletion().followButtonLinksWith([this](const std::string& key) { follow(key); });
    }
    void follow(const std::string& key) { game().deepLinks().onDataFromDeepIntegrationReceived({{key, "true"}}); }
    static std::string button(const std::string& kind, const std::string& text, const std::string& link) {
        return tag(kind, tag("buttontext", text) + tag("actionlink", link));
    }
    static std::string noticeButtons() {
        return button("button2", "Later", "") + button("button2", "Keep", "delete_account_request_cancel");
    }
    void pushNotice(const std::string& seconds = "3725") {
        say("rbz:iq:accountdeletion", tag("message", "Gone in time.") + tag("time", seconds) + noticeButtons());
    }
    void visitTheLobbyAnew() {
        describe("public", "ask_question");
        ASSERT_TRUE(game().screen().runningPlay());
        EXPECT_EQ(question(), "");
        game().joining().leave();
        game().navigation().goBackToGameSelection();
        ASSERT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }));
        world.settle();
    }
};

TEST_F(Deletion, IsAskedForAndWithdrawn) {
    house().answerOnce("deletedata", tag("message1", "Noted") + tag("message2", "Gone in time.") + tag("time", "60") +
                                         button("button1", "Close", "") + button("button1", "Quit", "") +
                                         noticeButtons());
    follow("delete_account_request");
    screens().answer(false);
    EXPECT_EQ(message(), "") << "a link alone deletes nothing";
    follow("delete_account_request");
    screens().answer(true);
    EXPECT_EQ(message(), "Processing...");
    EXPECT_EQ(lastAsked("rbz:iq:deletedata")["reject"].text, "false");
    EXPECT_EQ(question(), "Noted");
    EXPECT_EQ(screens().buttons(), "Quit|Close");

    screens().answer(false);
    EXPECT_EQ(question(), "Gone in 00h 01m 00s.");
    EXPECT_EQ(screens().buttons(), "Keep|Later");

    house().answerOnce("deletedata", tag("reject", "true") + tag("message1", "Welcome back"));
    screens().answer(true);
    EXPECT_EQ(lastAsked("rbz:iq:deletedata")["reject"].text, "true");
    world.run(2);
    EXPECT_EQ(question(), "Welcome back");
    EXPECT_EQ(message(), "");
}

TEST_F(Deletion, CountsDownInItsOwnDialogOnly) {
    pushNotice("2");
    world.run(5);
    EXPECT_EQ(question(), "Gone in 00h 00m 00s.");

    pushNotice();
    world.run(1.1f);
    EXPECT_EQ(question(), "Gone in 01h 02m 04s.");
    game().dialogs().confirm(POPUP_TYPE::Confirm, "Fine?", "Yes", "No");
    screens().answer(false);
    world.run(2);
    EXPECT_EQ(question(), "Fine?");
}

TEST_F(Deletion, ComesBackWithEachLobbyUntilItIsAnsweredOrWithdrawn) {
    pushNotice();
    visitTheLobbyAnew();
    screens().answer(false);
    visitTheLobbyAnew();
    EXPECT_EQ(question(), "");

    pushNotice();
    house().refuseOnce("deletedata", "");
    screens().answer(true);
    world.settle();
    EXPECT_EQ(question(), "Please try again later");
    screens().answer(true);
    world.settle();
    visitTheLobbyAnew();

    house().answerOnce("deletedata", tag("reject", "true"));
    screens().answer(true);
    world.settle();
    EXPECT_EQ(question(), "");
    visitTheLobbyAnew();
    EXPECT_EQ(question(), "");
}

TEST_F(Deletion, ComesBackWhenTheLineHasLostTheWishToStay) {
    pushNotice();
    house().overrule("deletedata", [](practice::Player&, const practice::Element&) {});
    screens().answer(true);
    world.settle();
    EXPECT_EQ(question(), "") << "while the server is being asked";
    house().cutLine();
    EXPECT_TRUE(world.runUntil([this] { return screens().buttons() == "Keep|Later"; }, 60));
}

TEST_F(Deletion, TheServersAnswerWaitsUntilThePlayerIsHome) {
    const std::pair<const char*, std::string> answers[] = {
        {"delete_account_request", tag("message1", "Noted")},
        {"delete_account_request_cancel", tag("message1", "Welcome back") + tag("reject", "true")}};
    for (const auto& [link, answer] : answers) {
        practice::Element request;
        house().overrule("deletedata", [&](practice::Player&, const practice::Element& asked) { request = asked; });
        follow(link);
        if (!question().empty()) screens().answer(true);
        world.settle();
        ASSERT_EQ(message(), "Processing...");
        describe("party");  // A banner may have led the player to this table.
        line->answer(request, query("rbz:iq:deletedata", answer));
        world.settle();
        EXPECT_EQ(message() + question(), "");

        game().joining().leave();
        game().navigation().goBackToGameSelection();
        world.run(0.1f);  // The game shows each notice in its own frame.
        EXPECT_THAT(answer, testing::HasSubstr(tag("message1", question())));
        screens().answer(true);
        world.settle();
    }
}

TEST_F(Deletion, AWithdrawnOneIsNoLongerAskedAbout) {
    practice::Element request;
    house().overrule("deletedata", [&](practice::Player&, const practice::Element& asked) { request = asked; });
    follow("delete_account_request");
    screens().answer(true);
    world.settle();
    describe("party");
    line->answer(request, query("rbz:iq:deletedata", tag("message1", "Noted") + tag("message2", "Gone in time.") +
                                                         tag("time", "60") + button("button1", "Close", "") +
                                                         button("button1", "Delete", "delete_account_request") +
                                                         noticeButtons()));
    world.settle();
    house().answerOnce("deletedata", tag("reject", "true") + tag("message1", "Welcome back"));
    follow("delete_account_request_cancel");
    world.settle();
    game().joining().leave();
    game().navigation().goBackToGameSelection();
    world.run(1);
    EXPECT_EQ(question(), "Welcome back");
}

TEST_F(Deletion, ANoticeThatNamesNoButtonsIsClosedByTheOneThatIsShown) {
    say("rbz:iq:accountdeletion", tag("message", "Gone soon."));
    EXPECT_EQ(question(), "Gone soon.");
    screens().answer(true);
    EXPECT_EQ(question(), "");
    visitTheLobbyAnew();
    EXPECT_EQ(question(), "");
}

TEST_F(Deletion, ItsNoticeWaitsForOtherDialogs) {
    game().party().joinPartyDialog();
    pushNotice();
    EXPECT_EQ(question(), "");
    EXPECT_NE(game().dialogs().findDialog(DialogSlot::Party), nullptr);
    game().dialogs().removePartyDialog();
    world.settle();
    EXPECT_NE(question(), "");
}

}  // namespace
