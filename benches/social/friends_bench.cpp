/*
 * Logs a Facebook player in to a test world and records the frames while the server pushes the
 * whole friend list, then while the leaderboard opens. Both lists take their IDs from the same
 * numbering, so the leaders are the same people as the friends.
 */
#include "controller/overlays/panels.h"
#include "controller/social/leaderboards.h"
#include "frame_times.h"
#include "goals.h"
#include "screens/screen_world.h"

// Measures the frames for a Facebook player with 5,000 friends. Half of the friends are online.
namespace {

constexpr int kFriends = 5000;

// 7919 and 5000 have no common factor, so the numbers below kFriends give 5,000 different IDs in a
// mixed order: 0, 1 and 2 become fb_100000, fb_102919 and fb_100838.
std::string idOf(int number) { return "fb_" + std::to_string(100000 + number * 7919 % kFriends); }

std::string contacts() {
    std::string fields;
    for (int number = 0; number < kFriends; ++number) {
        fields += "<friend><name>Pal " + idOf(number) + "</name><fb_id>" + idOf(number) + "</fb_id><jabber_id>" +
                  idOf(number) + "@quiz.example</jabber_id><status>" + (number % 2 ? "online" : "offline") +
                  "</status></friend>";
    }
    return fields + "<end/>";
}

std::string leaders() {
    std::string fields;
    for (int number = 0; number < kFriends; ++number) {
        fields += "<leader><user>" + idOf(number) + "@quiz.example</user><name>Pal " + idOf(number) +
                  "</name><level>12</level><trophy>" + std::to_string(kFriends - number) + "</trophy></leader>";
    }
    return fields;
}

void framesWithManyFriends(benchmark::State& state) {
    ScreenWorld world;
    world.logInWithFacebook();
    world.start();
    world.run(3);

    // Each pass overwrites both lists, so the reports describe the last pass, which here is the
    // only one.
    std::vector<double> login, board;
    for (auto _ : state) {
        login = bench::measureFrames(world, [&] {
            world.gameServer().push("quobi:game:contacts", contacts());
            world.processUntilIdle();
            world.run(4);
        });
        // The answer must be in place before the leaderboard is requested in the measured action.
        world.gameServer().answerOnce("yarvel:iq:leaderboard", leaders());
        board = bench::measureFrames(world, [&] {
            world.game().leaderboards().getLeaderBoard(true);
            world.processUntilIdle();
            world.run(4);
        });
        if (!world.game().panels().isPanelOpen(PanelKind::LeaderBoard))
            state.SkipWithError("the leaderboard did not open");
    }
    // The times are sorted with the shortest first, so the last one is the longest frame.
    bench::report("the longest frame when a list of 5,000 friends arrives", login.back(), bench::Goal::AtMost, 50,
                  "ms");
    bench::report("the longest frame while the leaderboard of 5,000 friends opens", board.back(), bench::Goal::AtMost,
                  50, "ms");
}
BENCHMARK(framesWithManyFriends)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
