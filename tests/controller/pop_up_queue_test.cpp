// Tests that pop-ups which the player has not requested open only while the player is free.

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/controller_test.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/profiles.h"
#include "practice/server.h"

using practice::ServerEvent;

namespace {

// There is no SetUp that starts the world, because one test has to log in during the splash
// screen. The helpers wait until the game has settled, so a test can check the screen right after
// calling them.
class PopUpQueue : public ControllerTest {
protected:
    // The text and `more` go into the XML as they are, so callers must pass valid XML. `more`
    // holds further elements that follow the message.
    void pushAdminMessage(const std::string& kind, const std::string& text, const std::string& more = "") {
        gameServer().push("quobi:game:adminmessage", "<type>" + kind + "</type><message>" + text + "</message>" + more);
        world.processUntilIdle();
    }
    void loseConnection() {
        // Connections are refused before the disconnect. Otherwise the game could log in again
        // before the wait below sees it logged out. They are accepted again only at the end, after
        // which the game reconnects by itself.
        world.xmppServer().refuseConnections();
        gameServer().disconnect();
        // A failed ASSERT leaves only this helper, not the test that called it, and the server
        // would then go on refusing connections.
        ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
        world.processUntilIdle();  // The XMPP thread ends the login before the main thread is notified.
        world.xmppServer().acceptConnections();
    }
    void returnToLobby() {
        // The seat is given up before the scene changes. The lobby takes time to appear, and the
        // final idle run gives waiting pop-ups the chance to open in it.
        game().seatManager().leaveShownTableIfAny();
        game().navigation().goBackToGameSelection();
        ASSERT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }));
        world.processUntilIdle();
    }
    // Empty when no dialog with a single button is open, which is how the tests check that nothing
    // is shown.
    std::string acknowledgeText() { return screens().dialogText(DialogSlot::OneButton); }
    void followLink(const roles::DeepLinks::Link& link) {
        game().deepLinks().onDataFromDeepIntegrationReceived(link);
        world.processUntilIdle();
    }
};

TEST_F(PopUpQueue, OpensWaitingPopUpsOneByOneAfterAGame) {
    world.start();
    addStoreProducts();
    playUntilFirstQuestion();
    pushAdminMessage("buy_chips", "Low on coins?");
    pushAdminMessage("buy_chips", "Still low?");
    // A repeated message is not shown twice but moves behind the others. The order sent is Low,
    // Still, Low, and the lobby shows "Still low?" and then "Low on coins?".
    pushAdminMessage("buy_chips", "Low on coins?");
    gameServer().push("yarvel:iq:updatemoney", "<money>700</money><message>A gift for you</message>");
    for (const auto what : {ServerEvent::DailyBonus, ServerEvent::SpecialOffer, ServerEvent::AccountDeletion})
        gameServer().triggerEvent(what);
    world.processUntilIdle();
    EXPECT_EQ(dialogQuestion() + acknowledgeText(), "");
    EXPECT_FALSE(isPanelOpen(PanelKind::DailyBonus) || isPanelOpen(PanelKind::Paywall));

    returnToLobby();
    for (const char* text : {"Still low?", "Low on coins?"}) {
        EXPECT_EQ(dialogQuestion(), text);
        // The gift message is already waiting, but it must not open next to a question.
        EXPECT_EQ(acknowledgeText(), "");
        screens().answerQuestion(false);
        world.processUntilIdle();
    }
    EXPECT_EQ(acknowledgeText(), "A gift for you");
    screens().pressOk();
    world.processUntilIdle();
    for (const PanelKind kind : {PanelKind::DailyBonus, PanelKind::Paywall}) {
        EXPECT_TRUE(isPanelOpen(kind));
        // The question about the deleted account waits behind both panels and may not cover them.
        // It is the last pop-up left, so the final check only asks for some question.
        EXPECT_EQ(dialogQuestion(), "");
        closePanel(kind);
        world.processUntilIdle();
    }
    EXPECT_NE(dialogQuestion(), "");
}

TEST_F(PopUpQueue, ShowsUnansweredPopUpsAgainAfterAGameOrALostConnection) {
    world.start();
    pushAdminMessage("server_popup", "Hello");
    ASSERT_EQ(acknowledgeText(), "Hello");
    loseConnection();
    // The message disappears with the connection. It comes back after the new login although the
    // server does not send it again, because nobody pressed OK.
    EXPECT_EQ(acknowledgeText(), "");
    ASSERT_TRUE(world.runUntil([this] { return acknowledgeText() == "Hello"; }));
    screens().pressOk();
    world.processUntilIdle();

    pushAdminMessage("buy_chips", "Low on coins?");
    joinPublicTable();
    // Taking a seat hides the question without answering it, so it has to return in the lobby.
    EXPECT_EQ(dialogQuestion(), "");
    returnToLobby();
    EXPECT_EQ(dialogQuestion(), "Low on coins?");
    screens().answerQuestion(false);
    loseConnection();
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
    // Both pop-ups have now been answered. Three seconds after the new login give one that was
    // wrongly kept time to show up.
    world.run(3);
    EXPECT_EQ(dialogQuestion() + acknowledgeText(), "");
}

