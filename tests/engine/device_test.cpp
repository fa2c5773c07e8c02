/*
 * Checks the services that connect the engine with the device: opening links, random numbers and
 * the clock. Recorder and clock objects replace the real service for as long as they exist, so
 * their scope decides what a test observes. One test does without the recorder and puts its own
 * program in the search path to see what is really started.
 */
#include "engine/core/random.h"
#include "engine/device/device_clock.h"
#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/links.h"
#include "fresh_data_folder.h"

#include <chrono>
#include <ctime>
#include <set>
#include <thread>

namespace {

TEST(OpenLink, RejectsLocalFilesScriptsAndIncompleteUrls) {
    const engine::LinkRecorder links;
    const engine::LogRecorder log;
    // URL schemes ignore case, so the spellings with capitals must be refused too. The last three
    // do not begin with a letter, as a scheme has to.
    for (const char* refused : {"", "www.example.com", "/etc/passwd", "file:///etc/passwd", "FILE:///etc/passwd",
                                "data:text/html,hi", "JavaScript:alert(1)", " https://example.com", "-x:y", "1a:b"}) {
        EXPECT_FALSE(engine::openLink(refused)) << refused;
    }
    // Each refused address writes exactly one line to the log.
    EXPECT_EQ(log.lines().size(), 10U);
    for (const char* opened : {"https://example.com/?a=b", "market://details?id=x", "mailto:me@example.com"}) {
        EXPECT_TRUE(engine::openLink(opened)) << opened;
    }
    EXPECT_EQ(links.openedLinks().size(), 3U);
    EXPECT_EQ(links.openedLinks().front(), "https://example.com/?a=b");
}

TEST(OpenLink, PassesTheUrlUnchangedAsOneArgument) {
    const FreshDataFolder folder;
    const auto program = folder.path() + "/xdg-open";
    const auto seen = folder.path() + "/seen";
    // The script stands in for the program that opens links, and notes the number of its arguments
    // and the first one. It renames the finished file, so the loop below cannot read a
    // half-written one.
    ASSERT_TRUE(engine::writeFile(
        program, "#!/bin/sh\nprintf '%s|%s' \"$#\" \"$1\" >" + seen + ".new; mv " + seen + ".new " + seen + "\n"));
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.path() + ":" + path).c_str(), 1);

    // A shell would expand or split this text. Getting it back with a count of 1 shows that none
    // took part.
    const std::string address = "https://example.com/$(id) `id`;id&'\"x";
    EXPECT_TRUE(engine::openLink(address));
    // The program runs on its own, so the test waits for its file, for about 5 s at most.
    for (int i = 0; i < 500 && !engine::fileExists(seen); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(engine::readFile(seen), "1|" + address);
    setenv("PATH", path.c_str(), 1);
}

TEST(Random, CoversTheRequestedRangeAndRepeatsItsNumbersForTheSameSeed) {
    const auto draw = [] {
        // Seeding inside the function makes both calls begin with the same state.
        engine::seedRandom(5);
        std::vector<double> drawn;
        for (int i = 0; i < 100; ++i)
            drawn.insert(drawn.end(), {double(engine::randomInt(1, 3)), engine::randomReal()});
        return drawn;
    };
    const auto drawn = draw();
    EXPECT_EQ(drawn, draw());
    std::set<double> whole;
    for (std::size_t i = 0; i < drawn.size(); i += 2) {
        whole.insert(drawn[i]);
        EXPECT_TRUE(drawn[i + 1] >= 0 && drawn[i + 1] < 1);
    }
    EXPECT_EQ(whole, (std::set<double>{1, 2, 3}));
    EXPECT_EQ(engine::randomInt(0, -1), 0) << "the index in an empty list must be 0";
}

TEST(DeviceClock, ReturnsTheSystemTimeExceptWhileATestClockExists) {
    {
        engine::TestClock clock(1000);
        clock.advance(0.25);
        EXPECT_EQ(engine::unixTime(), 1000.25);
    }
    // std::time cuts off fractions of a second, hence the tolerance.
    EXPECT_NEAR(engine::unixTime(), static_cast<double>(std::time(nullptr)), 2);
}

}  // namespace
