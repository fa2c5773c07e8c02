/*
 * Checks two kinds of ping tasks while a manual clock sets the time and the test answers, refuses
 * or ignores the pings. expectPing takes one ping from the server and raises the expected number,
 * and advanceTime compares this number with the pings that have really arrived. So a ping has to
 * be taken with expectPing before the next call of advanceTime.
 */
#include "client_world.h"
#include "session/ping_tasks.h"
#include "session/spare/ping_out_task.h"
#include "talk/clock.h"

#include <gtest/gtest.h>

namespace {

class Ping : public testing::Test, public sigslot::has_slots<> {
protected:
    Ping() {
        world.server.on("google:relay", [](auto&, auto&) {});  // The test itself answers the pings.
    }

    template <class Task>
    void startPingTask() {
        auto* const ping = new Task(world.pump->client());
        ping->SignalPingFailed.connect(this, &Ping::onPingFailed);
        ping->Start();
    }
    void onPingFailed() { failureCount++; }

    void advanceTime(int seconds) {
        clock.Advance(seconds * 1000);
        world.pump->PollTasks();
        expectNoOtherPings();
    }
    // The client rejects the unknown push after it has sent all earlier stanzas. So all pings have arrived by then.
    void expectNoOtherPings() {
        server.expectReply(server.push("<query xmlns='nobody:listens'/>"));
        EXPECT_EQ(server.receivedStanzas("google:relay").size(), expectedPingCount);
    }
    practice::Element expectPing() {
        expectedPingCount++;
        return server.expectStanza("google:relay");
    }

    // The order of these members matters: the clock exists before the world and outlives it, and
    // the server reference comes from a login in that world.
    talk_base::ManualClock clock;
    ClientWorld world;
    practice::ClientConnection& server{world.logIn()};
    std::size_t expectedPingCount = 0;
    int failureCount = 0;
};

TEST_F(Ping, ContinuesWhileTheServerReplies) {
    startPingTask<buzz::PeriodicPingOutTask>();
    for (int cycle = 0; cycle < 3; cycle++) {
        const practice::Element ping = expectPing();
        EXPECT_EQ(ping.source, R"(<iq type="get" id="ping"><query xmlns="google:relay"/></iq>)");
        if (cycle == 1) {
            // A refusal is a reply, too, so it does not count as a failure.
            server.refuse(ping);
        } else {
            server.answer(ping);
        }
        // The first reply leads to a second ping at once. Then 29 seconds pass without a ping, and
        // the next cycle starts after 30.
        server.answer(expectPing());
        advanceTime(29);
        // The next ping is due now. advanceTime would count it as unexpected.
        clock.Advance(1000);
        world.pump->PollTasks();
    }
    EXPECT_EQ(failureCount, 0);
}

TEST_F(Ping, FailsWhenTheServerDoesNotReply) {
    startPingTask<buzz::PeriodicPingOutTask>();
    // A reply from another address is ignored, so the ping stays open and fails after 30 seconds.
    server.answer(expectPing(), "", "ben@quiz.test");
    expectNoOtherPings();
    advanceTime(29);
    EXPECT_EQ(failureCount, 0);
    advanceTime(1);
    EXPECT_EQ(failureCount, 1);
    // The periodic task ends with its failure: no more pings and no second report.
    advanceTime(60);
    EXPECT_EQ(failureCount, 1);

    startPingTask<buzz::PingOutTask>();
    server.answer(expectPing());
    expectNoOtherPings();
    advanceTime(15);
    EXPECT_EQ(failureCount, 1);
    startPingTask<buzz::PingOutTask>();
    EXPECT_EQ(expectPing().attribute("id"), "pingx");
    advanceTime(15);
    EXPECT_EQ(failureCount, 2);
}

}  // namespace
