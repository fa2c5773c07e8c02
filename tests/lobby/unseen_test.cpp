// A tap cancels only what the player can see. It must not cancel a running game that has not been shown again yet, an
// invitation that was just accepted, or a link that waits for the connection.

#include "controller/flow/navigation.h"
#include "way_to_a_table.h"

namespace {

constexpr char kNotJoined[] = "Error Joining Active Game";
constexpr char kHome[] = "home.png";

// Each test brings the player to a state in which something is under way but not visible, lets
// them tap or go back, and then checks that it still arrives. `goHome` ends a pass, so that loops
// can begin again from the lobby.
class Unseen : public WayToATable {
protected:
    struct Call {
        const char* name;
        roles::DeepLinks::Link link;  // empty for an invitation
    };
    // An empty link stands for an invitation, so one list of calls can cover both.
    void answer(const Call& call) { call.link.empty() ? acceptInvitation() : follow(call.link); }

    // This is the server's record of where the player sits. It is empty when they have no table.
    std::string seat() { return world.house().person().table; }
    // True only if the server and the game agree on the table. The server alone could name a seat
    // that the game has not returned to yet.
    bool isAt(const std::string& table) { return seat() == table && world.game().table().isCurrentTable(table); }
    // Delays the reply to the rejoin request, so that the player can do something else before it arrives.
    void letInLate() {
        // Equal shortest and longest delays fix the delay at 8 instead of a varying one, so the
        // lobby reliably appears before the reply.
        world.house().setMood({.rudeness = 1,
                               .kinds = {practice::Rudeness::AnswerLate},
                               .topic = "game:iq:joinactivetable",
                               .shortest_delay = 8,
                               .longest_delay = 8});
    }
    // Returns only after the game itself has noticed the loss. Without that wait, a test could act
    // while the game still believes that it is logged in.
    void loseLine() {
        world.server().closeDoor();
        world.setNetwork(false);
        ASSERT_TRUE(world.runUntil([this] { return !world.game().me().isLoggedIn(); }));
    }
    void findLine() {
        world.server().openDoor();
        world.setNetwork(true);
    }
    // With a single question the game soon reaches its result, which is recognised by the home
    // button.
    void goToAResult() {
        world.house().shape({.questions = 1, .kinds = {"text"}});
        goToAQuestion();
        ASSERT_TRUE(world.waitFor(kHome, 60));
        world.run(1);
    }
    // Leaves the table before going back to the lobby, so that the next pass of a loop does not
    // start with a seat from the previous one.
    void goHome() {
        world.game().joining().leave();
        world.game().navigation().goBackToGameSelection();
        ASSERT_TRUE(world.waitFor(kPlayButton, 5));
        world.run(2);
    }
    // Looks at the screen every 0.1 seconds and adds up the glances that show the text. A message
    // visible for 3 seconds gives about 30 glances, so about 3.0. It runs for the whole of
    // `atMost` even after the text has gone, and so also counts a text that comes back.
    float secondsOf(const std::string& text, float atMost) {
        constexpr float kGlance = 0.1f;
        float seconds = 0;
        for (float passed = 0; passed < atMost; passed += kGlance) {
            if (world.shows(text)) seconds += kGlance;
            world.run(kGlance);
        }
        return seconds;
    }
};

// Runs six cases: three calls, each arriving once on the splash and once in the lobby. In all of
// them the running game must win over the call.
TEST_F(Unseen, GameOutlastsWhatCallsThePlayerAway) {
    const Call calls[] = {{"a tournament's link", {{"tournament", "start:open"}}},
                          {"a link to any table", {{"join_table", "1"}}},
                          {"an invitation", {}}};
    for (const bool isOnSplash : {true, false}) {
        for (const Call& call : calls) {
            SCOPED_TRACE(std::string(call.name) + (isOnSplash ? " on the splash" : " in the lobby"));
            goToAQuestion();
            const std::string table = seat();
            // Only the lobby case needs the delay. Otherwise the game could be back at its table
            // before the play button is ever seen.
            if (!isOnSplash) letInLate();
            world.restart();
            ASSERT_TRUE(world.until([this] { return world.game().me().isLoggedIn(); }));
            world.settle();
            ASSERT_TRUE(isOnSplash || world.waitFor(kPlayButton, 10));
            answer(call);
            EXPECT_TRUE(world.runUntil([&] { return inPlay() && isAt(table); }, 15));
            // A call that was only postponed could still take the player away after the game has
            // returned, so the seat is checked again later.
            world.run(3);
            EXPECT_TRUE(isAt(table));
            goHome();
        }
    }
}

// The game has already returned to the table when the lobby executes the link.
TEST_F(Unseen, TableInTheLobbyOutlastsATournamentsLinkOnTheSplash) {
    for (const bool isGathering : {true, false}) {
        SCOPED_TRACE(isGathering ? "gathering" : "bidding");
        isGathering ? world.goToParty() : world.goToBidding();
        const std::string table = seat();
        world.restart();
        ASSERT_TRUE(world.until([this] { return world.game().me().isLoggedIn(); }));
        world.settle();
        follow({{"tournament", "start:open"}});
        // The link was followed before any lobby was running. Its effect can show only once the
        // lobby exists, hence the wait and the three further seconds.
        ASSERT_TRUE(world.runUntil([this] { return world.game().screen().runningLobby() != nullptr; }, 10));
        world.run(3);
        EXPECT_TRUE(isAt(table));
        goHome();
    }
}

// The player has not seen the game yet, but only the search for other players.
TEST_F(Unseen, GameThatHasBegunWithoutALineOutlastsTheBackKey) {
    for (const bool isLineBack : {false, true}) {
        const char* const notice = isLineBack ? "Checking for any previous games" : "Check your internet connection";
        SCOPED_TRACE(notice);
        world.goToMatchMaking();
        const std::string table = seat();
        loseLine();
        // The server has asked a question while the game is offline, so the game has begun without
        // the player seeing it.
        ASSERT_TRUE(world.runUntil([this] { return world.house().question().has_value(); }));
        // The request must be held before the line returns, or it would be answered at once and
        // the notice would be gone before the back key. Without the line there is no held request,
        // and the null pointer is not used because the reply below depends on the same condition.
        const auto check = isLineBack ? hold("activetable") : nullptr;
        if (isLineBack) findLine();
        ASSERT_TRUE(world.waitFor(notice, 20));
        world.pressBack();
        world.run(1);
        // In the first pass the line returns only now, after the back key. In the second the held
        // reply finally names the table.
        isLineBack ? check->answer("<query xmlns='game:iq:activetable'>" + tag("table", table) + "</query>")
                   : findLine();
        EXPECT_TRUE(world.runUntil([&] { return inPlay() && isAt(table); }, 20));
        goHome();
    }
}

TEST_F(Unseen, PartyOfALinkThatWaitsForTheLineOutlastsAWayOut) {
    constexpr char kCheck[] = "Checking for any previous games";
    for (const char* sight : {kHome, kPlayButton, kCheck}) {
        SCOPED_TRACE(sight);
        // These comparisons are of addresses, not of text. They work because the list holds the
        // very arrays that they are compared with.
        if (sight == kHome) goToAResult();
        loseLine();
        follow({{"message", "1111"}});
        world.run(1);
        const auto check = sight == kCheck ? hold("activetable") : nullptr;
        // Only the last sight needs the line during the way out. For the other two it returns
        // after the tap or the back key, so the link is still waiting at that moment.
        if (check) findLine();
        ASSERT_TRUE(world.waitFor(sight, 20));
        sight == kHome ? world.tap(kHome) : world.pressBack();
        world.run(3);
        // An empty reply says that the player has no table, which leaves the way free for the
        // party of the link.
        check ? check->answer("<query xmlns='game:iq:activetable'/>") : findLine();
        EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }, 20));
        goHome();
    }
}

