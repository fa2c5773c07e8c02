#include "app/device/story.h"
#include "app/trial.h"

namespace {

TEST(Stories, GameAndServerAgreeOnAccountCoinsAndSeatWhateverHappens) {
    const int stories = trial::length(4);
    for (std::uint64_t seed = trial::seed(); seed < trial::seed() + stories; ++seed) {
        SCOPED_TRACE("QUIZ_SEED=" + std::to_string(seed));
        Story story(seed);
        EXPECT_TRUE(story.play());
    }
    trial::report(std::to_string(stories) + " stories");
}

}  // namespace
