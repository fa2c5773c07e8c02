/*
 * Shared steps and checks for the seat tests, which bring a game and a practice server to a chosen
 * moment of joining, leaving or rejoining a table. Steps that move the player tap or restart and
 * then run the world until the expected state is reached. Steps that disturb the server register a
 * handler or a fault for a topic, so they must come before the action that sends the request. A
 * held request stays unanswered until the test calls its `answer`, which lets a test place other
 * events between request and reply.
 */
#include "seat_test.h"

#include "controller/flow/navigation.h"

void SeatTest::acceptInvitation() {
    world.gameServer().triggerEvent(practice::ServerEvent::Invitation);
    world.run(1);
    world.tap("acceptbtn.png");
}

void SeatTest::goToAQuestion() {
    world.tap(kPlayButton);
    // Both sides are checked, because a question on the server does not prove that the game has
    // opened its scene.
    ASSERT_TRUE(world.runUntil([this] { return world.gameServer().currentQuestion() && isInGameScene(); }));
    world.run(1);
}

void SeatTest::goToAResult() {
    // Must precede the start of the game: with one question per game, the result follows the first
    // question, so the home button appears within the wait.
    world.gameServer().setGameplay({.max_questions_per_game = 1, .question_kinds = {"text"}});
    goToAQuestion();
    ASSERT_TRUE(world.waitFor(kHomeButton, 60));
    world.run(1);
}

void SeatTest::returnToLobby() {
    world.game().seatManager().leaveShownTableIfAny();
    world.game().navigation().goBackToGameSelection();
    ASSERT_TRUE(world.waitFor(kPlayButton, 5));
    world.run(2);
}

void SeatTest::restartToLobby() {
    world.restart();
    ASSERT_TRUE(world.waitFor(kPlayButton));
    world.run(1);
}

std::shared_ptr<SeatTest::HeldRequest> SeatTest::restartAtParty() {
    world.goToParty("1111");
    // Placed before the restart, because the restarted game sends this request on its own. A set
    // `connection` then proves that it has arrived.
    auto rejoin = holdNextRequest("joinactivetable");
    world.restart();
    EXPECT_TRUE(world.runUntil([&] { return rejoin->connection && world.shows(kPlayButton); }));
    return rejoin;
}

std::function<void()> SeatTest::restartWithLateTable() {
    // The first request after the restart gets no reply at all, and the one after it is held. The
    // wait below therefore ends only when the game has asked a second time and its notice is gone.
    world.gameServer().interceptOnce("activetable", [](practice::ClientConnection&, const practice::Element&) {});
    const auto check = holdNextRequest("activetable");
    world.restart();
    EXPECT_TRUE(world.runUntil([&] { return check->connection && !isNoticeShown(); }, 20));
    // `check` is captured by value, so the held request outlives this function. The table is read
    // when the returned function runs, not at the restart.
    return [this, check] {
        check->answer("<query xmlns='game:iq:activetable'>" + makeElement("table", assignedTable()) + "</query>");
        ASSERT_TRUE(world.runUntil([this] { return isAtAssignedTable(); }, 5));
        world.run(1);
    };
}

void SeatTest::quitTable() {
    world.pressBack();
    if (world.shows("Yes")) world.tap("Yes");
}

void SeatTest::quitWithRejectedLeave(const std::function<void()>& returnToTable) {
    const std::string table = assignedTable();
    world.gameServer().refuseOnce("leavetable", "Busy");
    const auto check = holdNextRequest("activetable");
    quitTable();
    ASSERT_TRUE(world.runUntil([&] { return check->connection != nullptr; }, 5));
    // Counted before `returnToTable`, so that the wait below reacts to a new join and not to an
    // earlier one. The result of that wait is ignored: after 2 seconds the old reply goes out in
    // either case.
    const int joins = world.requestCount("jointable");
    world.gameServer().setMessageDelays(2);
    returnToTable();
    (void)world.runUntil([&] { return world.requestCount("jointable") > joins; }, 2);
    check->answer("<query xmlns='game:iq:activetable'>" + makeElement("table", table) + "</query>");
}

