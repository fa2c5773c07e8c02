/*
 * Drives the two rooms in which a player waits for a game, match making among strangers and the
 * party room, and checks what the screen shows and which requests reach the server. A test builds
 * a LobbyWorld, brings it into a room, feeds it arrivals, departures and server messages, and
 * reads the scene again, with run() in between where something needs time to appear. Seats are
 * found by picture and height and the countdown by label colour, so these checks depend on how the
 * scene is laid out. The last test measures processor time instead.
 */
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/social/chat.h"
#include "controller/social/nearby.h"
#include "lobby_world.h"
#include "support/processor_time.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr char kSearching[] = "Searching ...";
constexpr char kAdminsWait[] = "WAITING FOR ADMIN TO START THE PARTY";

// Returns the texts next to the four seats, from top to bottom.
std::vector<std::string> seatTexts() {
    std::vector<Node*> windows = sight::findPictures("playersearching.png");
    // Sorting by descending y gives the order from top to bottom, because y grows upwards in the
    // scene.
    std::ranges::sort(windows, std::greater(), [](Node* window) { return Stage::middleOf(*window).y; });
    std::vector<std::string> texts;
    for (Node* window : windows) {
        // The picture lies somewhere below its seat, so the loop climbs until the cast to Seat
        // succeeds. It has no other end: a window picture must have a Seat above it.
        Node* seat = window;
        while (!as<lobby::Seat>(seat)) seat = seat->parent();
        // The name is the first Label among the direct children of the seat. A label placed before
        // it there would be read in its place.
        const auto name = std::ranges::find_if(seat->children(), [](const auto& child) { return as<Label>(child); });
        // A hidden name gives an empty text instead of being skipped, so the list keeps one entry
        // per seat.
        texts.push_back((*name)->isVisible() ? as<Label>(*name)->string() : "");
    }
    return texts;
}

TEST(MatchMaking, StrangersTakeTheSeatThatHasBeenFreeLongest) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    EXPECT_THAT(seatTexts(), testing::Each(kSearching));

    // "ann" comes twice but takes one seat, so these four arrivals give three names, three amounts
    // and three sounds.
    for (const char* name : {"ann", "bartholomew-the-great", "cleo", "ann"}) world.arrives(name);
    world.run(1);
    world.savePicture("matchmaking");
    // A long name is cut to its first ten letters and two dots.
    EXPECT_THAT(seatTexts(), ElementsAre("ann", "bartholome..", "cleo", kSearching));
    EXPECT_EQ(world.countOfText("1,200"), 3);
    EXPECT_EQ(world.timesPlayed("UI_Matchmaking_v3"), 3);

    world.leaves("bartholomew-the-great");
    EXPECT_THAT(seatTexts(), ElementsAre("ann", kSearching, "cleo", kSearching));
    for (const char* name : {"dan", "eve", "fifth"}) world.arrives(name);
    world.run(1);
    // The fourth seat has been free since the room opened, the second only since the departure
    // above. So "dan" gets the fourth, "eve" the second, and "fifth" finds no seat.
    EXPECT_THAT(seatTexts(), ElementsAre("ann", "eve", "cleo", "dan"));
}

TEST(MatchMaking, PlayingAgainShowsOnlyThoseWhoHaveStayed) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    for (const char* name : {"ann", "bob"}) world.arrives(name);
    // The results name only "bob", with 1700 as the new amount. Arrivals start with 1,200, so the
    // 1,700 expected below can only come from this message.
    world.say("broadcast:results", tag("allplayers", tag("players", tag("otherplayerid", LobbyWorld::idOf("bob")) +
                                                                        tag("otherplayerupdatedmoney", "1700"))));
    world.leaves("ann");
    LobbyWorld::lobby().startGame(true);
    world.run(1);
    // "bob" sat second and now comes first: the seats are filled anew with those who stayed,
    // without a gap for "ann".
    EXPECT_THAT(seatTexts(), ElementsAre("bob", kSearching, kSearching, kSearching));
    EXPECT_EQ(world.countOfText("1,700"), 1) << "what the last game has left them";
}

TEST(MatchMaking, WhoLeavesBeforeBeingAnnouncedIsNeverNamedAndLeavesNothingBehind) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    // Counted before the first arrival, so that a node left over from one of the five visits shows
    // up as a difference at the end.
    const int nodes = world.counts().nodes;
    for (const char* name : {"ann", "bob", "cleo", "dan", "eve"}) {
        world.arrives(name);
        world.leaves(name);
    }
    // Four seconds give an announcement that is still pending the time to appear, and to play its
    // sound, before the checks.
    world.run(4);
    EXPECT_THAT(seatTexts(), testing::Each(kSearching));
    EXPECT_EQ(world.timesPlayed("UI_Matchmaking_v3"), 0);
    EXPECT_EQ(world.counts().nodes, nodes);
}

