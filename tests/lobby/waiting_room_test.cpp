/*
 * Drives the rooms in which players wait for a game, the matchmaking screen with its four seats
 * and the party room with its countdown, and checks both what is on screen and which requests
 * reach the practice server. Every test builds a world of its own, goes to a room, pushes messages
 * as the table would send them and lets time run. Small helpers read the seats and the countdown
 * from the scene and type party names through the edit box. Messages give times in milliseconds,
 * while the world runs in seconds. Worlds without robots let a test decide alone who joins and
 * leaves.
 */
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/social/chat.h"
#include "controller/social/nearby_party_discovery.h"
#include "lobby_world.h"
#include "support/processor_time.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr char kSearchingText[] = "Searching ...";
constexpr char kWaitingForAdminText[] = "WAITING FOR ADMIN TO START THE PARTY";

// Returns the texts next to the four seats, from top to bottom.
std::vector<std::string> seatTexts() {
    // The picture marks one window per seat. Heights grow upwards, so sorting from the greatest
    // down gives the order from top to bottom.
    std::vector<Node*> windows = on_screen::findPictures("playersearching.png");
    std::ranges::sort(windows, std::greater(), [](Node* window) { return TestStage::centerOf(*window).y; });
    std::vector<std::string> texts;
    for (Node* window : windows) {
        // Climbs from the window to the slot that contains it, because the name is a child of the
        // slot. Each window must lie inside a slot, or the climb would run past the root.
        Node* seat = window;
        while (!as<lobby::OpponentSlot>(seat)) seat = seat->parent();
        // The first label among the children is taken as the name, so a label placed before it in
        // the slot would change what the tests read. A hidden name gives an empty text.
        const auto name = std::ranges::find_if(seat->children(), [](const auto& child) { return as<Label>(child); });
        texts.push_back((*name)->isVisible() ? as<Label>(*name)->string() : "");
    }
    return texts;
}

TEST(MatchMaking, NewPlayersTakeTheSeatThatHasBeenFreeLongest) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    EXPECT_THAT(seatTexts(), testing::Each(kSearchingText));

    // The second "ann" is a repeated message about a player who is already seated. It must neither
    // take the fourth seat nor play the sound again, hence three balances and three sounds below.
    for (const char* name : {"ann", "bartholomew-the-great", "cleo", "ann"}) world.addPlayer(name);
    world.run(1);
    world.savePicture("matchmaking");
    // Long names are cut to ten characters and two dots: "bartholomew-the-great" becomes
    // "bartholome..".
    EXPECT_THAT(seatTexts(), ElementsAre("ann", "bartholome..", "cleo", kSearchingText));
    EXPECT_EQ(world.countTexts("1,200"), 3);
    EXPECT_EQ(world.playCount("UI_Matchmaking_v3"), 3);

    world.removePlayer("bartholomew-the-great");
    EXPECT_THAT(seatTexts(), ElementsAre("ann", kSearchingText, "cleo", kSearchingText));
    for (const char* name : {"dan", "eve", "fifth"}) world.addPlayer(name);
    world.run(1);
    // The fourth seat has been free since the start and the second only since the removal. So
    // "dan" takes the fourth, "eve" the second, and "fifth" finds no seat.
    EXPECT_THAT(seatTexts(), ElementsAre("ann", "eve", "cleo", "dan"));
}

TEST(MatchMaking, PlayingAgainShowsOnlyThePlayersStillAtTheTable) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    for (const char* name : {"ann", "bob"}) world.addPlayer(name);
    // The results carry bob's new balance, which the waiting room must show in place of the one he
    // joined with.
    world.pushFromTable(
        "broadcast:results",
        makeElement("allplayers", makeElement("players", makeElement("otherplayerid", LobbyWorld::idOf("bob")) +
                                                             makeElement("otherplayerupdatedmoney", "1700"))));
    // Ann leaves before the room is opened again, so only bob may be carried over, and he moves up
    // to the first seat.
    world.removePlayer("ann");
    LobbyWorld::lobby().startGame(true);
    world.run(1);
    EXPECT_THAT(seatTexts(), ElementsAre("bob", kSearchingText, kSearchingText, kSearchingText));
    EXPECT_EQ(world.countTexts("1,700"), 1) << "the balance after the last game";
}

