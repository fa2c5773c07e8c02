// Tests the notices and the possible actions while the game waits for the server to report the player's current seat.

#include "controller/flow/navigation.h"
#include "controller/overlays/panels.h"
#include "way_to_a_table.h"

namespace {

constexpr char kNotJoined[] = "Error Joining Active Game";

// Fixture for tests in which the check for the active table or the request to rejoin is refused,
// delayed or left unanswered. The tests watch whether a notice covers the page, and whether the
// player ends at the table that the house has on record or at the game selection.
class Comeback : public WayToATable {
protected:
    bool isAtTheServersTable() {
        const std::string table = world.house().person().table;
        // An empty id means that the house knows of no seat. It is ruled out first, so that having
        // no table on both sides does not count as having arrived.
        return !table.empty() && world.game().table().isCurrentTable(table);
    }
    bool isCovered() { return world.game().dialogs().findDialog(DialogSlot::Message) != nullptr; }
    void refuse(const char* topic, int times) {
        // Each call adds one refusal, so refuse("activetable", 4) rejects four requests and lets
        // the fifth through. The topic is the short name here, whereas refuseForEver() needs the
        // full namespace.
        for (; times > 0; --times) world.house().refuseOnce(topic, "Busy");
    }
    void refuseForEver(const std::string& topic) {
        // The handler outlives this call, so it keeps its own copy of the topic, which it also
        // needs as the namespace of the reply.
        world.server().on(topic, [topic](practice::Player& line, const practice::Element& request) {
            line.refuse(request, "<query xmlns='" + topic + "'><error>Busy</error></query>");
        });
    }
    void restart() {
        world.restart();
        ASSERT_TRUE(world.waitFor(kPlayButton));
        world.run(1);
    }
};

// The player has paid a stake for the running game, so the game must always return to it.
TEST_F(Comeback, ToAGameThatThePlayerHasNotSeenIsNeverGivenUp) {
    // The ways in which a player may try to get past the wait: Play, the Back key, and Play
    // followed by Back after three seconds.
    const std::function<void()> impatience[] = {
        [this] { world.tap(kPlayButton); },
        [this] { world.pressBack(); },
        [this] {
            world.tap(kPlayButton);
            world.run(3);
            world.pressBack();
        },
    };
    for (const bool losesAnswer : {true, false}) {
        for (const auto& loseIt : impatience) {
            goToAQuestion();
            const std::string table = world.house().person().table;
            // Either the reply to the check never comes or the check is refused four times. The
            // cast to void gives both branches of the conditional the same type.
            losesAnswer ? void(hold("activetable")) : refuse("activetable", 4);
            restart();
            loseIt();
            EXPECT_TRUE(world.runUntil([&] { return world.game().table().isCurrentTable(table); }, 15));
            EXPECT_EQ(world.house().person().table, table);
            // Leaves the game, so that each of the six passes starts with a new one instead of
            // returning to this.
            world.game().joining().leave();
            world.game().navigation().goBackToGameSelection();
            ASSERT_TRUE(world.waitFor(kPlayButton, 5));
            world.run(2);
        }
    }
}

TEST_F(Comeback, ToATableThatRefusesThePlayerOrSaysNothingEndsAtTheGameSelection) {
    for (const bool saysNothing : {true, false}) {
        SCOPED_TRACE(saysNothing);
        world.goToParty();
        if (saysNothing) {
            world.server().on("game:iq:joinactivetable", "");
        } else {
            refuseForEver("game:iq:joinactivetable");
        }
        restart();
        // The notice must be up while the game waits. This also gives meaning to the later checks
        // that it is gone.
        ASSERT_TRUE(isCovered());
        world.savePicture("way-back");
        EXPECT_TRUE(world.waitFor(kNotJoined, 15));
        world.run(2);
        EXPECT_TRUE(world.shows(kNotJoined));
        world.savePicture("not-joined");
        // Checks each second for half a minute, because a notice that comes back only for a moment
        // would escape a single check at the end.
        for (int seconds = 0; seconds < 30; ++seconds) {
            world.run(1);
            EXPECT_FALSE(isCovered()) << "after " << seconds << " s";
        }
        world.tap(kPlayButton);
        // Giving up the way back must not block Play, which still has to bring the player to the
        // seat on the server's record.
        EXPECT_TRUE(world.runUntil([this] { return isAtTheServersTable(); }, 10));
        world.pressBack();
        world.run(3);
    }
}

TEST_F(Comeback, FromPlayToATableThatKeepsOutOrSaysNothingEndsAtTheGameSelection) {
    for (const bool saysNothing : {false, true}) {
        SCOPED_TRACE(saysNothing);
        // The table confirms the seat but never describes itself, so the game has to find its way
        // through the check and the rejoin set up below.
        world.server().on("yarvel:iq:jointable", [](practice::Player& line, const practice::Element& request) {
            line.answer(request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
        });
        world.server().on("game:iq:activetable",
                          "<query xmlns='game:iq:activetable'>" + tag("table", kLateTable) + "</query>");
        if (saysNothing) {
            // The rejoin is confirmed here, but no table state follows. The player would wait
            // without end if the game relied on the confirmation alone.
            world.server().on("game:iq:joinactivetable", "<query xmlns='game:iq:joinactivetable'/>");
        } else {
            refuseForEver("game:iq:joinactivetable");
        }
        world.tap(kPlayButton);
        EXPECT_TRUE(world.waitFor(kNotJoined, 15));
        world.run(5);
        for (int seconds = 0; seconds < 30; ++seconds) {
            world.run(1);
            EXPECT_TRUE(world.shows(kPlayButton) && !isCovered()) << "after " << seconds << " s";
        }
    }
}

// The player waits for the new table at the previous one, where no notice covers the screen.
TEST_F(Comeback, FromATableWhileThatOfAnInvitationSaysNothingIsNotCoveredForEver) {
    world.goToMatchMaking();
    const auto reply = hold("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->line);
    // This reply can be set up only after the acceptance has been caught, because the id of the
    // new table comes from that request.
    world.server().on("game:iq:activetable", "<query xmlns='game:iq:activetable'>" +
                                                 tag("table", reply->request.attribute("to")) + "</query>");
    world.server().on("game:iq:joinactivetable", "<query xmlns='game:iq:joinactivetable'/>");
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    world.run(14);
    // The player leaves the old table after waiting there for 14 seconds. From then on a notice
    // may cover the page, and it has to end with the error within five seconds.
    world.pressBack();
    if (world.shows("Yes")) world.tap("Yes");
    EXPECT_TRUE(world.waitFor(kNotJoined, 5));
    world.run(5);
    EXPECT_TRUE(world.shows(kPlayButton) && !isCovered());
}

TEST_F(Comeback, OfWhichTheServerNeverTellsDelaysPlayForALittleOnly) {
    // The handler takes the request and does nothing, so the check stays without a reply.
    world.server().on("game:iq:activetable", [](practice::Player&, const practice::Element&) {});
    restart();
    ASSERT_TRUE(world.runUntil([this] { return !isCovered(); }, 15));
    EXPECT_FALSE(world.shows(kNotJoined)) << "there has been no game";
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 10));
}

// The notice may be due while the splash still covers the lobby. It has to be visible once the
// lobby is, whatever the delay.
TEST_F(Comeback, IsAnnouncedInTheLobbyHoweverLateTheSplashEnds) {
    for (const double late : {0, 4, 7}) {
        SCOPED_TRACE(late);
        // Keeps the check open, so that the notice is still due when the lobby appears.
        const auto check = hold("activetable");
        // The shortest and the longest delay are equal, which makes the delay of the configuration
        // exactly 0, 4 or 7 seconds.
        world.house().setMood({.rudeness = 1,
                               .kinds = {practice::Rudeness::AnswerLate},
                               .topic = "game:iq:getgameconfig",
                               .shortest_delay = late,
                               .longest_delay = late});
        world.restart();
        ASSERT_TRUE(world.waitFor(kPlayButton, 15));
        world.run(0.8f);
        EXPECT_TRUE(world.shows("Checking for any previous games"));
    }
}

// A link waits for the way back to be decided. When each rejoin is refused, the wait has to end
// and the link must still be followed.
TEST_F(Comeback, ThatIsRefusedForEverDoesNotKeepTheLinkToAPartyWaiting) {
    goToAQuestion();
    refuseForEver("game:iq:joinactivetable");
    restart();
    follow({{"message", "1111"}});
    EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }, 15));
}

