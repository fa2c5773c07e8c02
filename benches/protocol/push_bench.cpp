#include <time.h>

#include <algorithm>
#include <string>

#include "client_world.h"
#include "goals.h"
#include "protocol/game/question_pushes.h"
#include "protocol/game/result_pushes.h"
#include "protocol/login_context.h"
#include "talk/xmpp_stanza_parser.h"

using namespace buzz;

namespace {

constexpr int kPushes = 10'000;

std::string PlayerElement(const std::string& name, const std::string& more) {
    return "<player><playerid>" + name + "@quiz.test</playerid><playername>" + name + "</playername><level>7</level>" +
           more + "</player>";
}

// Each of these types describes one kind of push: its name, the task that listens for it, and a sample with a given ID.
struct Answer {
    static constexpr char kName[] = "an answer";
    using Listener = game_tasks::AnswerListenerTask;
    static std::string Query(const std::string& id) {
        return "<query xmlns='yarvel:iq:processanswer'><answer>" +
               PlayerElement("Ben", "<correct>true</correct><time>" + id + "</time>") + "</answer></query>";
    }
};

struct Question {
    static constexpr char kName[] = "a question";
    using Listener = game_tasks::QuestionListenerTask;
    static std::string Query(const std::string& id) {
        std::string query = "<query xmlns='yarvel:iq:question'><id>" + id +
                            "</id><type>text</type><text>Which river flows through the capital of Hungary?</text>"
                            "<questionNumber>3</questionNumber><timeout>15000</timeout>"
                            "<utc_timeout>1800000000</utc_timeout><correct_ans>Danube</correct_ans>";
        for (const std::string option : {"Rhine", "Danube", "Vistula", "Elbe"}) {
            query += "<option><text>" + option + "</text></option>";
        }
        return query + "</query>";
    }
};

struct RoundResult {
    static constexpr char kName[] = "a round result";
    using Listener = game_tasks::RoundResultListenerTask;
    static std::string Query(const std::string& id) {
        std::string query =
            "<query xmlns='yarvel:iq:broadcast:roundresult'><correctans>The Danube</correctans><fastest>Anna</fastest>"
            "<time_saved>2500</time_saved><survey_next>false</survey_next><questionid>" +
            id + "</questionid><claim>";
        for (const char* name : {"Anna", "Ben", "Cem", "Dora"}) {
            query += PlayerElement(name,
                                   "<roundwinner>true</roundwinner><answercorrect>true</answercorrect>"
                                   "<yarvel>YA</yarvel><time>" +
                                       id + "</time>");
        }
        return query + "</claim></query>";
    }
};

template <class Shape>
std::string AllPushes() {
    std::string pushes;
    for (int i = 0; i < kPushes; ++i) {
        const std::string id = std::to_string(i);
        pushes += "<iq type='set' from='table-12@game.quiz.test/host' to='anna@quiz.test/phone' id='push-" + id + "'>" +
                  Shape::Query(id) + "</iq>";
    }
    return pushes;
}

// Listens for another kind of push, which is not sent here. The game also has many such listeners.
class OtherListener : public XmppListenerTask<int> {
public:
    explicit OtherListener(int number) : XmppListenerTask("yarvel:iq:broadcast:other" + std::to_string(number)) {}

private:
    int ExtractFromPacket(const XmlElement&) override { return 0; }
};

struct NullParseHandler : XmppStanzaParseHandler {
    void OnStreamStart(const XmlElement&) override {}
    void OnStanza(const XmlElement&) override {}
    void OnStreamEnd() override {}
    void OnXmlError() override {}
};

// Returns the processor time that `work` needs on the calling thread. It does not depend on the load of the machine.
template <class Work>
double MeasureCpuSeconds(Work work) {
    const auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
    };
    const double start = now();
    work();
    return now() - start;
}

// Feeds the pushes in chunks, as if they were read from a socket.
template <class Reader>
void FeedInChunks(const std::string& pushes, Reader read) {
    for (std::size_t at = 0; at < pushes.size(); at += 4096) {
        read(pushes.data() + at, std::min<std::size_t>(4096, pushes.size() - at));
    }
}

// Runs the callbacks of the main thread on the benchmark's only thread. In the game, the main thread runs them once per
// frame, long after the push was read. Here the pushes come so fast that two threads would mostly wait for each other's
// memory.
void RunPostedCallbacks() {
    for (const auto& function : engine::takePostedFunctions()) function->run();
}

// Measures the whole path of a push from the socket to the callback, with its acknowledgement. For comparison, also
// measures the path from the parser to the callback, and the parser alone.
template <class Shape>
void PushesFromServerToMainThread(benchmark::State& state) {
    ClientWorld world;
    practice::ClientConnection& player = world.logIn();
    login_context() = {.client = world.pump->client(),
                       .game_domains = {Jid("game.quiz.test")},
                       .login_domains = {Jid("quiz.test"), Jid("guest.quiz.test"), Jid("google.quiz.test")}};
    for (int i = 1; i < 40; ++i) (new OtherListener(i))->Start();
    int received = 0;
    auto* listener = new typename Shape::Listener;
    listener->callback = [&](auto) { ++received; };
    listener->Start();

    const std::string pushes = AllPushes<Shape>();
    std::vector<double> whole_road, to_callback, parsing;
    for (auto _ : state) {
        player.send(pushes);
        whole_road.push_back(MeasureCpuSeconds([&] {
            for (received = 0; received < kPushes; RunPostedCallbacks())
                talk_base::Thread::Current()->ProcessMessages(1);
        }));
        XmppEngine& engine = *world.pump->client()->engine();
        to_callback.push_back(MeasureCpuSeconds([&] {
            FeedInChunks(pushes, [&](const char* bytes, std::size_t length) {
                engine.HandleInput(bytes, length);
                RunPostedCallbacks();
            });
        }));
        world.processMessages();

        NullParseHandler handler;
        XmppStanzaParser parser(handler);
        parser.Parse("<a xmlns='jabber:client'>", 25, false);
        parsing.push_back(MeasureCpuSeconds([&] {
            FeedInChunks(pushes, [&](const char* bytes, std::size_t length) { parser.Parse(bytes, length, false); });
        }));
    }
    state.counters["us_whole"] = bench::median(whole_road) / kPushes * 1e6;
    state.counters["us_to_callback"] = bench::median(to_callback) / kPushes * 1e6;
    state.counters["us_parsing"] = bench::median(parsing) / kPushes * 1e6;
    bench::report(std::string("time to dispatch, read and deliver ") + Shape::kName,
                  bench::median(to_callback) / bench::median(parsing) - 1, bench::Goal::AtMost, 1,
                  "of the parsing time");
}
BENCHMARK(PushesFromServerToMainThread<Answer>)->Iterations(9)->Unit(benchmark::kMillisecond);
BENCHMARK(PushesFromServerToMainThread<Question>)->Iterations(9)->Unit(benchmark::kMillisecond);
BENCHMARK(PushesFromServerToMainThread<RoundResult>)->Iterations(9)->Unit(benchmark::kMillisecond);

}  // namespace