TEST(MatchMaking, PlayersWhoLeaveImmediatelyAfterJoiningAreNeverShown) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    // Counted before anyone joins. The same number at the end shows that the short visits have
    // left no nodes behind in the scene.
    const int nodes = world.countObjects().nodes;
    for (const char* name : {"ann", "bob", "cleo", "dan", "eve"}) {
        world.addPlayer(name);
        world.removePlayer(name);
    }
    // No time passes between joining and leaving above. These four seconds would let a delayed
    // appearance or sound come through.
    world.run(4);
    EXPECT_THAT(seatTexts(), testing::Each(kSearchingText));
    EXPECT_EQ(world.playCount("UI_Matchmaking_v3"), 0);
    EXPECT_EQ(world.countObjects().nodes, nodes);
}

TEST(MatchMaking, PlayerPortraitsMoveToTheBottomOfTheScreenWhenTheGameIsAnnounced) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    world.addPlayer("ann");
    world.addPlayer("bob");
    world.pushFromTable("broadcast:gameinfo", "");
    // Bob leaves after the announcement, when the group of players is already settled, so his
    // portrait must stay.
    world.removePlayer("bob");
    world.run(1);
    EXPECT_THAT(seatTexts(), ElementsAre("ann", "bob", kSearchingText, kSearchingText));

    world.run(3);
    // The windows of the seats have gone by now, so `seatTexts` finds nothing. The portraits are
    // searched for by name instead.
    EXPECT_THAT(seatTexts(), testing::IsEmpty());
    EXPECT_LT(TestStage::centerOf(*on_screen::find("ann")).y, 170);
    // Runs until the scrolling town has repeated several times.
    for (int second = 0; second < 8; ++second) {
        const auto houses = on_screen::findPictures("house_middle_layer_1.png");
        ASSERT_FALSE(houses.empty());
        // The reference keeps the house alive while time runs, even if the scene drops it when the
        // town repeats. Its position can then still be read afterwards.
        const Ref<Node> house = houses.front();
        const float before = TestStage::centerOf(*house).x;
        world.run(1);
        EXPECT_NE(TestStage::centerOf(*house).x, before);
    }
    world.savePicture("travelling");
}

// Finds the number as the yellow label beside the prefix, so the colour is what tells it apart
// from its neighbours. The prefix must be on screen. If no yellow label is found, the test fails
// with a list of the visible texts and gets -1.
int secondsToStart(LobbyWorld& world) {
    const Node& prefix = *on_screen::find("STARTING IN ");
    for (const auto& child : prefix.parent()->children()) {
        const auto* label = as<Label>(child);
        if (label && label->color() == colors::yellow) return std::stoi(label->string());
    }
    ADD_FAILURE() << testing::PrintToString(world.texts());
    return -1;
}

// Enters a name as a player would, replacing the old text. Return ends the input, and processing
// until idle lets a resulting request reach the server before the caller counts it.
void typeName(LobbyWorld& world, const std::string& name) {
    auto* field = on_screen::findNode<EditBox>();
    world.tap(*field);
    field->setString("");
    world.type(name);
    world.stage().pressReturn();
    world.processUntilIdle();
}

// Reads the newest request. At least one must have been received, because the last element of an
// empty list may not be read.
std::string lastSentPartyName(LobbyWorld& world) {
    return world.gameServer().receivedStanzas("setpartyconfig").back()["query"]["party_name"].text;
}