TEST_F(Comeback, ToARunningGameLeavesThePlayerThereHoweverLongItIsRefused) {
    goToAQuestion();
    // With seven refusals the eighth request succeeds, which is why the count below has to reach
    // 8.
    refuse("joinactivetable", 7);
    world.house().cutLine();
    for (int seconds = 0; seconds < 25; ++seconds) {
        world.run(1);
        // Checked each second, so that even a short detour to another page is noticed.
        ASSERT_TRUE(inPlay()) << "after " << seconds << " s";
    }
    EXPECT_FALSE(isCovered());
    EXPECT_TRUE(world.runUntil([this] { return world.asked("joinactivetable") == 8; }, 60));
    EXPECT_TRUE(isAtTheServersTable());
}

TEST_F(Comeback, ToAGameComesBeforeThePartyDialogOfTheLinkThatHasStartedTheProgram) {
    world.goToBidding();
    world.restart();
    follow({{"create_party", "1"}});
    ASSERT_TRUE(world.waitFor("BID NOW", 10));
    world.run(2);
    // The running game comes first, and the dialog must not open over it. The link is kept and
    // takes effect once the player has left the game.
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Party));
    world.pressBack();
    world.tap("Yes");
    world.run(3);
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Party)) << "the link is forgotten";
}

TEST_F(Comeback, ToAGameLetsThePlayerDecideAnewAboutAnInvitation) {
    goToAQuestion();
    const std::string table = world.house().person().table;
    // Leaves the check after the restart without a reply, so that the game still does not know of
    // its seat when the invitation comes.
    const auto lost = hold("activetable");
    restart();
    const auto check = hold("activetable");
    acceptInvitation();
    ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }, 10));
    world.run(1);
    // The invitation must be gone after its acceptance. Otherwise the wait for the button below
    // would find the old one and prove nothing.
    ASSERT_FALSE(world.shows("acceptbtn.png"));
    // The check reveals a running game, which goes before the accepted invitation. The invitation
    // is then offered again, and accepting it from within the game leads to the party.
    check->answer("<query xmlns='game:iq:activetable'>" + tag("table", table) + "</query>");
    ASSERT_TRUE(world.runUntil([&] { return inPlay() && isAtTheServersTable(); }, 10));
    EXPECT_EQ(world.house().person().table, table);
    ASSERT_TRUE(world.waitFor("acceptbtn.png", 3));
    world.run(1);
    world.savePicture("invitation-again");
    world.tap("acceptbtn.png");
    EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }, 10));
}

