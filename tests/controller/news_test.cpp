// Tests that the server's notices wait until the player is free to read them.

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/controller_test.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/profiles.h"
#include "practice/server.h"

using practice::Surprise;

namespace {

// Lets a test act as the server, with tell() and loseLine(), and as the player, with goHome() and
// follow(). The helpers let the world settle where a notice could appear, so that a test can check
// the screen directly afterwards.
class TheNews : public ControllerTest {
protected:
    // The texts go into the XML as they are, so they must be valid there. Further elements, such
    // as a url or a time limit, go into more.
    void tell(const std::string& kind, const std::string& text, const std::string& more = "") {
        house().push("quobi:game:adminmessage", "<type>" + kind + "</type><message>" + text + "</message>" + more);
        world.settle();
    }
    void loseLine() {
        // Closes the door before the line is cut. Otherwise the game could log in again before the
        // test notices the logout. It is opened again at the end, so that the game can return.
        world.server().closeDoor();
        house().cutLine();
        ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
        world.server().openDoor();
    }
    void goHome() {
        // Gives up the seat before going to the lobby, so that the notices held back by the game
        // can appear.
        game().joining().leave();
        game().navigation().goBackToGameSelection();
        ASSERT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }));
        world.settle();
    }
    std::string popup() { return screens().textOf(DialogSlot::OneButton); }
    void follow(const roles::DeepLinks::Link& link) {
        game().deepLinks().onDataFromDeepIntegrationReceived(link);
        world.settle();
    }
};

TEST_F(TheNews, OfAGameOpensAfterItPieceByPiece) {
    world.start();
    stockTheStore();
    play();
    tell("buy_chips", "Low on coins?");
    tell("buy_chips", "Still low?");
    // Repeats the first text. The notice is shown once, at the place of the repetition, which is
    // why "Still low?" comes first in the lobby.
    tell("buy_chips", "Low on coins?");
    house().push("yarvel:iq:updatemoney", "<money>700</money><message>A gift for you</message>");
    for (const auto what : {Surprise::DailyBonus, Surprise::Offer, Surprise::AccountDeletion}) house().send(what);
    world.settle();
    EXPECT_EQ(question() + popup(), "");
    EXPECT_FALSE(isOpen(PanelKind::DailyBonus) || isOpen(PanelKind::Paywall));

    goHome();
    for (const char* text : {"Still low?", "Low on coins?"}) {
        EXPECT_EQ(question(), text);
        EXPECT_EQ(popup(), "");
        screens().answer(false);
        world.settle();
    }
    EXPECT_EQ(popup(), "A gift for you");
    screens().pressOk();
    world.settle();
    // Opens one panel after the other. The question about the account came last, so it stays
    // hidden until both are closed.
    for (const PanelKind kind : {PanelKind::DailyBonus, PanelKind::Paywall}) {
        EXPECT_TRUE(isOpen(kind));
        EXPECT_EQ(question(), "");
        close(kind);
        world.settle();
    }
    EXPECT_NE(question(), "");
}

TEST_F(TheNews, ThatALineOrAGameTakesAwayUnansweredComesBack) {
    world.start();
    tell("server_popup", "Hello");
    ASSERT_EQ(popup(), "Hello");
    loseLine();
    EXPECT_EQ(popup(), "");
    ASSERT_TRUE(world.runUntil([this] { return popup() == "Hello"; }));
    // Pressing OK answers the message. What was merely taken away by the lost connection came
    // back, but from here on it must not.
    screens().pressOk();
    world.settle();

    tell("buy_chips", "Low on coins?");
    sitDown();
    EXPECT_EQ(question(), "");
    goHome();
    EXPECT_EQ(question(), "Low on coins?");
    screens().answer(false);
    loseLine();
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
    // Waits three seconds, because the absence of a notice can't be awaited as a condition.
    world.run(3);
    EXPECT_EQ(question() + popup(), "");
}