TEST_F(PopUpQueue, MaintenanceMessageAppearsAsABannerDuringAGame) {
    logInDuringSplash();
    // The message arrives before there is a lobby and must wait for it instead of getting lost.
    pushAdminMessage("maintainence", "Back soon");
    game().navigation().showGameSelection();
    ASSERT_TRUE(world.runUntil([this] { return acknowledgeText() == "Back soon"; }));
    screens().pressOk();

    playUntilFirstQuestion();
    for (const char* kind : {"maintainence", "important", "notification"}) {
        pushAdminMessage(kind, "Closed tonight");
        EXPECT_EQ(messageText() + acknowledgeText(), "");
        ASSERT_FALSE(screens().banners.empty()) << kind;
        EXPECT_EQ(screens().banners.back().text, "Closed tonight");
        EXPECT_FALSE(screens().banners.back().persist) << "a permanent banner would cover the next scene";
        // Without this, the banner of the previous kind would satisfy the checks of the next
        // round.
        screens().banners.clear();
    }
}

TEST_F(PopUpQueue, OpensEveryWaitingWebPageEvenWithoutAText) {
    const std::string pages[] = {"https://quiz.test/results", "https://quiz.test/prizes"};
    world.start();
    playUntilFirstQuestion();
    // Both messages have an empty text and differ only in their page. If messages were compared by
    // text alone, the second would count as a repeat of the first and its page would never open.
    for (const std::string& page : pages) pushAdminMessage("internalweb", "", "<url>" + page + "</url>");
    returnToLobby();
    for (const std::string& page : pages) EXPECT_TRUE(screens().wasCalled("lobby.showWebView(" + page + ")")) << page;
}

TEST_F(PopUpQueue, PanelRequestedByALinkOpensAfterTheRunningGame) {
    world.start();
    playUntilFirstQuestion();
    // Both links arrive during the game. Later, closing the first panel lets the second one open.
    for (const char* window : {"alert", "achievement"}) followLink({{"open_window", window}});
    EXPECT_FALSE(isPanelOpen(PanelKind::Alerts) || isPanelOpen(PanelKind::Achievements));
    returnToLobby();
    for (const PanelKind kind : {PanelKind::Alerts, PanelKind::Achievements}) {
        EXPECT_TRUE(isPanelOpen(kind));
        closePanel(kind);
        world.processUntilIdle();
    }
    EXPECT_TRUE(game().panels().getOpenLayers().empty());
}

TEST_F(PopUpQueue, DoesNotReopenAPanelThatThePlayerReplacedWithAnother) {
    world.start();
    addStoreProducts();
    playUntilFirstQuestion();
    followLink({{"open_window", "alert"}});
    returnToLobby();
    ASSERT_TRUE(isPanelOpen(PanelKind::Alerts));
    // The player's second link replaces a panel that also came from a link, so the first is
    // dropped for good. A pop-up sent by the server would return instead, as
    // ReopensAPopUpAfterAPanelOpenedByALinkCloses shows.
    followLink({{"open_product_store", "true"}});
    ASSERT_TRUE(isPanelOpen(PanelKind::CoinStore));
    closePanel(PanelKind::CoinStore);
    world.run(1);
    EXPECT_TRUE(game().panels().getOpenLayers().empty());
}

TEST_F(PopUpQueue, DoesNotReopenAPanelThatThePlayerClosed) {
    world.start();
    gameServer().triggerEvent(ServerEvent::DailyBonus);
    world.processUntilIdle();
    closePanel(PanelKind::DailyBonus);
    world.run(1);
    // The panel has the same kind as the closed pop-up but was opened directly. When the link
    // replaces it, it must not be taken for an unfinished pop-up and come back. The message at the
    // end shows that the queue still works.
    game().panels().openPanel(PanelKind::DailyBonus);
    followLink({{"open_window", "alert"}});
    closePanel(PanelKind::Alerts);
    pushAdminMessage("server_popup", "Hello");
    EXPECT_FALSE(isPanelOpen(PanelKind::DailyBonus));
    EXPECT_EQ(acknowledgeText(), "Hello");
}

