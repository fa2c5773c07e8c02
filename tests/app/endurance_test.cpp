/*
 * Plays many games in one process and compares the resources in use after the warm-up with those
 * after the last game. The fixture plays each game from the lobby back to the lobby and, on the
 * way, records the nodes and textures of the running scene by weak reference. A measurement counts
 * which of them still exist, and adds the heap, timers, threads and open files. The test's own
 * records are cleared after each game, because they would otherwise count as growth.
 */
#include <malloc.h>

#include <filesystem>
#include <map>
#include <sstream>

#include "app/consistency_checker.h"
#include "app/simulated_player.h"
#include "app/stress_run.h"
#include "engine/core/random.h"
#include "engine/pictures/sprite.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

namespace {

constexpr int kGamesToWarmUp = 10;

// Allowed growth: the caches may still load letters and pictures that the first games did not need.
constexpr long kKilobytesOfCaches = 1024;
constexpr long kTexturesOfCaches = 3;

long kilobytesInUse() {
#ifdef __SANITIZE_ADDRESS__
    // AddressSanitizer replaces malloc, so the statistics of the C library would not show these
    // allocations.
    return static_cast<long>(__sanitizer_get_current_allocated_bytes() / 1024);
#else
    const auto heap = mallinfo2();
    // Large blocks are mapped separately and are missing from uordblks, so hblkhd is added.
    return static_cast<long>((heap.uordblks + heap.hblkhd) / 1024);
#endif
}

// For /proc/self/fd the result includes the descriptor that the iterator itself opens. This does
// not matter, because both measurements include it.
long countEntries(const char* folder) { return std::distance(std::filesystem::directory_iterator(folder), {}); }

// Counts which of the added objects still exist. So it also finds objects that have left the stage but were never
// deleted.
class LiveObjectCounter {
public:
    void add(const engine::Object* object) {
        // Assigns instead of inserting: a new object may get the address of a deleted one, and its
        // entry must then refer to the new object.
        if (object) seen_[object] = object;
    }
    long countLiving() {
        std::erase_if(seen_, [](const auto& entry) { return !entry.second; });
        return static_cast<long>(seen_.size());
    }

private:
    std::map<const engine::Object*, engine::Weak<const engine::Object>> seen_;
};

struct ResourceUsage {
    long kilobytes, nodes, textures, timers, threads, files;
};

std::string describe(const ResourceUsage& usage) {
    std::ostringstream text;
    text << usage.kilobytes << " kB, " << usage.nodes << " nodes, " << usage.textures << " textures, " << usage.timers
         << " timers, " << usage.threads << " threads, " << usage.files << " open files";
    return text.str();
}

class Endurance : public testing::Test {
protected:
    Endurance() {
        engine::seedRandom(stress_run::seed());
        world.start();
    }

    void playOneGame(SimulatedPlayer::Mode mode) {
        checker.allowSeatRequest();
        ASSERT_TRUE(player.joinTable(mode));
        for (int step = 0; !player.isResultShown(); ++step) {
            // A fatal assertion only leaves this function, so the caller must check for it before
            // it goes on.
            ASSERT_LT(step * SimulatedPlayer::kLookInterval, 300)
                << "the game has not ended after 300 s" << player.describeSituation();
            player.playOneStep();
            checker.runChecks();
            // Walks the tree only at steps 0, 8, 16 and so on. Nodes that come and go in between
            // are not recorded.
            if (step % 8 == 0) recordNodes(*engine::director().runningScene());
        }
        player.wait(4);
        recordNodes(*engine::director().runningScene());
        ASSERT_TRUE(player.returnToLobby());
        checker.allowLeave();
        checker.runChecks();
        ASSERT_TRUE(checker.result());
        clearTestRecords();
    }

    // Rebuilds the sounds in place, so the object keeps its address while its old contents are
    // released.
    void clearTestRecords() {
        checker.clearRecords();
        std::destroy_at(&world.sounds);
        std::construct_at(&world.sounds);
    }

    void recordNodes(const engine::Node& node) {
        nodes.add(&node);
        if (const auto* sprite = engine::as<const engine::Sprite>(&node)) textures.add(sprite->texture().get());
        for (const auto& child : node.directChildren()) recordNodes(*child);
    }

    ResourceUsage measureUsageAfter(int games) {
        player.wait(30);  // until all banners have disappeared
        EXPECT_TRUE(player.returnToLobby());
        recordNodes(*engine::director().runningScene());
        ResourceUsage usage{.kilobytes = 0,
                            .nodes = nodes.countLiving(),
                            .textures = textures.countLiving(),
                            .timers = world.countObjects().timers,
                            .threads = countEntries("/proc/self/task"),
                            .files = countEntries("/proc/self/fd")};
        // Measured last, because countLiving() has by then erased the entries of deleted objects,
        // which also occupy the heap.
        usage.kilobytes = kilobytesInUse();
        stress_run::report("after " + std::to_string(games) + " games: " + describe(usage));
        return usage;
    }

    practice::RandomSource random{stress_run::seed()};
    ScreenWorld world{{.serverOptions = {.seed = stress_run::seed(),
                                         .gameplay = {.min_robot_answer_seconds = 2,
                                                      .max_robot_answer_seconds = 4,
                                                      .max_questions_per_game = 2},
                                         .initial_coins = 1'000'000},
                       .lockstep = true}};
    SimulatedPlayer player{world, random};
    ConsistencyChecker checker{world, player};
    LiveObjectCounter nodes;
    LiveObjectCounter textures;
};

TEST_F(Endurance, MemoryAndOpenFilesDoNotIncreaseAfterTheFirstTenGames) {
    // With fewer than ten games, afterWarmUp would stay zero and the comparisons below would fail.
    const int games = std::max(stress_run::length(14), kGamesToWarmUp);
    ASSERT_TRUE(player.returnToLobby());
    ResourceUsage afterWarmUp{};
    for (int game = 1; game <= games; ++game) {
        SCOPED_TRACE("game " + std::to_string(game));
        // Both measurements follow a public game, so that they can be compared.
        const int mode = game == kGamesToWarmUp || game == games ? 0 : game % SimulatedPlayer::kModes;
        ASSERT_NO_FATAL_FAILURE(playOneGame(static_cast<SimulatedPlayer::Mode>(mode)));
        if (game == kGamesToWarmUp) afterWarmUp = measureUsageAfter(game);
        // Only reports intermediate values, after games 40, 80 and so on. A run of 14 games
        // measures just after games 10 and 14.
        if (game % 40 == 0 && game < games) measureUsageAfter(game);
    }

    const ResourceUsage afterLastGame = measureUsageAfter(games);
    EXPECT_LE(afterLastGame.kilobytes, afterWarmUp.kilobytes + kKilobytesOfCaches);
    EXPECT_LE(afterLastGame.nodes, afterWarmUp.nodes);
    EXPECT_LE(afterLastGame.textures, afterWarmUp.textures + kTexturesOfCaches);
    EXPECT_LE(afterLastGame.timers, afterWarmUp.timers);
    EXPECT_LE(afterLastGame.threads, afterWarmUp.threads);
    EXPECT_LE(afterLastGame.files, afterWarmUp.files);
}

}  // namespace
