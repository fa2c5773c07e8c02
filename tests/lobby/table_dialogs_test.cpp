// Questions and notices about a table must be closed when the player leaves the table.

#include "controller/base/current_table.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/party.h"
#include "lobby_world.h"
#include "session/chat_tasks.h"
#include "session/jabber.h"
#include "talk/jid.h"

namespace {

// The tests share one LobbyWorld per fixture. The two ways to a party, an invitation and a link,
// both end at the party with code 1111, so `isAtParty` serves both.
class TableDialogs : public testing::Test {
protected:
    // The second after the event gives the invitation time to appear before the tap. A failed
    // ASSERT ends only this helper and not the test that called it, so the tests check `isAtParty`
    // again themselves.
    void acceptInvitation() {
        world.gameServer().triggerEvent(practice::ServerEvent::Invitation);
        world.run(1);
        world.tap("acceptbtn.png");
        ASSERT_TRUE(world.runUntil([this] { return isAtParty(); }, 5));
        world.run(1);
    }
    void followLink() {
        world.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
        ASSERT_TRUE(world.runUntil([this] { return isAtParty(); }, 5));
        world.run(1);
    }
    // Compares the game's own state with the server's record, so a party that only one side knows
    // about does not count. `currentGame` can be null between tables and is checked first.
    bool isAtParty() {
        const YarvelGame* game = world.game().table().currentGame();
        return game && game->getPartyCode() == "1111" && game->getTableId() == world.gameServer().playerInfo().table;
    }
    bool isQuestionShown() { return world.game().dialogs().findDialog(DialogSlot::Input) != nullptr; }

    LobbyWorld world;
};

TEST_F(TableDialogs, QuitConfirmationClosesWhenThePlayerJoinsAnotherParty) {
    world.goToParty();
    world.pressBack();
    // Without this check, the expectation after the link would also pass if the question had never
    // opened.
    ASSERT_TRUE(world.shows("Are you sure, you want to quit the party ?"));
    followLink();
    EXPECT_FALSE(world.shows("Are you sure, you want to quit the party ?"));
    EXPECT_TRUE(isAtParty());
}

TEST_F(TableDialogs, OfferToBuyEnergyClosesWhenThePlayerJoinsAParty) {
    // Only the first request for a seat is refused, so the invitation accepted later can still
    // lead to a table.
    world.gameServer().refuseOnce("jointable", "Error! You do not have energy to play for now.");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.waitFor("You are running out of energy. Get more energy", 5));
    acceptInvitation();
    EXPECT_FALSE(isQuestionShown());
    EXPECT_TRUE(isAtParty());
}

TEST_F(TableDialogs, LateJoinDialogClosesWhenThePlayerJoinsAnotherParty) {
    world.goToParty();
    world.game().party().showLateJoinDialog("YA");
    ASSERT_TRUE(world.shows("Watch till next round"));
    followLink();
    EXPECT_FALSE(isQuestionShown());
    // The dialog must close without choosing for the player: closing it may not send the request
    // to join.
    EXPECT_EQ(world.requestCount("activatepartyjoin"), 0);
}

TEST_F(TableDialogs, PartyInformationClosesWhenTheTableCloses) {
    world.goToParty();
    ASSERT_TRUE(world.waitFor("has joined", 10));
    world.tap("START NOW");
    ASSERT_TRUE(world.waitFor("BID NOW"));
    world.run(0.5f);
    world.tap("pc_infoicon.png");
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::PartyInfo));
    // The table is closed by the server here, not by the player, and the information must go with
    // it.
    world.pushFromTable("tableupdate", makeElement("kill", "This table has closed."));
    world.run(1);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::PartyInfo));
    EXPECT_TRUE(world.shows(kPlayButton));
}

TEST(PartyChat, ChatButtonIsStillMarkedForUnreadMessagesAfterReconnecting) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    world.addPlayer("ann");
    world.session().SignalMessageReceived(buzz::Jid(world.idOf("ann")), "Hello", MessageReceivedType::Chat, false);
    ASSERT_TRUE(world.shows("chatalert.png"));

    // Connections are refused as well as the network being switched off, so the game stays offline
    // until both are undone below.
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    world.run(1);
    world.tap("Cancel");
    world.run(1);
    ASSERT_TRUE(world.shows(kPlayButton));
    world.xmppServer().acceptConnections();
    world.setNetwork(true);
    // The player is back in the party room, which has been built anew. The unread mark must
    // therefore come from the stored messages and not from the old button.
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS", 20));
    world.run(1);
    EXPECT_TRUE(world.shows("chatalert.png"));
    world.savePicture("reconnected-with-messages");
    // Opening the chat shows the message and so removes the mark.
    world.tap("chatbtn.png");
    EXPECT_TRUE(world.shows("Hello"));
    EXPECT_FALSE(world.shows("chatalert.png"));
}

}  // namespace