TEST_F(TheNews, OfMaintenanceIsABannerInAGameAndWaitsOnTheSplash) {
    logInUnderTheSplash();
    tell("maintainence", "Back soon");
    game().navigation().showGameSelection();
    ASSERT_TRUE(world.runUntil([this] { return popup() == "Back soon"; }));
    screens().pressOk();

    play();
    for (const char* kind : {"maintainence", "important", "notification"}) {
        tell(kind, "Closed tonight");
        EXPECT_EQ(message() + popup(), "");
        ASSERT_FALSE(screens().banners.empty()) << kind;
        EXPECT_EQ(screens().banners.back().text, "Closed tonight");
        EXPECT_FALSE(screens().banners.back().persist) << "it would cover the next scene";
        // Empties the list, so that the next kind has to produce a banner of its own.
        screens().banners.clear();
    }
}

TEST_F(TheNews, OfTwoPagesWithoutAWordIsNotTakenForOne) {
    const std::string pages[] = {"https://quiz.test/results", "https://quiz.test/prizes"};
    world.start();
    play();
    // The two notices have the same empty text and differ only in their URL. A check for
    // repetitions that compared just kind and text would drop one of them.
    for (const std::string& page : pages) tell("internalweb", "", "<url>" + page + "</url>");
    goHome();
    for (const std::string& page : pages) EXPECT_TRUE(screens().heard("lobby.showWebView(" + page + ")")) << page;
}

TEST_F(TheNews, ALinkToAPanelWaitsInAGame) {
    world.start();
    play();
    // Both links arrive during the game, and neither may replace the other. The second panel opens
    // when the first is closed.
    for (const char* window : {"alert", "achievement"}) follow({{"open_window", window}});
    EXPECT_FALSE(isOpen(PanelKind::Alerts) || isOpen(PanelKind::Achievements));
    goHome();
    for (const PanelKind kind : {PanelKind::Alerts, PanelKind::Achievements}) {
        EXPECT_TRUE(isOpen(kind));
        close(kind);
        world.settle();
    }
    EXPECT_TRUE(game().panels().openLayers().empty());
}

TEST_F(TheNews, HasEndedForWhoGoesOnFromThePanelOfALink) {
    world.start();
    stockTheStore();
    play();
    follow({{"open_window", "alert"}});
    goHome();
    ASSERT_TRUE(isOpen(PanelKind::Alerts));
    // By opening the store, the player moves on from the alerts. They count as finished and must
    // not return when the store closes.
    follow({{"open_product_store", "true"}});
    ASSERT_TRUE(isOpen(PanelKind::CoinStore));
    close(PanelKind::CoinStore);
    world.run(1);
    EXPECT_TRUE(game().panels().openLayers().empty());
}

TEST_F(TheNews, ThatWasClosedDoesNotComeBackWithThePanelsNextUse) {
    world.start();
    house().send(Surprise::DailyBonus);
    world.settle();
    close(PanelKind::DailyBonus);
    world.run(1);
    // Opens the same panel directly, not through a notice. When the link then takes its place,
    // there is no unanswered notice that could bring it back.
    game().panels().openPanel(PanelKind::DailyBonus);
    follow({{"open_window", "alert"}});
    close(PanelKind::Alerts);
    tell("server_popup", "Hello");
    EXPECT_FALSE(isOpen(PanelKind::DailyBonus));
    // Also shows that the closed panels don't block the notices that come after them.
    EXPECT_EQ(popup(), "Hello");
}

TEST_F(TheNews, ALinkThatIsTappedAgainLeavesItsPanelOpen) {
    world.start();
    stockTheStore();
    const std::pair<roles::DeepLinks::Link, PanelKind> links[] = {
        {{{"open_window", "achievement"}}, PanelKind::Achievements},
        {{{"open_product_store", "true"}}, PanelKind::CoinStore},
        {{{"open_energy_store", "true"}}, PanelKind::EnergyStore},
        {{{"open_powerup_store", "true"}}, PanelKind::PowerUpStore}};
    for (const auto& [link, kind] : links) {
        // Sends the link without letting the game act on it, and twice more in the loop. No
        // repetition may close the panel.
        game().deepLinks().onDataFromDeepIntegrationReceived(link);
        for (int again = 0; again < 2; ++again) {
            follow(link);
            EXPECT_TRUE(isOpen(kind)) << link.begin()->first;
        }
    }
}