TEST(PartyRoom, AdminCanRenameThePartyExtendTheCountdownAndStartTheGame) {
    LobbyWorld world;
    world.tap(kPartyButton);
    world.run(0.5f);
    world.tap("NEW PARTY");
    ASSERT_TRUE(world.waitFor("PARTY CREATED"));
    EXPECT_TRUE(world.shows(world.gameServer().playerInfo().party_code));
    // A new party is named after its creator. Only the first ten characters are compared, so
    // whatever follows them does not matter.
    EXPECT_EQ(lastSentPartyName(world).substr(0, 10), world.game().me().getMyName().substr(0, 10));
    EXPECT_FALSE(world.shows(kWaitingForAdminText));

    typeName(world, "Quiz Night");
    EXPECT_EQ(lastSentPartyName(world), "Quiz Night");
    // Empty names and names of blanks are not sent, and the field returns to the last valid name.
    // The count stays at 2: one request at creation and one for "Quiz Night".
    for (const char* empty : {"", "  "}) typeName(world, empty);
    EXPECT_EQ(world.requestCount("setpartyconfig"), 2);
    EXPECT_EQ(on_screen::findNode<EditBox>()->string(), "Quiz Night");

    world.run(10);
    world.savePicture("party-admin");
    EXPECT_EQ(world.countTexts("3"), 1) << "the player and two robots";
    const int before = secondsToStart(world);
    // About ten seconds of the initial minute have passed.
    EXPECT_NEAR(before, 50, 2);
    // Moves the clock forward by ten minutes until the test ends. A countdown based on that clock
    // would have dropped to zero.
    const TestClock corrected(unixTime() + 600);
    world.run(1);
    EXPECT_NEAR(secondsToStart(world), before, 1) << "the countdown must ignore corrections of the phone's clock";
    world.tap("+1 MIN");
    // The extension is added to what is left: with 50 seconds remaining, about 110 must be shown.
    EXPECT_NEAR(secondsToStart(world), before + 60, 1);

    world.tap("START NOW");
    EXPECT_FALSE(world.shows("PARTY CREATED"));
    ASSERT_TRUE(world.waitFor("BID NOW", 6));
    world.run(0.5f);
    world.tap("pc_infoicon.png");
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::PartyInfo));
}

TEST(PartyRoom, AdminControlsAppearOnlyWhenThePlayerBecomesAdmin) {
    LobbyWorld world;
    // This party belongs to another admin, so the player begins as a guest.
    world.goToParty("1111");
    world.savePicture("party-guest");
    const char* const controls[] = {"START NOW", "+1 MIN", "PUBLISH FOR NEARBY", "party_editicon.png"};
    for (const char* control : controls) EXPECT_FALSE(world.shows(control)) << control;
    EXPECT_TRUE(world.shows(kWaitingForAdminText));
    EXPECT_TRUE(world.shows("Team Pixel"));
    EXPECT_FALSE(world.shows("yq_mainscreen_trophy.png"));

    world.pushFromTable("broadcast:setpartyconfig", makeElement("party_name", "Renamed"));
    EXPECT_TRUE(world.shows("Renamed"));

    const std::string admin = world.game().table().currentGame()->getPartyAdmin();
    // One message both removes the old admin and names the player as the new owner. The controls
    // must appear without the room being entered again.
    world.pushFromTable("updateseat",
                        makeElement("leave", admin) + makeElement("table_owner", world.game().me().myBareJid()));
    for (const char* control : controls) EXPECT_TRUE(world.shows(control)) << control;
    EXPECT_FALSE(world.shows(kWaitingForAdminText));
}

TEST(PartyRoom, OnlyTheAdminsDeviceSendsTheStartRequestWhenTheCountdownEnds) {
    const struct {
        const char* code;  // empty for the player's own party
        bool hasGuest;
        // The expected number of start requests. Only an admin with at least one guest may send
        // one: without guests there is no game to start, and a guest leaves the start to the
        // admin.
        int requests;
    } cases[] = {{"", false, 0}, {"", true, 1}, {"1111", true, 0}};
    for (const auto& [code, hasGuest, requests] : cases) {
        SCOPED_TRACE(std::string(*code ? "party of another admin" : "own party") +
                     (hasGuest ? ", with a guest" : ", without guests"));
        LobbyWorld world(LobbyWorld::withoutRobots());
        world.goToParty(code);
        if (hasGuest) world.addPlayer("ann");
        world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "3000"));
        // Twice the 3 seconds of the countdown, so a request sent more than once would be counted
        // too. The display must stop at 0 and not become negative.
        world.run(6);
        EXPECT_EQ(world.requestCount("startgame"), requests);
        EXPECT_EQ(secondsToStart(world), 0);
    }
}