bool SeatTest::isAtParty(const std::string& partyCode) {
    const YarvelGame* game = world.game().table().currentGame();
    return game && game->getPartyCode() == partyCode && game->getTableId() == assignedTable();
}

float SeatTest::measureVisibleSeconds(const std::string& text, float maxSeconds) {
    constexpr float kInterval = 0.1f;
    float seconds = 0;
    // Adds up the samples in which the text is visible, even if they are not adjacent: four
    // sightings give about 0.4 seconds.
    for (float passed = 0; passed < maxSeconds; passed += kInterval) {
        if (world.shows(text)) seconds += kInterval;
        world.run(kInterval);
    }
    return seconds;
}

void SeatTest::expectPlayerAtTable() {
    // Runs the whole time instead of stopping at the first success, so that a late reply that
    // takes the table away is noticed too.
    world.run(kMaxWaitSeconds);
    ASSERT_TRUE(world.game().table().currentGame());
    EXPECT_EQ(world.game().table().currentTableId(), assignedTable());
}

void SeatTest::expectIdleInLobby() {
    world.run(2);
    EXPECT_TRUE(world.shows(kPlayButton));
    EXPECT_FALSE(isNoticeShown());
    EXPECT_EQ(world.game().table().currentGame(), nullptr);
    EXPECT_EQ(assignedTable(), "");
}

void SeatTest::loseConnection() {
    // The server refuses first, so an attempt to reconnect finds no way in until
    // `restoreConnection` undoes both steps.
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    ASSERT_TRUE(world.runUntil([this] { return !world.game().me().isLoggedIn(); }));
}

void SeatTest::restoreConnection() {
    world.xmppServer().acceptConnections();
    world.setNetwork(true);
}

void SeatTest::reconnectWithLink(const roles::DeepLinks::Link& link) {
    loseConnection();
    // `loseConnection` has waited for the logout, so the link arrives while the player has no
    // session.
    followLink(link);
    restoreConnection();
}

void SeatTest::tapWithoutConnection(const char* button) {
    world.run(0.5f);  // A new dialog ignores taps at first.
    world.gameServer().disconnect();
    ASSERT_TRUE(world.waitUntil([this] { return !world.game().me().isLoggedIn(); }));
    // The button must be on the screen here. The check after the tap proves that the game had not
    // logged in again, as the tap would then not test the offline case.
    world.stage().tap(engine::TestStage::centerOf(*on_screen::find(button)));
    ASSERT_FALSE(world.game().me().isLoggedIn());
    world.run(3);
}

void SeatTest::delayReply(const std::string& topic) {
    // With a probability of 1 and equal bounds nothing is left to chance: the delay is 8 seconds.
    world.gameServer().setFaultMode({.probability = 1,
                                     .faults = {practice::Fault::DelayRequest},
                                     .topic = topic,
                                     .min_request_delay_seconds = 8,
                                     .max_request_delay_seconds = 8});
}

void SeatTest::rejectAllRequests(const std::string& topic) {
    // The handler runs after this function has returned, so it keeps its own copy of the topic.
    world.xmppServer().on(topic, [topic](practice::ClientConnection& connection, const practice::Element& request) {
        connection.refuse(request, "<query xmlns='" + topic + "'><error>Busy</error></query>");
    });
}

void SeatTest::pushWaitingTable(practice::ClientConnection& connection, const std::string& table) {
    connection.push(
        "<query xmlns='yarvel:iq:tableinfo'><type>public</type><tablestate>wait_for_players</tablestate></query>",
        table);
    world.run(3);
}

std::shared_ptr<SeatTest::HeldRequest> SeatTest::holdNextRequest(const char* topic) {
    const auto held = std::make_shared<HeldRequest>();
    world.gameServer().interceptOnce(topic,
                                     [held](practice::ClientConnection& connection, const practice::Element& request) {
                                         // The request is stored before the connection because the
                                         // test's thread polls `connection`: once that is set, the
                                         // request can be read and answered.
                                         held->request = request;
                                         held->connection = &connection;
                                     });
    return held;
}
