/*
 * Plays several whole stories, each from its own consecutive seed; a failure names the seed, so
 * that this one story can be repeated.
 */
#include "app/device/story.h"
#include "app/stress_run.h"

namespace {

TEST(Stories, GameAndServerAgreeOnAccountCoinsAndSeat) {
    const int stories = stress_run::length(4);
    for (std::uint64_t seed = stress_run::seed(); seed < stress_run::seed() + stories; ++seed) {
        SCOPED_TRACE("QUIZ_SEED=" + std::to_string(seed));
        Story story(seed);
        EXPECT_TRUE(story.play());
    }
    stress_run::report(std::to_string(stories) + " stories");
}

}  // namespace