TEST(PartyRoom, ExtensionInTheLastSecondPostponesTheStartUnlessTheServerRejectsIt) {
    for (const std::string reply : {"accepted", "rejected", "lost with the connection"}) {
        SCOPED_TRACE("The extension is " + reply);
        LobbyWorld world(LobbyWorld::withoutRobots());
        world.goToParty();
        world.addPlayer("ann");
        // Holds the reply back until the test calls it. The request is copied because it is used
        // after the handler has returned, while the connection is only referred to and must still
        // exist at the call.
        std::function<void()> sendReply;
        world.gameServer().interceptOnce(
            "extendautogamestart", [&](practice::ClientConnection& connection, const practice::Element& request) {
                sendReply = [&connection, request, reply] {
                    reply == "accepted" ? connection.answer(request) : connection.refuse(request);
                };
            });
        world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "2000"));
        world.tap("+1 MIN");
        // The countdown of 2 seconds runs out in this time, but the extension is unanswered, so
        // the start must wait.
        world.run(5);
        EXPECT_EQ(world.requestCount("startgame"), 0);

        if (reply == "accepted" || reply == "rejected") {
            sendReply();
        } else {
            // The reply is never sent in this case. The second "activetable" request shows that
            // the game has connected again and asked for its table.
            world.gameServer().disconnect();
            ASSERT_TRUE(world.runUntil([&] { return world.requestCount("activetable") > 1; }));
            world.run(1);
            // Ann is added again after the reconnection, because the countdown sends a start
            // request only if there is a guest.
            world.addPlayer("ann");
        }
        if (reply != "rejected") {
            world.run(2);  // The new time can arrive later than the reply.
            // The new time is 5 seconds. After 3 there may be no request, and after 3 more there
            // must be exactly one. After a rejection this part is skipped, and the old countdown,
            // already over, leads to the start.
            world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "5000"));
            world.run(3);
            EXPECT_EQ(world.requestCount("startgame"), 0);
        }
        world.run(3);
        EXPECT_EQ(world.requestCount("startgame"), 1);
    }
}

TEST(PartyRoom, AdminCanStartThePartyAfterTheCountdownHasEnded) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "1000"));
    // The countdown ends while the admin is alone, so it sends nothing by itself. The button must
    // still work afterwards, even though a guest has come and gone.
    world.run(2);
    world.addPlayer("ann");
    world.removePlayer("ann");
    world.tap("START NOW");
    EXPECT_EQ(world.requestCount("startgame"), 1);
}

TEST(PartyRoom, CountdownStartsWhenTheExtensionArrivesEvenIfTheAppIsInTheBackground) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    world.addPlayer("ann");
    // Pushes the new time while the game is paused, lets 20 seconds pass and then resumes it. A
    // countdown that began only on return would be 20 seconds late.
    const auto postponeStartInBackground = [&](const char* millisecondsToStart) {
        director().pause();
        world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", millisecondsToStart));
        world.step(20);
        director().resume();
        world.processUntilIdle();
    };
    postponeStartInBackground("50000");
    // 50 seconds less the 20 in the background leave 30.
    EXPECT_NEAR(secondsToStart(world), 30, 1);
    // Only 10 seconds against 20 in the background: the countdown is already over on return, so
    // the start request must follow at once.
    postponeStartInBackground("10000");
    world.run(2);
    EXPECT_EQ(world.requestCount("startgame"), 1);
}

TEST(PartyRoom, CanBeJoinedAfterTheStartCountdownHasEnded) {
    LobbyWorld world;
    // The empty reply accepts the request for a seat without describing the table, so the test can
    // push a description of its own with a timeout of 0.
    world.gameServer().answerOnce("jointable", "");
    world.game().seatManager().joinPublicTable("party", "2468");
    world.processUntilIdle();
    world.gameServer().push("yarvel:iq:tableinfo",
                            makeElement("type", "party") + makeElement("tablestate", "wait_for_players") +
                                makeElement("timeout", "0") + makeElement("party_name", "Night owls"));
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS", 3));
    world.run(0.5f);
    world.savePicture("party-late");
    EXPECT_TRUE(world.shows("Night owls"));
    // With no time left, the room shows this text instead of a countdown.
    EXPECT_TRUE(world.shows("WAITING FOR PLAYERS..."));
}