TEST_F(PopUpQueue, TappingALinkAgainDoesNotCloseThePanelThatItOpened) {
    world.start();
    addStoreProducts();
    const std::pair<roles::DeepLinks::Link, PanelKind> links[] = {
        {{{"open_window", "achievement"}}, PanelKind::Achievements},
        {{{"open_product_store", "true"}}, PanelKind::CoinStore},
        {{{"open_energy_store", "true"}}, PanelKind::EnergyStore},
        {{{"open_powerup_store", "true"}}, PanelKind::PowerUpStore}};
    for (const auto& [link, kind] : links) {
        // This first tap is not followed by an idle run, so the next one may arrive while the
        // panel is still about to open. A handler that toggled the panel would close it on one of
        // the later taps.
        game().deepLinks().onDataFromDeepIntegrationReceived(link);
        for (int again = 0; again < 2; ++again) {
            followLink(link);
            EXPECT_TRUE(isPanelOpen(kind)) << link.begin()->first;
        }
    }
}

TEST_F(PopUpQueue, ReopensAPopUpAfterAPanelOpenedByALinkCloses) {
    world.start();
    addStoreProducts();
    // Takes a visible pop-up, covers it with a panel from a link and expects it back once that
    // panel closes. The trace names the pop-up in a failure, since the same lines run for three of
    // them. A failed ASSERT ends only this lambda.
    const auto expectOnlyAfterTheLink = [this](const char* what, const std::function<bool()>& isThere) {
        SCOPED_TRACE(what);
        ASSERT_TRUE(isThere());
        followLink({{"open_window", "alert"}});
        EXPECT_TRUE(isPanelOpen(PanelKind::Alerts));
        EXPECT_FALSE(isThere());
        closePanel(PanelKind::Alerts);
        world.processUntilIdle();
        EXPECT_TRUE(isThere());
    };
    pushAdminMessage("server_popup", "A gift for you");
    expectOnlyAfterTheLink("a message", [this] { return acknowledgeText() == "A gift for you"; });
    // The message has to be answered first, or it would compete with the panels that follow.
    screens().pressOk();
    for (const auto& [what, kind] : {std::pair(ServerEvent::DailyBonus, PanelKind::DailyBonus),
                                     std::pair(ServerEvent::SpecialOffer, PanelKind::Paywall)}) {
        gameServer().triggerEvent(what);
        world.processUntilIdle();
        // `kind` is a structured binding, so the lambda copies it into a variable of its own.
        expectOnlyAfterTheLink("a panel", [&, panel = kind] { return isPanelOpen(panel); });
        closePanel(kind);
    }
    // The player has closed everything by now, so one more second must not bring anything back.
    world.run(1);
    EXPECT_TRUE(game().panels().getOpenLayers().empty());
}

// The counterpart of DoesNotReopenAPanelThatThePlayerClosed: only closing by the player finishes a
// pop-up, while removal by the game leaves it waiting.
TEST_F(PopUpQueue, ReopensAPanelThatThePlayerDidNotClose) {
    world.start();
    gameServer().triggerEvent(ServerEvent::DailyBonus);
    world.processUntilIdle();
    ASSERT_TRUE(isPanelOpen(PanelKind::DailyBonus));
    game().panels().removeAllLayerPtrs();  // The pages of a table and the result do the same.
    EXPECT_FALSE(isPanelOpen(PanelKind::DailyBonus));
    world.processUntilIdle();
    EXPECT_TRUE(isPanelOpen(PanelKind::DailyBonus));
}

TEST_F(PopUpQueue, WaitsWhileItIsUnknownWhetherThePlayerHasASeat) {
    world.start();
    // The request that would tell the game about an active table is refused. The player is then
    // logged in, but the game cannot tell whether a seat is taken, so the message has to wait.
    gameServer().interceptOnce("activetable",
                               [this](practice::ClientConnection& client, const practice::Element& request) {
                                   gameServer().interceptOnce("activetable", nullptr);
                                   client.refuse(request);
                               });
    loseConnection();
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
    pushAdminMessage("server_popup", "Hello");
    world.run(3);
    EXPECT_EQ(acknowledgeText(), "");
    // A further login asks about the table again, and the message may open once that is settled.
    loseConnection();
    EXPECT_TRUE(world.runUntil([this] { return acknowledgeText() == "Hello"; }));
}

TEST_F(PopUpQueue, PanelOpenedByALinkReplacesAnOpenPlayerProfile) {
    world.start();
    // The profile is a dialog and not a panel, so opening a panel must close dialogs too.
    game().profiles().showInfoDialog();
    followLink({{"open_window", "alert"}});
    EXPECT_TRUE(isPanelOpen(PanelKind::Alerts));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::Info)) << "the profile would cover the panel";
}