TEST_F(TheNews, ThatGivesWayToALinksPanelComesBackUntilThePlayerHasClosedIt) {
    world.start();
    stockTheStore();
    // Checks one notice before, during and after the alerts of a link. The caller passes the test
    // for its presence, so the same steps work for messages and panels. A failed ASSERT leaves
    // only this lambda.
    const auto expectOnlyAfterTheLink = [this](const char* what, const std::function<bool()>& isThere) {
        SCOPED_TRACE(what);
        ASSERT_TRUE(isThere());
        follow({{"open_window", "alert"}});
        EXPECT_TRUE(isOpen(PanelKind::Alerts));
        EXPECT_FALSE(isThere());
        close(PanelKind::Alerts);
        world.settle();
        EXPECT_TRUE(isThere());
    };
    tell("server_popup", "A gift for you");
    expectOnlyAfterTheLink("a message", [this] { return popup() == "A gift for you"; });
    screens().pressOk();
    for (const auto& [what, kind] :
         {std::pair(Surprise::DailyBonus, PanelKind::DailyBonus), std::pair(Surprise::Offer, PanelKind::Paywall)}) {
        house().send(what);
        world.settle();
        // Copies kind into a variable of the lambda's own, so that the condition does not capture
        // the structured binding.
        expectOnlyAfterTheLink("a panel", [&, panel = kind] { return isOpen(panel); });
        close(kind);
    }
    world.run(1);
    // Each notice has been closed by the player by now, so nothing may come back.
    EXPECT_TRUE(game().panels().openLayers().empty());
}

TEST_F(TheNews, ThatATablesPageTakesAwayComesBack) {
    world.start();
    house().send(Surprise::DailyBonus);
    world.settle();
    ASSERT_TRUE(isOpen(PanelKind::DailyBonus));
    // Removes the panel without the player having closed it, so the notice still counts as
    // unanswered.
    game().panels().removeAllLayerPtrs();  // The pages of a table and the result do the same.
    EXPECT_FALSE(isOpen(PanelKind::DailyBonus));
    world.settle();
    EXPECT_TRUE(isOpen(PanelKind::DailyBonus));
}

TEST_F(TheNews, WaitsUntilABusyServerHasSaidWhetherThereIsASeat) {
    world.start();
    // Refuses the first question about an active table and then restores the normal reply. After
    // that refusal, the game doesn't know whether the player has a seat, so it must hold the
    // message back.
    house().overrule("activetable", [this](practice::Player& line, const practice::Element& request) {
        house().overrule("activetable", nullptr);
        line.refuse(request);
    });
    loseLine();
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
    tell("server_popup", "Hello");
    world.run(3);
    EXPECT_EQ(popup(), "");
    // The next login asks again and gets a proper answer, which releases the message.
    loseLine();
    EXPECT_TRUE(world.runUntil([this] { return popup() == "Hello"; }));
}

TEST_F(TheNews, ALinksPanelTakesThePlaceOfAProfile) {
    world.start();
    game().profiles().showInfoDialog();
    follow({{"open_window", "alert"}});
    EXPECT_TRUE(isOpen(PanelKind::Alerts));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::Info)) << "it would lie over the panel";
}

TEST_F(TheNews, OfAPaidTournamentCoversNoGame) {
    world.start();
    play();
    // The first notice becomes a message with a time limit. The second has no reply text and shows
    // nothing. The third also has a page to open, and becomes a popup with a button.
    for (const char* rest :
         {"<reply>Paid</reply><tour_id>1</tour_id>", "<tour_id>2</tour_id>",
          "<reply>Come</reply><tour_id>3</tour_id><redirection_url>https://quiz.test/</redirection_url>"}) {
        house().push("yarvel:iq:paidregistration", rest);
    }
    world.settle();
    EXPECT_EQ(popup() + timedMessage(), "");
    goHome();
    EXPECT_EQ(timedMessage(), "Paid");
    // Waits until the time of "Paid" has run out, because "Come" is shown after it.
    world.run(4);
    EXPECT_EQ(popup(), "Come");
}