// The bidding can begin without a preceding `gameinfo` message.
TEST(PartyRoom, StartNoticeAndKeyboardCloseWhenTheBiddingStarts) {
    for (const bool starts : {false, true}) {
        LobbyWorld world(LobbyWorld::withoutRobots());
        world.goToParty();
        world.addPlayer("ann");
        world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "3000"));
        // One pass has the start notice open and the other the keyboard. The bidding must close
        // whichever is there.
        if (starts) {
            // The empty reply confirms the start and nothing more, so the bidding follows from the
            // message pushed below.
            world.gameServer().answerOnce("startgame", "");
            world.tap("START NOW");
            EXPECT_TRUE(world.shows("Starting Party"));
        } else {
            world.tap(*on_screen::findNode<EditBox>());
        }
        world.pushFromTable("broadcast:bidcategory", makeElement("listlength", "1") + makeElement("bidvalue", "100") +
                                                         makeElement("timeout", "9000") +
                                                         makeElement("category", makeElement("name", "Owls")));
        ASSERT_TRUE(world.waitFor("BID NOW", 1));
        EXPECT_FALSE(world.shows("Starting Party"));
        EXPECT_FALSE(director().input().textInputTarget());
        // Runs past the 3 seconds of the old countdown, which must end with the room. Otherwise it
        // would show the notice over the bidding or send a start request of its own.
        world.run(4);
        EXPECT_FALSE(world.shows("Starting Party"));
        EXPECT_EQ(world.requestCount("startgame"), starts ? 1 : 0);
    }
}

TEST(PartyRoom, DoesNotAnnounceTheStartWhileThePlayerIsOffline) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    world.addPlayer("ann");
    world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "3000"));
    world.gameServer().disconnect();
    // The server stops receiving as well, so the game cannot recover before the countdown has run
    // out.
    world.xmppServer().setReceiving(false);
    // Eight seconds cover the countdown of 3 seconds with room to spare. The notice would promise
    // a start that the offline player cannot take part in.
    EXPECT_FALSE(world.waitFor("Starting Party", 8));
    EXPECT_TRUE(world.shows("Retrying To Connect"));
}

TEST(PartyRoom, ExpiredStartCountdownRunsAgainAfterAnExtension) {
    LobbyWorld world;
    world.goToParty("1111");
    world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "0"));
    EXPECT_TRUE(world.shows("WAITING FOR PLAYERS..."));
    world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "30000"));
    world.run(3.1f);
    EXPECT_FALSE(world.shows("WAITING FOR PLAYERS..."));
    // 30 seconds less the 3.1 that have passed leave about 27, so the countdown really runs again
    // and does not just show a new number.
    EXPECT_NEAR(secondsToStart(world), 27, 1);
}

// The server does not always send the remaining time with an extension.
TEST(PartyRoom, ExtensionWithoutAStartTimeAddsAMinuteToTheCountdown) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    const int before = secondsToStart(world);
    // This message has no "timetostart", so the room must work out the new time from what it
    // shows: 40 seconds left would become 100.
    world.pushFromTable("broadcast:extendautogamestart", makeElement("extendtime", "60000"));
    ASSERT_TRUE(world.shows("START NOW") && world.shows("+1 MIN"));
    EXPECT_NEAR(secondsToStart(world), before + 60, 1);
}

TEST(PartyRoom, PublishNearbyCheckBoxStaysTickedUntilPublishingHasStopped) {
    LobbyWorld world;
    world.goToParty();
    const Ref<CheckBox> box = on_screen::findNode<CheckBox>();
    world.tap(*box);
    EXPECT_TRUE(world.shows("Publishing for Nearby ..."));
    world.run(2.5f);
    box->setSelected(true);
    // This tap on the ticked box asks for an end to publishing. The tick has to stay until the
    // call below reports that it has ended.
    world.tap(*box);
    EXPECT_TRUE(box->isSelected());
    world.game().nearbyPartyDiscovery().deselectParallaxCheckBox(false);
    EXPECT_FALSE(box->isSelected());
}