TEST(MatchMaking, WhenTheGameIsAnnouncedThePlayersComeDownToTheRoadAndTheTownTravels) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    world.arrives("ann");
    world.arrives("bob");
    world.say("broadcast:gameinfo", "");
    // "bob" leaves after the game has been announced, and his name must still stand in its seat:
    // from then on a departure no longer empties a seat.
    world.leaves("bob");
    world.run(1);
    EXPECT_THAT(seatTexts(), ElementsAre("ann", "bob", kSearching, kSearching));

    world.run(3);
    // The seat windows have gone by now, so the list itself is empty, not just its texts. The name
    // "ann" is still on the screen, but low down.
    EXPECT_THAT(seatTexts(), testing::IsEmpty());
    EXPECT_LT(Stage::middleOf(*sight::find("ann")).y, 170);
    // Runs until the scrolling town has repeated several times.
    for (int second = 0; second < 8; ++second) {
        const auto houses = sight::findPictures("house_middle_layer_1.png");
        ASSERT_FALSE(houses.empty());
        // The Ref holds the house during the second that follows, even if the scrolling takes it
        // out of the scene. Each round picks a house afresh.
        const Ref<Node> house = houses.front();
        const float before = Stage::middleOf(*house).x;
        world.run(1);
        EXPECT_NE(Stage::middleOf(*house).x, before);
    }
    world.savePicture("travelling");
}

// Reads the countdown from the first yellow label beside "STARTING IN ". That prefix must be on
// the screen, since the result of the search is dereferenced at once. Without a yellow label the
// test fails and gets -1, which no running countdown shows.
int secondsToStart(LobbyWorld& world) {
    const Node& prefix = *sight::find("STARTING IN ");
    for (const auto& child : prefix.parent()->children()) {
        const auto* label = as<Label>(child);
        if (label && label->color() == colors::yellow) return std::stoi(label->string());
    }
    ADD_FAILURE() << testing::PrintToString(world.texts());
    return -1;
}

// Enters a name as a player would, by tapping the field, typing and pressing return. The old text
// is removed first, because typing adds to what the field holds. An empty name thus means pressing
// return in an empty field.
void typeName(LobbyWorld& world, const std::string& name) {
    auto* field = sight::findNode<EditBox>();
    world.tap(*field);
    field->setString("");
    world.type(name);
    world.stage().pressReturn();
    world.settle();
}

// Takes the latest name the server has heard, so at least one "setpartyconfig" must have been sent
// before.
std::string lastNameSent(LobbyWorld& world) {
    return world.house().heard("setpartyconfig").back()["query"]["party_name"].text;
}

TEST(PartyRoom, APartyIsMadeNamedProlongedAndStarted) {
    LobbyWorld world;
    world.tap(kPartyButton);
    world.run(0.5f);
    world.tap("NEW PARTY");
    ASSERT_TRUE(world.waitFor("PARTY CREATED"));
    EXPECT_TRUE(world.shows(world.house().person().party_code));
    // The party gets a first name without any typing, and it begins with the player's own. Only
    // ten characters are compared.
    EXPECT_EQ(lastNameSent(world).substr(0, 10), world.game().me().getMyName().substr(0, 10));
    EXPECT_FALSE(world.shows(kAdminsWait));

    typeName(world, "Quiz Night");
    EXPECT_EQ(lastNameSent(world), "Quiz Night");
    // An empty name is not sent: the count stays at two, one from the creation and one from "Quiz
    // Night", and the field shows the last name again.
    typeName(world, "");
    EXPECT_EQ(world.asked("setpartyconfig"), 2);
    EXPECT_EQ(sight::findNode<EditBox>()->string(), "Quiz Night");

    world.run(10);
    world.savePicture("party-admin");
    EXPECT_EQ(world.countOfText("3"), 1) << "two robots have come";
    const int before = secondsToStart(world);
    EXPECT_NEAR(before, 50, 2);
    // Moves the clock forward by 600 while the countdown runs. The remaining time must not jump
    // with it, so it cannot be a plain difference from the current time of day.
    const TestClock corrected(currentTime() + 600);
    world.run(1);
    EXPECT_NEAR(secondsToStart(world), before, 1) << "a phone sets its clock by itself";
    world.tap("+1 MIN");
    EXPECT_NEAR(secondsToStart(world), before + 60, 1);

    world.tap("START NOW");
    EXPECT_FALSE(world.shows("PARTY CREATED"));
    ASSERT_TRUE(world.waitFor("BID NOW", 6));
    world.run(0.5f);
    world.tap("pc_infoicon.png");
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::PartyInfo));
}