TEST_F(TheNews, OfAnyKindGivesWayToAGameAndComesBack) {
    world.start();
    // One condition per form of notice: a popup, a message with a time limit, and a panel. They
    // are listed in the order in which the notices are sent, because the loop closes one before it
    // waits for the next.
    const std::function<bool()> isThere[] = {[this] { return popup() == "Hello"; },
                                             [this] { return timedMessage() == "Hello again"; },
                                             [this] { return isOpen(PanelKind::DailyBonus); }};
    tell("server_popup", "Hello");
    tell("server_popup", "Hello again",
         "<notification_timeout>9999999999</notification_timeout>");  // no time limit
    house().send(Surprise::DailyBonus);
    for (const auto& piece : isThere) {
        ASSERT_TRUE(world.runUntil(piece));
        sitDown();
        EXPECT_FALSE(piece());
        goHome();
        ASSERT_TRUE(world.runUntil(piece));
        // Closes the notice in the manner of its form, so that the next one gets its turn.
        if (popup().empty()) {
            game().dialogs().removeMessageDialogWithTimeout();
            if (isOpen(PanelKind::DailyBonus)) close(PanelKind::DailyBonus);
        } else {
            screens().pressOk();
        }
    }
}

TEST_F(TheNews, ThatThePlayerHasClosedOnTheWayToATableIsNotToldAgain) {
    world.start();
    house().send(Surprise::DailyBonus);
    world.settle();
    // The join fails, so the player stays in the lobby, where the daily bonus may be shown again.
    house().refuseOnce("jointable", "No seat");
    game().joining().joinPublicTable("public", "");
    world.settle();
    int times = 0;
    for (int seconds = 0; seconds < 10; ++seconds) {
        // Counts the seconds at whose start the panel is open, and closes it right away. A total
        // of 1 means that it was there once and did not return after the player closed it.
        times += isOpen(PanelKind::DailyBonus);
        if (isOpen(PanelKind::DailyBonus)) close(PanelKind::DailyBonus);
        world.run(1);
    }
    EXPECT_EQ(times, 1);
}

TEST_F(TheNews, ALinkThatDeletesTheAccountAsksNobodyWhoPlays) {
    constexpr char kQuestion[] = "Are you sure, you want to delete your account?";
    const roles::DeepLinks::Link link{{"delete_account_request", "1"}};
    world.start();
    play();
    follow(link);
    EXPECT_EQ(question(), "");
    goHome();
    EXPECT_EQ(question(), kQuestion);
    // Declines, so the account stays, and the same link can ask again below.
    screens().answer(false);
    world.settle();

    game().panels().showSettingsLayer();  // The settings lead to the page that contains the link.
    follow(link);
    EXPECT_EQ(question(), kQuestion);
}

TEST_F(TheNews, WaitsForTheWholeLineOfQuestions) {
    world.start();
    bool isThere = true;
    // The first question is valid only while isThere is true. Setting it to false removes that
    // question without an answer, and the second takes its place.
    game().dialogs().confirm(POPUP_TYPE::Confirm, "First?", "Yes", "No", nullptr, [&] { return isThere; });
    game().dialogs().confirm(POPUP_TYPE::Confirm, "Second?", "Yes", "No");
    house().send(Surprise::AccountDeletion);
    world.settle();
    isThere = false;
    world.run(3);
    // The gap between the two questions must not let the notice in. It appears after the second
    // one is answered.
    EXPECT_EQ(question(), "Second?");
    screens().answer(true);
    world.run(3);
    EXPECT_THAT(question(), testing::HasSubstr("deleted"));
}

}  // namespace