TEST_F(Comeback, FromALinkIsNotMadeByATapUnderTheCurtain) {
    goToAQuestion();
    world.pressBack();
    world.run(0.5f);
    // The position is kept because the later tap aims at the place where "Yes" was, whatever is
    // shown there by then.
    const engine::Vec2 yes = engine::Stage::middleOf(*sight::find("Yes"));
    follow({{"message", "1111"}});
    world.run(0.3f);
    ASSERT_TRUE(inPlay());
    world.pressBack();
    world.run(0.45f);
    // The player must still be in the game here, or the tap below would come after the change and
    // test nothing.
    ASSERT_TRUE(inPlay());
    world.tapAt(yes);
    EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }, 10));
}

TEST_F(Comeback, FromAGameIsMadeAlsoWhenAnInvitationAndTheLeaveAreRefused) {
    goToAQuestion();
    const auto reply = hold("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->line);
    world.pressBack();
    // Set before "Yes" is tapped, because that tap sends the leave.
    world.house().refuseOnce("leavetable", "Busy");
    world.tap("Yes");
    world.run(1);
    reply->line.load()->refuse(reply->request, "<query xmlns='yarvel:iq:invitereply'><error>Full</error></query>");
    // With both the invitation and the leave refused, the player's wish to go still stands. The
    // house must end up without a seat for them.
    EXPECT_TRUE(world.runUntil([this] { return world.house().person().table.empty(); }, 10));
}

TEST_F(Comeback, OfTheLastBoltIsAwaitedByPlay) {
    world.goToMatchMaking();
    // Set after the seat is taken, so the player has no energy left for another one.
    world.house().setEnergy(0);
    world.run(1);
    world.house().refuseOnce("leavetable", "Busy");
    const auto check = hold("activetable");
    world.pressBack();
    ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }, 5));
    world.run(1);
    // The check is still open, so it is unknown whether the seat is still held. Play has to wait
    // for the reply and must not offer the store on account of the empty energy.
    world.tap(kPlayButton);
    world.run(3);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::EnergyStore));
}

}  // namespace