TEST(PartyRoom, AGuestSeesNoneOfTheAdminsControlsUntilTheAdminLeaves) {
    LobbyWorld world;
    world.goToParty("1111");
    world.savePicture("party-guest");
    const char* const controls[] = {"START NOW", "+1 MIN", "PUBLISH FOR NEARBY", "party_editicon.png"};
    for (const char* control : controls) EXPECT_FALSE(world.shows(control)) << control;
    EXPECT_TRUE(world.shows(kAdminsWait));
    EXPECT_TRUE(world.shows("Team Pixel"));
    EXPECT_FALSE(world.shows("yq_mainscreen_trophy.png"));

    world.say("broadcast:setpartyconfig", tag("party_name", "Renamed"));
    EXPECT_TRUE(world.shows("Renamed"));

    // The admin is looked up before the message that removes him. The same message names the
    // player as the new owner, which turns the guest into the admin.
    const std::string admin = world.game().table().currentGame()->getPartyAdmin();
    world.say("updateseat", tag("leave", admin) + tag("table_owner", world.game().me().myBareJid()));
    for (const char* control : controls) EXPECT_TRUE(world.shows(control)) << control;
    EXPECT_FALSE(world.shows(kAdminsWait));
}

TEST(PartyRoom, AtZeroTheAdminAloneAsksForTheStartUnlessNobodyHasCome) {
    // Alone in an own party nothing is requested, with a guest exactly one start is, and in the
    // party of somebody else none is, even with a guest.
    const struct {
        const char* code;  // empty for the player's own party
        bool hasGuest;
        int requests;
    } cases[] = {{"", false, 0}, {"", true, 1}, {"1111", true, 0}};
    for (const auto& [code, hasGuest, requests] : cases) {
        SCOPED_TRACE(std::string(code) + (hasGuest ? " with a guest" : " without"));
        LobbyWorld world(LobbyWorld::withoutRobots());
        world.goToParty(code);
        if (hasGuest) world.arrives("ann");
        // The time is in milliseconds, so zero comes after three seconds. The six seconds below go
        // well past it, which would reveal a repeated request or a countdown that runs below zero.
        world.say("broadcast:extendautogamestart", tag("timetostart", "3000"));
        world.run(6);
        EXPECT_EQ(world.asked("startgame"), requests);
        EXPECT_EQ(secondsToStart(world), 0);
    }
}

TEST(PartyRoom, IsOpenToWhoComesAfterTheCountdown) {
    LobbyWorld world;
    // The empty answer grants the request without describing the table. The room can therefore
    // only come from the message pushed below, whose timeout of 0 says that the countdown is
    // already over.
    world.house().answerOnce("jointable", "");
    world.game().joining().joinPublicTable("party", "2468");
    world.settle();
    world.house().push("yarvel:iq:tableinfo", tag("type", "party") + tag("tablestate", "wait_for_players") +
                                                  tag("timeout", "0") + tag("party_name", "Night owls"));
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS", 3));
    world.run(0.5f);
    world.savePicture("party-late");
    EXPECT_TRUE(world.shows("Night owls"));
    EXPECT_TRUE(world.shows("WAITING FOR PLAYERS..."));
}

// The bidding can begin without a preceding `gameinfo` message.
TEST(PartyRoom, ItsCountdownItsNoticeAndItsKeyboardEndWithIt) {
    // One round leaves the room with the start notice open, the other with the name field being
    // edited.
    for (const bool starts : {false, true}) {
        LobbyWorld world(LobbyWorld::withoutRobots());
        world.goToParty();
        world.arrives("ann");
        world.say("broadcast:extendautogamestart", tag("timetostart", "3000"));
        if (starts) {
            world.house().answerOnce("startgame", "");
            world.tap("START NOW");
            EXPECT_TRUE(world.shows("Starting Party"));
        } else {
            world.tap(*sight::findNode<EditBox>());
        }
        world.say("broadcast:bidcategory", tag("listlength", "1") + tag("bidvalue", "100") + tag("timeout", "9000") +
                                               tag("category", tag("name", "Owls")));
        ASSERT_TRUE(world.waitFor("BID NOW", 1));
        EXPECT_FALSE(world.shows("Starting Party"));
        EXPECT_FALSE(director().input().textTaker());
        // Four seconds outlast the countdown of three. If it survived the room, it would send
        // another "startgame"; only the tap may account for one.
        world.run(4);
        EXPECT_FALSE(world.shows("Starting Party"));
        EXPECT_EQ(world.asked("startgame"), starts ? 1 : 0);
    }
}

