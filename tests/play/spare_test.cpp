/*
 * Exercises the seats around a table, the positions at the question board, a countdown badge and
 * the paging of a strip of players. Tests that put objects on the screen call start() first, then
 * add them to the main layer and let the world run until the expected texts or pictures appear or
 * vanish. The other tests only compare computed numbers.
 */
#include "engine/engine.h"
#include "play/spare/player_positions.h"
#include "play/spare/relearning_countdown.h"
#include "play/spare/seat_holders.h"
#include "play_test.h"
#include "widgets/kit.h"
#include "widgets/spare/players_strip.h"

using namespace engine;

// Tests code of the game scene and the row of players that the game does not use.
namespace {

class SpareTest : public PlayTest {
protected:
    // The ID is the name with "@x" appended, which is why the tests look up "anna@x" after
    // creating "anna".
    static SeatHolders::Player makePlayer(const std::string& name, const std::string& letters = "",
                                          PLAYER_STATUS status = STATUS_PLAYING) {
        const CPPPlayerInfo info{
            .playerId = name + "@x", .playerName = name, .yarvelLetters = letters, .status = status};
        return std::make_shared<YarvelPlayer>(nullptr, TableType::Ordinary, info);
    }

    const PlayLayout layout{{640, 960}, 0};
};

using PlayerSeat = SpareTest;
using PlayerPosition = SpareTest;
using RelearningCountdownBadge = SpareTest;
using PlayerStripPage = SpareTest;

TEST_F(PlayerSeat, IsGivenToTheNextPlayerWhenAPlayerLeaves) {
    start();
    // Compared with the count at the end, to prove that resetting the seats removes each node they
    // added.
    const int nodesBefore = world->countObjects().nodes;
    SeatHolders seats(*mainLayer(), layout);
    seats.showPlayerInfoHolder(3);
    // A second call with a larger number adds no seats: chen still finds none below.
    seats.showPlayerInfoHolder(5);
    for (const auto& player :
         {makePlayer("anna", "YA"), makePlayer("ben", "YARV", STATUS_WATCHING), makePlayer("chen", "Y")}) {
        seats.handleNewPlayerJoined(player);
    }
    EXPECT_FALSE(seats.getPlayerHolderFor("chen@x")) << "one of the three seats belongs to the own player";
    EXPECT_EQ(seats.getMaxYarvelStringStatus(), "YA") << "a watcher's letters do not count";

    const SeatHolders::Holder* first = seats.getPlayerHolderFor("anna@x");
    seats.handlePlayerLeft("anna@x");
    seats.handleNewPlayerJoined(makePlayer("chen", "Y"));
    EXPECT_FALSE(seats.getPlayerHolderFor("anna@x"));
    // The same holder is reused, so anything of anna's that is left in it would show up with chen.
    ASSERT_EQ(seats.getPlayerHolderFor("chen@x"), first);
    seats.updateYarvelStatus("chen@x", "YAR");
    EXPECT_EQ(seats.getMaxYarvelStringStatus(), "YAR");

    seats.updateWithDownloadedAvatar();
    world->run(0.3f);
    EXPECT_EQ(first->menuItem->children().size(), seats.getPlayerHolderFor("ben@x")->menuItem->children().size())
        << "the picture of the player who left must be removed";
    seats.placePlayersAtBottom();
    EXPECT_FALSE(world->shows("players.png"));
    seats.resetPlayerHolder();
    EXPECT_FALSE(seats.getPlayerHolderFor("chen@x"));
    EXPECT_EQ(world->countObjects().nodes, nodesBefore);
}

TEST_F(PlayerPosition, IsAtTheRequestedCornerOfTheQuestionBoard) {
    // The board reaches from (16, 590) to (624, 890).
    const Vec2 kPositions[] = {{320, 600}, {18, 600}, {18, 880}, {622, 880}, {622, 600}, {0, 0}};
    // The index is the requested kind. Corners lie 2 and 10 inside the board, for example 16 + 2 =
    // 18 and 890 - 10 = 880. The last kind is unknown and yields (0, 0).
    for (int kind = 0; kind < std::ssize(kPositions); ++kind) {
        EXPECT_EQ(getXYPlayerPos(layout, kind, 5, 20), kPositions[kind]) << kind;
    }
}

TEST_F(RelearningCountdownBadge, DisappearsAfterCountingDownToZero) {
    start();
    // The end is a whole second. Starting at 100.9 it would be 103, only 2.1 seconds away.
    const auto end = static_cast<std::int64_t>(unixTime()) + 3;
    put(*mainLayer(), create<RelearningCountdown>(RelearningTimeLimit{3, end}), {320, 480});
    EXPECT_TRUE(world->waitFor("1", 3));
    EXPECT_TRUE(world->waitFor("-ve", 4));
    world->run(1.1f);
    EXPECT_FALSE(world->shows("yq_ui_bidding_Bgtimer.png"));
}

TEST_F(PlayerStripPage, CountsTheSlotsFromAPlayerToTheEndOfThePage) {
    // Page 1 holds the slots 4 to 7, as pages count from 0. From slot 4 there are 7 - 4 + 1 = 4
    // slots, and slots on other pages give 0.
    EXPECT_EQ(players_strip::numberOfPlayersToBeAdded(1, 4), 4);
    EXPECT_EQ(players_strip::numberOfPlayersToBeAdded(1, 7), 1);
    EXPECT_EQ(players_strip::numberOfPlayersToBeAdded(1, 3), 0);
    EXPECT_EQ(players_strip::numberOfPlayersToBeAdded(1, 8), 0);
}

}  // namespace