TEST_F(Unseen, PartyToWhichTheCloudsCloseAtAResultOutlastsItsButtons) {
    const Call calls[] = {{"an invitation", {}},
                          {"a party's link", {{"message", "1111"}}},
                          {"a link to any table", {{"join_table", "1"}}}};
    for (const Call& call : calls) {
        SCOPED_TRACE(call.name);
        goToAResult();
        // Kept because `isAt(seat())` alone would also hold for the old table. The new seat must
        // differ from this one.
        const std::string before = seat();
        // The position is taken while the button is visible. The tap later goes to the same place
        // when the clouds are already closing over it.
        const engine::Vec2 home = engine::Stage::middleOf(*sight::find(kHome));
        answer(call);
        world.run(0.3f);
        // The result is still the running scene, so the tap and the back key below reach it during
        // the change of scenes.
        ASSERT_TRUE(inPlay());
        world.savePicture("clouds-over-result");
        world.stage().tap(home);
        world.stage().releaseKey(engine::kBackKey);
        world.run(5);
        EXPECT_TRUE(world.game().screen().runningLobby());
        EXPECT_NE(seat(), before);
        EXPECT_TRUE(isAt(seat()));
        goHome();
    }
}

// The server lets the player back to the table only after the game has reported an error.
TEST_F(Unseen, TableThatComesBackWhileTheBoltsFlyOutlastsPlay) {
    const std::pair<const char*, const char*> tables[] = {{"party", "1111"}, {"tournament", "open"}};
    world.house().shape({.tournament_wait = 300});
    // This handler sends no reply, so the attempt to return to the table ends with the error that
    // the test waits for.
    world.server().on("game:iq:joinactivetable", [](practice::Player&, const practice::Element&) {});
    for (const auto& [kind, code] : tables) {
        SCOPED_TRACE(kind);
        world.game().joining().joinPublicTable(kind, code);
        ASSERT_TRUE(world.runUntil([this] { return !seat().empty() && isAt(seat()); }, 5));
        const std::string table = seat();
        world.restart();
        ASSERT_TRUE(world.waitFor(kNotJoined, 20));
        // The error has to disappear first, so that the tap falls between the failed return and
        // the late news of the table.
        ASSERT_TRUE(world.runUntil([this] { return !world.shows(kNotJoined); }, 5));
        world.tap(kPlayButton);
        world.run(0.5f);
        // Arrives half a second after the tap on the play button. The player must end at this
        // table and not at a new one.
        world.say("tableinfo", tag("type", kind) + tag("tablestate", "wait_for_players"));
        world.run(5);
        EXPECT_TRUE(isAt(table));
        goHome();
    }
}