TEST(PartyRoom, AGuestsCountdownGoesOnAfterAnExtensionThatCameLate) {
    LobbyWorld world;
    world.goToParty("1111");
    world.say("broadcast:extendautogamestart", tag("timetostart", "0"));
    EXPECT_TRUE(world.shows("WAITING FOR PLAYERS..."));
    world.say("broadcast:extendautogamestart", tag("timetostart", "30000"));
    // Of the 30 seconds just granted 3.1 have passed, which leaves about 27. A countdown that had
    // stopped for good at zero would not move.
    world.run(3.1f);
    EXPECT_FALSE(world.shows("WAITING FOR PLAYERS..."));
    EXPECT_NEAR(secondsToStart(world), 27, 1);
}

TEST(PartyRoom, TheNearbyBoxKeepsItsTickUntilTheServiceHasStopped) {
    LobbyWorld world;
    world.goToParty();
    const Ref<CheckBox> box = sight::findNode<CheckBox>();
    world.tap(*box);
    EXPECT_TRUE(world.shows("Publishing for Nearby ..."));
    world.run(2.5f);
    // Tapping the ticked box does not untick it. The tick goes only when deselectParallaxCheckBox
    // is called.
    box->setSelected(true);
    world.tap(*box);
    EXPECT_TRUE(box->isSelected());
    world.game().nearby().deselectParallaxCheckBox(false);
    EXPECT_FALSE(box->isSelected());
}

TEST(PartyRoom, ChatBouncesItsButtonWithoutMakingItClimb) {
    LobbyWorld world;
    world.goToParty("1111");
    const auto height = [] { return Stage::middleOf(*sight::find("chatbtn.png")).y; };
    const float resting = height();
    // The messages come 0.2 seconds apart, while the button is still in the air. Each bounce has
    // to start from the resting height; starting from the current one, the rises would add up.
    for (int message = 0; message < 4; ++message) {
        world.lobby().animateChatButton();
        world.run(0.2f);
        EXPECT_NEAR(height(), resting + 30, 6);
    }
    EXPECT_TRUE(world.shows("chatalert.png"));
    world.game().chat().turnChatExcalmationOff();
    EXPECT_EQ(height(), resting);
    EXPECT_FALSE(world.shows("chatalert.png"));
}

TEST(PartyRoom, ANameThatIsBeingTypedOutlastsAGuestsLeaving) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    world.arrives("ann");
    auto* field = sight::findNode<EditBox>();
    world.tap(*field);
    field->setString("");
    world.type("Quiz");
    // The departure falls in the middle of the typing. The field must keep both its text and the
    // keyboard, or " Night" would not join "Quiz".
    world.leaves("ann");
    world.type(" Night");
    world.stage().pressReturn();
    world.settle();
    EXPECT_EQ(lastNameSent(world), "Quiz Night");
}

TEST(PartyRoom, ANameThatIsEnteredAsTheRoomClosesGoesNowhere) {
    LobbyWorld world;
    world.goToParty();
    const int namesSent = world.asked("setpartyconfig");
    world.tap(*sight::findNode<EditBox>());
    world.type("x");
    world.stage().pressReturn();
    // The room closes directly after return is pressed, with no frame run by the test in between.
    // The name must then be dropped, so the count stays as it was.
    world.lobby().startGame(false);
    world.settle();
    EXPECT_EQ(world.asked("setpartyconfig"), namesSent);
}

TEST(WaitingPlayers, CostTheSameEachHoweverManyComeAtOnce) {
    // Only the handling of the message and the second after it are measured. Building the world
    // and the text happens before, so it does not blur the comparison.
    const auto secondsFor = [](const std::string& type, int count) {
        LobbyWorld world(LobbyWorld::withoutRobots());
        type == "party" ? world.goToParty() : world.goToMatchMaking();
        std::string players;
        for (int i = 0; i < count; ++i) {
            const std::string name = "p" + std::to_string(i);
            players += tag("player", tag("playerid", LobbyWorld::idOf(name)) + tag("playername", name) +
                                         tag("player_state", "playing"));
        }
        return processorSeconds([&] {
            world.say("tableinfo", tag("type", type) + tag("tablestate", "wait_for_players") + players);
            world.run(1);
        });
    };
    for (const char* type : {"public", "party"}) {
        // Four times as many players should cost about four times as much. The limit of six leaves
        // room for noise, while quadratic work would come to about sixteen.
        EXPECT_LT(secondsFor(type, 1000), 6 * secondsFor(type, 250)) << type;
    }
}

}  // namespace
