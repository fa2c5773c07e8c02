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
    void start() {
        auto* const ping = new Task(world.pump->client());
        ping->SignalPingFailed.connect(this, &Ping::fail);
        ping->Start();
    }
    void fail() { failures++; }

    void wait(int seconds) {
        clock.Advance(seconds * 1000);
        world.pump->PollTasks();
        expectNoMore();
    }
    // The client rejects the unknown push after it has sent all earlier stanzas. So all pings have arrived by then.
    void expectNoMore() {
        server.expectReply(server.push("<query xmlns='nobody:listens'/>"));
        EXPECT_EQ(server.heard("google:relay").size(), pings);
    }
    practice::Element expectPing() {
        pings++;
        return server.expect("google:relay");
    }

    talk_base::ManualClock clock;
    ClientWorld world;
    practice::Player& server{world.logIn()};
    std::size_t pings = 0;
    int failures = 0;
};

TEST_F(Ping, GoesOnWhileTheServerAnswers) {
    start<buzz::PeriodicPingOutTask>();
    for (int cycle = 0; cycle < 3; cycle++) {
        const practice::Element ping = expectPing();
        EXPECT_EQ(ping.source, R"(<iq type="get" id="ping"><query xmlns="google:relay"/></iq>)");
        if (cycle == 1) {
            server.refuse(ping);
        } else {
            server.answer(ping);
        }
        server.answer(expectPing());
        wait(29);
        clock.Advance(1000);
        world.pump->PollTasks();
    }
    EXPECT_EQ(failures, 0);
}

TEST_F(Ping, FailsWithoutAnAnswerFromTheServer) {
    start<buzz::PeriodicPingOutTask>();
    server.answer(expectPing(), "", "ben@quiz.test");
    expectNoMore();
    wait(29);
    EXPECT_EQ(failures, 0);
    wait(1);
    EXPECT_EQ(failures, 1);
    wait(60);
    EXPECT_EQ(failures, 1);

    start<buzz::PingOutTask>();
    server.answer(expectPing());
    expectNoMore();
    wait(15);
    EXPECT_EQ(failures, 1);
    start<buzz::PingOutTask>();
    EXPECT_EQ(expectPing().attribute("id"), "pingx");
    wait(15);
    EXPECT_EQ(failures, 2);
}

}  // namespace