// The table of the last game has closed. So a rejected seat request also leads back to the lobby, where the error
// message must stay visible.
TEST_F(Unseen, RefusalOfASeatIsNotTakenAlongByTheWayToTheLobby) {
    constexpr char kNoRoom[] = "There is no room at this table just now.";
    const struct {
        const char* name;
        const char* request;
        std::function<void()> ask;
        // How long the refusal must stay visible in total, across the change from the result to
        // the lobby.
        float seconds;
    } cases[] = {
        {"play again", "jointable", [this] { world.tap("AGAIN"); }, 3},
        {"an invitation", "invitereply", [this] { acceptInvitation(); }, 2},
    };
    for (const auto& [name, request, ask, seconds] : cases) {
        SCOPED_TRACE(name);
        engine::settings().setBool(keys::kAutoReplay, false);
        goToAResult();
        // The game has dropped its table, yet the result is still on screen, as the next line
        // checks. Only in this state does a refusal also lead to the lobby.
        ASSERT_TRUE(world.runUntil([this] { return !world.game().table().currentGame(); }, 60));
        ASSERT_TRUE(inPlay());
        world.house().refuseOnce(request, kNoRoom);
        ask();
        // Measuring over 8 seconds catches both a message that vanishes with the scene and one
        // that stays too long. For "play again", 2.7 to 3.3 seconds are accepted.
        EXPECT_NEAR(secondsOf(kNoRoom, 8), seconds, 0.3f);
        EXPECT_TRUE(world.shows(kPlayButton));
    }
}

TEST_F(Unseen, GameIsFoundSoonThoughOneAnswerIsLost) {
    goToAQuestion();
    const std::string table = seat();
    const auto check = hold("activetable");
    world.restart();
    // A line is present once the request has reached the server. The test never answers it, so the
    // game has to find its table within 15 seconds without this reply.
    ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }));
    EXPECT_TRUE(world.runUntil([&] { return inPlay() && isAt(table); }, 15));
}

TEST_F(Unseen, GameOfWhichTheServerTellsLateOutlastsPlay) {
    goToAQuestion();
    const std::string table = seat();
    world.house().setMood({.rudeness = 1,
                           .most = 2,
                           .kinds = {practice::Rudeness::AnswerLate},
                           .topic = "game:iq:activetable",
                           .shortest_delay = 9,
                           .longest_delay = 9});
    world.restart();
    ASSERT_TRUE(world.waitFor(kPlayButton, 10));
    // The tap must not hit the notice, so the test waits until it has closed.
    ASSERT_TRUE(world.runUntil([this] { return !world.game().dialogs().findDialog(DialogSlot::Message); }, 6));
    world.tap(kPlayButton);
    // Longer than the delay of 9, so the late news of the table arrives after the player has asked
    // to play.
    world.run(12);
    EXPECT_TRUE(inPlay() && isAt(table));
}

TEST_F(Unseen, EndOfATableAtItsResultTakesOnlyTheCountdownAlong) {
    goToAResult();
    // The seat is lost while the result is shown. The countdown to the next round no longer
    // applies, but the result must stay until the player leaves it.
    world.house().send(practice::Surprise::SeatTaken);
    world.run(1);
    EXPECT_FALSE(world.shows("Next Round Will Start In"));
    world.run(20);
    EXPECT_TRUE(world.shows(kHome));
}

