#include <time.h>

#include <algorithm>
#include <string>

#include "client_world.h"
#include "goals.h"
#include "protocol/result_pushes.h"
#include "protocol/task_session.h"
#include "talk/xmpp_stanza_parser.h"

using namespace buzz;

namespace {

constexpr int kPushes = 10'000;

std::string Push(int number) {
    const std::string id = std::to_string(number);
    std::string push = "<iq type='set' from='table-12@game.quiz.test/host' to='anna@quiz.test/phone' id='push-" + id +
                       "'><query xmlns='yarvel:iq:broadcast:roundresult'><correctans>The Danube</correctans>"
                       "<fastest>Anna</fastest><time_saved>2500</time_saved><survey_next>false</survey_next>"
                       "<questionid>" +
                       id + "</questionid><claim>";
    for (const char* player : {"Anna", "Ben", "Cem", "Dora"}) {
        push += std::string("<player><playerid>") + player + "@quiz.test</playerid><playername>" + player +
                "</playername><level>7</level><roundwinner>true</roundwinner><answercorrect>true</answercorrect>"
                "<yarvel>YA</yarvel><time>" +
                id + "</time></player>";
    }
    return push + "</claim></query></iq>";
}

// Stands for the pushes that are not sent here, but listened for.
class OtherListener : public XmppListenerTask<int> {
public:
    explicit OtherListener(int number) : XmppListenerTask("yarvel:iq:broadcast:other" + std::to_string(number)) {}

private:
    int ExtractFromPacket(const XmlElement&) override { return 0; }
};

struct NoHandler : XmppStanzaParseHandler {
    void StartStream(const XmlElement&) override {}
    void Stanza(const XmlElement&) override {}
    void EndStream() override {}
    void XmlError() override {}
};

double ThreadSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

}  // namespace

// Feeds the pushes as single reads from a socket would.
template <class Reader>
void InPieces(const std::string& pushes, Reader read) {
    for (std::size_t at = 0; at < pushes.size(); at += 4096) {
        read(pushes.data() + at, std::min<std::size_t>(4096, pushes.size() - at));
    }
}

// The whole road, with the socket and the acknowledgements; beside it the same bytes on the stretch from parser to
// callback, and in the parser alone. Of each the best run counts, so that other work on the machine troubles none.
static void PushesFromServerToMainThread(benchmark::State& state) {
    ClientWorld world;
    practice::Player& player = world.logIn();
    task_session() = {.client = world.pump->client(),
                      .player_domains = {Jid("quiz.test"), Jid("guest.quiz.test"), Jid("google.quiz.test")},
                      .game_server = Jid("game.quiz.test")};
    for (int i = 1; i < 40; ++i) (new OtherListener(i))->Start();
    int received = 0;
    auto* results = new game_tasks::RoundResultListenerTask;
    results->callback = [&](std::unique_ptr<YarvelRoundResultStruct> round) { received += round->players.size() == 4; };
    results->Start();

    std::string pushes;
    for (int i = 0; i < kPushes; ++i) pushes += Push(i);
    double whole_road = 1e9, to_callback = 1e9, parsing = 1e9;
    const auto time = [](double& best, auto work) {
        const double start = ThreadSeconds();
        work();
        best = std::min(best, ThreadSeconds() - start);
    };
    for (auto _ : state) {
        received = 0;
        player.send(pushes);
        time(whole_road, [&] {
            while (received < kPushes) world.run();
        });
        time(to_callback, [&] {
            InPieces(pushes, [&](const char* bytes, std::size_t length) {
                world.pump->client()->engine()->HandleInput(bytes, length);
                for (const auto& function : engine::takePosted()) function->run();
            });
        });
        if (received != 2 * kPushes) state.SkipWithError("not all pushes have arrived");
        world.run();

        NoHandler handler;
        XmppStanzaParser parser(handler);
        parser.Parse("<a xmlns='jabber:client'>", 25, false);
        time(parsing, [&] {
            InPieces(pushes, [&](const char* bytes, std::size_t length) { parser.Parse(bytes, length, false); });
        });
    }
    state.counters["pushes/s"] = kPushes / whole_road;
    state.counters["us_whole"] = whole_road / kPushes * 1e6;
    state.counters["us_to_callback"] = to_callback / kPushes * 1e6;
    state.counters["us_parsing"] = parsing / kPushes * 1e6;
    state.counters["outside_parser"] = 1 - parsing / to_callback;
    bench::report(state, "dispatch, record and callback of a push", (to_callback - parsing) / parsing,
                  bench::Goal::AtMost, 1, "of the time it takes to parse");
}
BENCHMARK(PushesFromServerToMainThread)->Iterations(15)->Unit(benchmark::kMillisecond);
