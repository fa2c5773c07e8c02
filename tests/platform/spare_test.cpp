/*
 * Tests three helpers: the SHA-1 functions, a timer that can be paused and a runner that repeats
 * its task. The timer is tested with real processor time, the runner with a manual clock, so its
 * number of runs is exact.
 */
#include <gtest/gtest.h>

#include "platform/spare/background_runner.h"
#include "platform/spare/qb_timer.h"
#include "platform/spare/sha1.h"
#include "talk/clock.h"

namespace {

std::string sha1(const std::string& text) {
    quobi::SHA1Context context;
    quobi::SHA1Reset(&context);
    quobi::SHA1Input(&context, reinterpret_cast<const unsigned char*>(text.data()), text.size());
    std::string digest;
    EXPECT_EQ(quobi::SHA1Result(&context, digest), 0);
    return digest;
}

TEST(Sha1, ReturnsCorrectDigestsAndErrorCodes) {
    EXPECT_EQ(sha1(""), "da39a3ee5e6b4b0d3255bfef95601890afd80709");
    EXPECT_EQ(sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(sha1("abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq"),
              "84983e441c3bd26ebaae4aa1f95129e5e54670f1");
    EXPECT_EQ(sha1(std::string(1'000'000, 'a')), "34aa973cd4c4daa4f61eeb2bdbad27316534016f");

    quobi::SHA1Context context;
    const unsigned char byte = 'x';
    std::string digest;
    quobi::SHA1Reset(&context);
    quobi::SHA1Result(&context, digest);
    EXPECT_EQ(quobi::SHA1Result(&context, digest), 0);
    // Each result is appended to the string: two digests of 40 characters make 80.
    EXPECT_EQ(digest.size(), 80u) << "the result can be read twice";
    // A context whose result was read takes no more input. The call returns 3, and from then on
    // the result is refused with the same code.
    EXPECT_EQ(quobi::SHA1Input(&context, &byte, 1), 3);
    EXPECT_EQ(quobi::SHA1Result(&context, digest), 3);
    EXPECT_EQ(quobi::SHA1Input(nullptr, &byte, 1), 1);
}

// Keeps the processor busy instead of sleeping, because std::clock() counts used processor time.
void useProcessor(std::clock_t milliseconds) {
    for (const auto end = std::clock() + milliseconds * CLOCKS_PER_SEC / 1000; std::clock() < end;) {
    }
}

TEST(QbTimer, DoesNotCountTimeWhilePaused) {
    QbTimer timer;
    EXPECT_EQ(timer.getTimeElapsed(), 0u);
    timer.start();
    useProcessor(20);
    timer.pause();
    const auto paused = timer.getTimeElapsed();
    EXPECT_GE(paused, 20u);
    useProcessor(200);
    EXPECT_EQ(timer.getTimeElapsed(), paused);
    timer.resume();
    useProcessor(20);
    // The timer may show one millisecond less than was used, because of rounding.
    EXPECT_GE(timer.getTimeElapsed(), paused + 19);
    EXPECT_LT(timer.getTimeElapsed(), paused + 200);
    timer.stop();
    EXPECT_EQ(timer.getTimeElapsed(), 0u);
}

TEST(BackgroundRunner, RunsItsTaskPeriodicallyUntilStopped) {
    class Counter : public quobi::BackgroundRunner {
    public:
        using BackgroundRunner::BackgroundRunner;
        // Stops the thread while `ticks` still exists, since members are destroyed after this
        // body.
        ~Counter() override { Stop(); }
        void OnMessage(talk_base::Message* message) override {
            BackgroundRunner::OnMessage(message);
            ++ticks;
        }
        std::atomic<int> ticks = 0;
    };
    talk_base::ManualClock clock;
    auto thread = std::make_unique<talk_base::Thread>();
    talk_base::Thread& runner = *thread;
    runner.Start();
    Counter counter(std::move(thread));
    runner.Send(&counter);
    // Send() has already caused the first run, so three steps of 100 ms bring the count to 4.
    for (int tick = 2; tick < 5; ++tick) {
        clock.Advance(100);
        while (counter.ticks < tick) std::this_thread::yield();
    }
    counter.Stop();
    clock.Advance(1000);
    EXPECT_EQ(counter.ticks, 4);
    quobi::BackgroundRunner::getInstance()->Stop();
}

}  // namespace