TEST_F(Unseen, PartyOfAnInvitationIsAwaitedUnderANoticeUnlessThePlayerHasATable) {
    // The player with a table comes first. `goHome` then takes the table away for the second pass.
    for (const bool hasTable : {true, false}) {
        if (hasTable) world.goToBidding();
        const auto reply = hold("invitereply");
        acceptInvitation();
        ASSERT_TRUE(reply->line);
        world.run(1);
        world.savePicture(hasTable ? "invitation-while-bidding" : "invitation-at-home");
        // The notice must be there exactly when the player has no table. With one, it would cover
        // the bidding that is still going on.
        EXPECT_EQ(world.game().dialogs().findDialog(DialogSlot::Message) != nullptr, !hasTable);
        // Ends the held request with a refusal, so that the next pass does not begin with an
        // invitation still open.
        reply->line.load()->refuse(reply->request, "<query xmlns='yarvel:iq:invitereply'><error>Full</error></query>");
        goHome();
    }
}

// The server delays its reply to the request to leave the table.
TEST_F(Unseen, TournamentDoesNotOutlastTheWayOutOfTheQuestionBeforeIt) {
    goToAQuestion();
    world.house().setMood({.rudeness = 1,
                           .kinds = {practice::Rudeness::AnswerLate},
                           .topic = "yarvel:iq:leavetable",
                           .shortest_delay = 3,
                           .longest_delay = 3});
    // The link is followed in the middle of a question, and half a second later the player starts
    // to quit. Leaving the game must also drop the tournament, so no seat may remain at the end.
    follow({{"tournament", "start:open"}});
    world.run(0.5f);
    world.pressBack();
    world.run(0.5f);
    world.tap("Yes");
    ASSERT_TRUE(world.waitFor(kHome, 5)) << "the game that they have quit ends on its result";
    world.run(3);
    EXPECT_EQ(seat(), "");
    goHome();
    expectAtRest();
}

// The server delays its reply to the request to leave the table, so the next question arrives first.
TEST_F(Unseen, GameToWhichThePlayerIsCalledBackOutlastsTheirWayOut) {
    // Quick answers and many questions keep the game going, so that a new question can come before
    // the delayed reply to leaving.
    world.house().shape({.fastest_answer = 1, .slowest_answer = 1.5, .questions = 20});
    // Hides the fixture's `follow` for links: here it accepts an invitation to the game in play.
    // The pause gives the invitation time to appear.
    const auto follow = [this] {
        world.house().send(practice::Surprise::InvitationToGameInPlay);
        world.run(1.2f);
        world.tap("acceptbtn.png");
    };
    follow();
    ASSERT_TRUE(world.runUntil([this] { return inPlay() && isAt(seat()); }, 20));
    world.run(3);
    world.house().setMood({.rudeness = 1,
                           .kinds = {practice::Rudeness::AnswerLate},
                           .topic = "yarvel:iq:leavetable",
                           .shortest_delay = 3,
                           .longest_delay = 3});
    world.pressBack();
    world.run(0.5f);
    world.tap("Yes");
    // The second invitation is accepted about 1.2 seconds after "Yes", while the request to leave
    // is still unanswered. The late reply must not undo this return.
    follow();
    world.run(14);
    EXPECT_TRUE(inPlay() && isAt(seat()));
}

TEST_F(Unseen, PartyOfALinkIsReachedAlsoIfTheServerDoesNotSayWhereThePlayerSits) {
    for (const auto rudeness : {practice::Rudeness::JustRefuse, practice::Rudeness::Ignore}) {
        SCOPED_TRACE(rudeness == practice::Rudeness::Ignore ? "silence" : "refusals");
        // The high limit lets the same trouble meet repeated questions too, so the party must be
        // reached without a useful reply.
        world.house().setMood({.rudeness = 1, .most = 1000, .kinds = {rudeness}, .topic = "game:iq:activetable"});
        world.restart();
        follow({{"message", "1111"}});
        ASSERT_TRUE(world.runUntil([this] { return world.game().screen().runningLobby() != nullptr; }, 10));
        EXPECT_TRUE(world.waitFor("Joining party . . .", 6));
        EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }, 5));
        // Restores normal replies before `goHome`, which would otherwise run under the same
        // trouble.
        world.house().setMood({});
        goHome();
    }
}

TEST_F(Unseen, NoticeCoversNoQuestionWhileTheServerRefusesToSayWhereThePlayerSits) {
    goToAQuestion();
    const std::string table = seat();
    world.house().setMood(
        {.rudeness = 1, .most = 1000, .kinds = {practice::Rudeness::JustRefuse}, .topic = "game:iq:activetable"});
    world.house().cutLine();
    // At most one glance of 0.1 seconds may show the notice in 10 seconds, since two already add
    // up to 0.2. A longer notice would hide the question from the player.
    EXPECT_LT(secondsOf("Joining active game", 10), 0.2f);
    world.house().setMood({});
    // Once the server replies again, the return must also be complete: the seat may no longer
    // count as being on its way.
    EXPECT_TRUE(world.runUntil([&] { return inPlay() && isAt(table) && !world.game().table().seat().isOnWay(); }, 15));
}

}  // namespace