TEST_F(PopUpQueue, TournamentPaymentMessagesAppearAfterTheRunningGame) {
    world.start();
    playUntilFirstQuestion();
    // The first push has only a reply and becomes a timed message. The second has no reply and
    // must not hold up the third, whose link turns it into a dialog with an OK button. Four
    // seconds are enough for "Paid" to disappear and "Come" to follow.
    for (const char* rest :
         {"<reply>Paid</reply><tour_id>1</tour_id>", "<tour_id>2</tour_id>",
          "<reply>Come</reply><tour_id>3</tour_id><redirection_url>https://quiz.test/</redirection_url>"}) {
        gameServer().push("yarvel:iq:paidregistration", rest);
    }
    world.processUntilIdle();
    EXPECT_EQ(acknowledgeText() + timedMessageText(), "");
    returnToLobby();
    EXPECT_EQ(timedMessageText(), "Paid");
    world.run(4);
    EXPECT_EQ(acknowledgeText(), "Come");
}

TEST_F(PopUpQueue, HidesEveryKindOfPopUpDuringAGame) {
    world.start();
    // These checks stand in the order in which the pop-ups open, because the loop waits for each
    // in turn.
    const std::function<bool()> isThere[] = {[this] { return acknowledgeText() == "Hello"; },
                                             [this] { return timedMessageText() == "Hello again"; },
                                             [this] { return isPanelOpen(PanelKind::DailyBonus); }};
    pushAdminMessage("server_popup", "Hello");
    pushAdminMessage("server_popup", "Hello again",
                     "<notification_timeout>9999999999</notification_timeout>");  // no time limit
    gameServer().triggerEvent(ServerEvent::DailyBonus);
    for (const auto& isPopUpOpen : isThere) {
        ASSERT_TRUE(world.runUntil(isPopUpOpen));
        joinPublicTable();
        EXPECT_FALSE(isPopUpOpen());
        returnToLobby();
        ASSERT_TRUE(world.runUntil(isPopUpOpen));
        // Each pop-up must be dismissed in its own way before the next can open. Without an OK
        // text, either the timed message or the bonus panel is up. The timed message has no time
        // limit here, so it would otherwise stay for good.
        if (acknowledgeText().empty()) {
            game().dialogs().removeMessageDialogWithTimeout();
            if (isPanelOpen(PanelKind::DailyBonus)) closePanel(PanelKind::DailyBonus);
        } else {
            screens().pressOk();
        }
    }
}

TEST_F(PopUpQueue, DoesNotReopenAClosedPanelWhenTheServerRejectsJoiningATable) {
    world.start();
    gameServer().triggerEvent(ServerEvent::DailyBonus);
    world.processUntilIdle();
    gameServer().refuseOnce("jointable", "No seat");
    // Trying to join may hide the bonus panel, and the refusal leaves the player in the lobby,
    // where the panel may be seen again.
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    int times = 0;
    for (int seconds = 0; seconds < 10; ++seconds) {
        // Adds one for each second in which the panel is open, and then closes it. The expected
        // course is one sighting followed by nine seconds without any; a panel that kept returning
        // would raise the sum above 1.
        times += isPanelOpen(PanelKind::DailyBonus);
        if (isPanelOpen(PanelKind::DailyBonus)) closePanel(PanelKind::DailyBonus);
        world.run(1);
    }
    EXPECT_EQ(times, 1);
}

TEST_F(PopUpQueue, QuestionAboutAccountDeletionAppearsAfterTheRunningGame) {
    constexpr char kQuestion[] = "Are you sure, you want to delete your account?";
    const roles::DeepLinks::Link link{{"delete_account_request", "1"}};
    world.start();
    playUntilFirstQuestion();
    followLink(link);
    EXPECT_EQ(dialogQuestion(), "");
    returnToLobby();
    EXPECT_EQ(dialogQuestion(), kQuestion);
    screens().answerQuestion(false);
    world.processUntilIdle();

    // A panel that the player opened must not make the question wait, because here the player has
    // asked for it from that very panel. The earlier "no" must not suppress it either.
    game().panels().showSettingsLayer();  // The settings lead to the page that contains the link.
    followLink(link);
    EXPECT_EQ(dialogQuestion(), kQuestion);
}

TEST_F(PopUpQueue, WaitsUntilAllOpenConfirmationDialogsAreAnswered) {
    world.start();
    bool isThere = true;
    // The condition is also checked while the dialog is open. Once it turns false, "First?" closes
    // without an answer and "Second?" follows. The message about the deleted account must not slip
    // in between them.
    game().dialogs().askForConfirmation(POPUP_TYPE::Confirm, "First?", "Yes", "No", nullptr, [&] { return isThere; });
    game().dialogs().askForConfirmation(POPUP_TYPE::Confirm, "Second?", "Yes", "No");
    gameServer().triggerEvent(ServerEvent::AccountDeletion);
    world.processUntilIdle();
    isThere = false;
    world.run(3);
    EXPECT_EQ(dialogQuestion(), "Second?");
    screens().answerQuestion(true);
    world.run(3);
    EXPECT_THAT(dialogQuestion(), testing::HasSubstr("deleted"));
}

}  // namespace
