#include <malloc.h>

#include <filesystem>
#include <map>
#include <sstream>

#include "app/referee.h"
#include "app/trial.h"
#include "app/visitor.h"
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
    return static_cast<long>(__sanitizer_get_current_allocated_bytes() / 1024);
#else
    const auto heap = mallinfo2();
    return static_cast<long>((heap.uordblks + heap.hblkhd) / 1024);
#endif
}

long entriesOf(const char* folder) { return std::distance(std::filesystem::directory_iterator(folder), {}); }

// Counts which of the added objects still exist. So it also finds objects that have left the stage but were never
// deleted.
class Census {
public:
    void note(const engine::Object* object) {
        if (object) seen_[object] = object;
    }
    long countLiving() {
        std::erase_if(seen_, [](const auto& entry) { return !entry.second; });
        return static_cast<long>(seen_.size());
    }

private:
    std::map<const engine::Object*, engine::Weak<const engine::Object>> seen_;
};

struct Holdings {
    long kilobytes, nodes, textures, timers, threads, files;
};

std::string describe(const Holdings& held) {
    std::ostringstream text;
    text << held.kilobytes << " kB, " << held.nodes << " nodes, " << held.textures << " textures, " << held.timers
         << " timers, " << held.threads << " threads, " << held.files << " open files";
    return text.str();
}

class Endurance : public testing::Test {
protected:
    Endurance() {
        engine::seedRandom(trial::seed());
        world.start();
    }

    void playOneGame(Visitor::Mode mode) {
        referee.playerAsksForSeat();
        ASSERT_TRUE(visitor.sitDown(mode));
        for (int glance = 0; !visitor.seesTheEnd(); ++glance) {
            ASSERT_LT(glance * Visitor::kGlance, 300) << "the game does not end" << visitor.whereabouts();
            visitor.play();
            referee.watch();
            if (glance % 8 == 0) takeCensus(*engine::director().runningScene());
        }
        visitor.wait(4);
        takeCensus(*engine::director().runningScene());
        ASSERT_TRUE(visitor.goHome());
        referee.playerLeaves();
        referee.watch();
        ASSERT_TRUE(referee.verdict());
        forgetWhatTheTestKeeps();
    }

    void forgetWhatTheTestKeeps() {
        referee.forget();
        std::destroy_at(&world.sounds);
        std::construct_at(&world.sounds);
    }

    void takeCensus(const engine::Node& node) {
        nodes.note(&node);
        if (const auto* sprite = engine::as<const engine::Sprite>(&node)) textures.note(sprite->texture().get());
        for (const auto& child : node.ownChildren()) takeCensus(*child);
    }

    Holdings holdingsAfter(int games) {
        visitor.wait(30);  // until all banners have disappeared
        EXPECT_TRUE(visitor.goHome());
        takeCensus(*engine::director().runningScene());
        Holdings held{.kilobytes = 0,
                      .nodes = nodes.countLiving(),
                      .textures = textures.countLiving(),
                      .timers = world.counts().timers,
                      .threads = entriesOf("/proc/self/task"),
                      .files = entriesOf("/proc/self/fd")};
        held.kilobytes = kilobytesInUse();
        trial::report("after " + std::to_string(games) + " games: " + describe(held));
        return held;
    }

    practice::Chance dice{trial::seed()};
    ScreenWorld world{{.house = {.seed = trial::seed(),
                                 .shape = {.fastest_answer = 2, .slowest_answer = 4, .questions = 2},
                                 .coins = 1'000'000},
                       .lockstep = true}};
    Visitor visitor{world, dice};
    Referee referee{world, visitor};
    Census nodes;
    Census textures;
};

TEST_F(Endurance, GamesInARowLeaveNoMoreBehindThanTheFirstTen) {
    const int games = std::max(trial::length(14), kGamesToWarmUp);
    ASSERT_TRUE(visitor.goHome());
    Holdings warm{};
    for (int game = 1; game <= games; ++game) {
        SCOPED_TRACE("game " + std::to_string(game));
        // Both measurements follow a public game, so that they can be compared.
        const int mode = game == kGamesToWarmUp || game == games ? 0 : game % Visitor::kModes;
        ASSERT_NO_FATAL_FAILURE(playOneGame(static_cast<Visitor::Mode>(mode)));
        if (game == kGamesToWarmUp) warm = holdingsAfter(game);
        if (game % 40 == 0 && game < games) holdingsAfter(game);
    }

    const Holdings last = holdingsAfter(games);
    EXPECT_LE(last.kilobytes, warm.kilobytes + kKilobytesOfCaches);
    EXPECT_LE(last.nodes, warm.nodes);
    EXPECT_LE(last.textures, warm.textures + kTexturesOfCaches);
    EXPECT_LE(last.timers, warm.timers);
    EXPECT_LE(last.threads, warm.threads);
    EXPECT_LE(last.files, warm.files);
}

}  // namespace