TEST(PartyRoom, ChatButtonReturnsToItsPositionAfterSeveralMessages) {
    LobbyWorld world;
    world.goToParty("1111");
    // Looks the button up anew at each call, so the height is the current one.
    const auto height = [] { return TestStage::centerOf(*on_screen::find("chatbtn.png")).y; };
    const float resting = height();
    for (int message = 0; message < 4; ++message) {
        world.lobby().animateChatButton();
        world.run(0.2f);
        // Each message lifts the button about 30 above its resting place, not above where the
        // previous jump left it. Otherwise four quick messages would move it higher and higher.
        EXPECT_NEAR(height(), resting + 30, 6);
    }
    EXPECT_TRUE(world.shows("chatalert.png"));
    world.game().chat().turnChatExcalmationOff();
    // Compared exactly, because turning the mark off must put the button back and not leave it
    // somewhere in its jump.
    EXPECT_EQ(height(), resting);
    EXPECT_FALSE(world.shows("chatalert.png"));
}

TEST(PartyRoom, TypedPartyNameIsKeptWhenAnotherPlayerLeavesTheParty) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    world.addPlayer("ann");
    auto* field = on_screen::findNode<EditBox>();
    world.tap(*field);
    field->setString("");
    world.type("Quiz");
    // Ann leaves in the middle of typing. If the update replaced the field's text or took away its
    // focus, the name sent would not be "Quiz Night".
    world.removePlayer("ann");
    world.type(" Night");
    world.stage().pressReturn();
    world.processUntilIdle();
    EXPECT_EQ(lastSentPartyName(world), "Quiz Night");
}

TEST(PartyRoom, AdminSeesTheNewPartyNameIfAPlayerLeavesBeforeTheServerConfirmsIt) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    world.addPlayer("ann");
    // The handler does nothing, so the new name is sent but never confirmed. Ann's departure then
    // updates the room while the server still has the old name.
    world.gameServer().interceptOnce("setpartyconfig", [](auto&, const auto&) {});
    typeName(world, "Quiz Night");
    world.removePlayer("ann");
    // The first message confirms the name, and the second reports none. In both cases the field
    // must keep what the admin typed.
    for (const char* name : {"Quiz Night", "False"}) {  // "False" means that the party has no name.
        world.pushFromTable("broadcast:setpartyconfig", makeElement("party_name", name));
        EXPECT_EQ(on_screen::findNode<EditBox>()->string(), "Quiz Night");
    }
}

TEST(PartyRoom, PartyNameEnteredWhileTheRoomClosesIsNotSentToTheServer) {
    LobbyWorld world;
    world.goToParty();
    const int namesSent = world.requestCount("setpartyconfig");
    world.tap(*on_screen::findNode<EditBox>());
    world.type("x");
    world.stage().pressReturn();
    // The room closes right after Return, before anything has been processed, so the name is still
    // on its way from the field. It must be dropped, and the count stays as it was.
    world.lobby().startGame(false);
    world.processUntilIdle();
    EXPECT_EQ(world.requestCount("setpartyconfig"), namesSent);
}

TEST(WaitingRoom, ProcessingTimeIsProportionalToTheNumberOfPlayers) {
    // Measures only the message and the second after it. Building the world and the message
    // happens before, so that their cost does not blur the comparison.
    const auto secondsFor = [](const std::string& type, int count) {
        LobbyWorld world(LobbyWorld::withoutRobots());
        type == "party" ? world.goToParty() : world.goToMatchMaking();
        std::string players;
        for (int i = 0; i < count; ++i) {
            const std::string name = "p" + std::to_string(i);
            // Every player has a distinct id, so none is skipped as a repetition and the work
            // really grows with the count.
            players +=
                makeElement("player", makeElement("playerid", LobbyWorld::idOf(name)) +
                                          makeElement("playername", name) + makeElement("player_state", "playing"));
        }
        return processorSeconds([&] {
            world.pushFromTable("tableinfo",
                                makeElement("type", type) + makeElement("tablestate", "wait_for_players") + players);
            world.run(1);
        });
    };
    for (const char* type : {"public", "party"}) {
        // Eight times as many players should take about eight times as long. The limit of 16
        // leaves room for uneven measurements, while quadratic work would take about 64 times as
        // long and fail.
        EXPECT_LT(secondsFor(type, 2000), 16 * secondsFor(type, 250)) << type;
    }
}

}  // namespace
