#include <GLES2/gl2.h>

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <set>
#include <span>
#include <thread>

#include "device/java_device.h"
#include "engine/device/files.h"
#include "engine/device/settings.h"
#include "engine/pictures/screenshot.h"
#include "engine/web/web_view.h"
#include "frame_times.h"
#include "goals.h"
#include "platform/settings_keys.h"
#include "platform/web/web_manager.h"
#include "practice/server.h"
#include "screens/screen_world.h"
#include "support/costly_page.h"
#include "support/costly_pictures.h"
#include "support/gzip_bomb.h"
#include "support/web_server.h"
#include "talk/base64.h"
#include "widgets/pictures/round_picture.h"
#include "widgets/web/web_view_layer.h"

// Measures public games that are really drawn. They are played by taps on the Java device against the practice server.
namespace {

using Clock = std::chrono::steady_clock;
using bench::Goal;

double millisecondsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

class BenchmarkPlayer {
public:
    explicit BenchmarkPlayer(unsigned drawsEvery = 1)
        : world({.serverOptions = {.gameplay = {.max_questions_per_game = 6},
                                   .initial_energy = 20,
                                   .config = {{"max_energy", "20"}}},
                 .makeView = [drawsEvery] {
                     return on_screen::makeFrameSkippingWindow(on_screen::kDefaultScreenSize, drawsEvery);
                 }}) {
        engine::settings().setBool(keys::kFirstTimeGuestUser, true);
        world.start();
        world.run(2);
    }

    // Plays a game from the lobby until the player is back there. Calls `answer` once for each question, when its
    // options are visible.
    bool playGame(const std::function<void(const practice::CurrentQuestion&)>& answer) {
        world.tap("yq_ui_main_playnow_text.png");
        int answered = 0;
        const auto isToAnswer = [&] {
            const auto open = world.gameServer().currentQuestion();
            return open && open->number > answered && world.shows(open->text) && world.shows(open->right_answer);
        };
        while (world.runUntil([&] { return isToAnswer() || world.shows("home.png"); }) && isToAnswer()) {
            const practice::CurrentQuestion question = *world.gameServer().currentQuestion();
            answered = question.number;
            world.run(1);
            answer(question);
        }
        world.run(6);
        // The first tap may only close a notice.
        for (int taps = 0; taps < 5 && world.shows("home.png"); ++taps) {
            world.tap("home.png");
            world.run(1.5f);
        }
        const bool isBack = world.waitFor("yq_ui_main_playnow_text.png");
        world.run(2);
        return answered > 0 && isBack;
    }
    bool playGame() {
        return playGame([this](const practice::CurrentQuestion& question) { world.tap(question.right_answer); });
    }

    JavaDevice phone;
    ScreenWorld world;
};

std::vector<double> measureDrawnFrames(GameWorld& world, const std::function<void()>& action) {
    return bench::measureFrames(world, action, glFinish);
}

void framesOfAGame(benchmark::State& state) {
    BenchmarkPlayer player;
    std::vector<double> times;
    for (auto _ : state) {
        times = measureDrawnFrames(player.world, [&] {
            if (!player.playGame()) state.SkipWithError("the game did not end");
        });
    }
    if (std::getenv("GALLIUM_NOOP")) {
        bench::report("a frame of a public game without rasterising", bench::median(times), Goal::AtMost, 0.5, "ms");
        bench::report("the longest frame of a public game without rasterising", times.back(), Goal::AtMost, 33, "ms");
    } else {
        bench::report("a drawn frame of a public game", bench::median(times), Goal::AtMost, 12, "ms");
        bench::report("99 % of the drawn frames of a public game", times[times.size() * 99 / 100], Goal::AtMost, 33,
                      "ms");
    }
}
BENCHMARK(framesOfAGame)->Iterations(1)->Unit(benchmark::kSecond);

std::size_t largestPlayerPictureBytes(const engine::Node& node) {
    std::size_t largest = 0;
    if (const auto* face = engine::as<const RoundPicture>(&node); face && face->picture()) {
        largest = std::span(face->picture()->texture()->image().pixels()).size_bytes();
    }
    for (const auto& child : node.children()) largest = std::max(largest, largestPlayerPictureBytes(*child));
    return largest;
}

// Half of the other players have pictures that take long to decode. The other half have pictures that need much memory.
void framesWithCostlyPictures(benchmark::State& state) {
    BenchmarkPlayer player;
    const auto answerCard = [cards = 0, slow = talk_base::Base64Encode(makeSlowJpeg(800)),
                             huge = talk_base::Base64Encode(makeHugePng())](practice::ClientConnection& line,
                                                                            const practice::Element& request) mutable {
        const std::string& face = ++cards % 2 == 0 ? slow : huge;
        line.answer(request, "<query xmlns='quobi:game:vcards'><vcard>" + face + "</vcard></query>");
    };
    player.world.xmppServer().on("quobi:game:vcards", answerCard);
    std::vector<double> times;
    std::size_t largest = 0;
    for (auto _ : state) {
        times = measureDrawnFrames(player.world, [&] {
            const bool isPlayed = player.playGame([&](const practice::CurrentQuestion& question) {
                largest = std::max(largest, largestPlayerPictureBytes(*engine::director().runningScene()));
                player.world.tap(question.right_answer);
            });
            if (!isPlayed) state.SkipWithError("the game did not end");
        });
    }
    bench::report("the longest frame while players have costly pictures", times.back(), Goal::AtMost, 33, "ms");
    // The renderer has its own copy of the picture.
    bench::report("memory for the largest picture of a player", 2 * static_cast<double>(largest) / 1e6, Goal::AtMost, 2,
                  "MB");
}
BENCHMARK(framesWithCostlyPictures)->Iterations(1)->Unit(benchmark::kSecond);

double readMemoryMegabytes(const std::string& field) {
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word;) {
        double kilobytes = 0;
        if (word == field && status >> kilobytes) return kilobytes * 1024 / 1e6;
    }
    return 0;
}

// Measures how much the memory of this process grows while the object exists.
class MemoryGrowth {
public:
    MemoryGrowth() { std::ofstream("/proc/self/clear_refs") << 5; }  // resets the peak value
    double peakMegabytes() const { return readMemoryMegabytes("VmHWM:") - initialMegabytes_; }

private:
    const double initialMegabytes_ = readMemoryMegabytes("VmRSS:");
};

// The picture of a player is a small compressed response that unpacks to a gigabyte.
void framesWithPackedResponse(benchmark::State& state) {
    BenchmarkPlayer player;
    const WebServer server([packed = makeGzipBombResponse(1000)](auto& connection) { connection.write(packed); });
    const MemoryGrowth growth;
    std::vector<double> times;
    for (auto _ : state) {
        times = measureDrawnFrames(player.world, [&] {
            bool isAnswered = false;
            quobi::WebManager::getInstance()->getWebPage(
                {.url = server.url("/face"), .immediate = true, .callback = [&](const auto&) { isAnswered = true; }});
            if (!player.world.waitUntil([&] { return isAnswered; })) state.SkipWithError("no response arrived");
            player.world.run(1);
        });
    }
    bench::report("the longest frame during a response that unpacks to 1 GB", times.back(), Goal::AtMost, 33, "ms");
    bench::report("memory for a response that unpacks to 1 GB", growth.peakMegabytes(), Goal::AtMost, 100, "MB");
}
BENCHMARK(framesWithPackedResponse)->Iterations(1)->Unit(benchmark::kSecond);

bool isPageShown() {
    const auto* page = on_screen::findNode<engine::WebView>();
    return page && !page->url().empty();
}

// Returns the time from the tap until the whole page is drawn.
double measurePageOpening(ScreenWorld& world) {
    const auto start = Clock::now();
    world.tap("HOW TO PLAY");
    if (!world.waitUntil(isPageShown)) return 60'000;
    on_screen::findNode<engine::WebView>()->evaluateAndWait("");
    return millisecondsSince(start);
}

// Returns the memory of all programs that this process has started, and of the programs that those have started.
double childProcessMegabytes() {
    std::set<std::string> family{std::to_string(getpid())};
    double kilobytes = 0;
    for (bool hasGrown = true; std::exchange(hasGrown, false);) {
        for (const auto& entry : std::filesystem::directory_iterator("/proc")) {
            std::ifstream status(entry.path() / "status");
            std::string parent;
            double size = 0;
            for (std::string word; status >> word;) {
                if (word == "PPid:") status >> parent;
                if (word == "VmRSS:") status >> size;
            }
            if (!family.contains(parent) || !family.insert(entry.path().filename()).second) continue;
            kilobytes += size;
            hasGrown = true;
        }
    }
    return kilobytes * 1024 / 1e6;
}

// Measures the game while web pages open. Another process loads and draws them. One of the pages is made to take long.
void framesOfAPage(benchmark::State& state) {
    BenchmarkPlayer player;
    player.world.tap("setting.png");
    player.world.run(1);
    // Saving a frame waits until all pictures are loaded. Before that, nothing is drawn.
    if (!engine::saveScreenshot(engine::writableFolder() + "settings.png")) state.SkipWithError("no frame was drawn");
    const WebServer stranger([](WebServer::Connection& client) { client.respond(makeCostlyPage()); });
    const MemoryGrowth growth;
    std::vector<double> times;
    double first = 0, next = 0;
    for (auto _ : state) {
        times = measureDrawnFrames(player.world, [&] {
            first = measurePageOpening(player.world);
            player.world.pressBack();
            std::this_thread::sleep_for(std::chrono::seconds(3));  // The player looks for another page.
            next = measurePageOpening(player.world);
            player.world.pressBack();
            openWebView(stranger.url("/"));
            const auto hasEnded = [&] { return isPageShown() || player.world.shows("This page cannot be shown."); };
            if (!player.world.waitUntil(hasEnded)) state.SkipWithError("the costly page neither opened nor failed");
            player.world.run(1);
            player.world.pressBack();
        });
    }
    bench::report("time from a tap until the first web page is shown", first / 1000, Goal::AtMost, 1, "s");
    bench::report("time from a tap until the next web page is shown", next / 1000, Goal::AtMost, 0.3, "s");
    bench::report("the longest frame while web pages open", times.back(), Goal::AtMost, 33, "ms");
    bench::report("memory of the game for open web pages", growth.peakMegabytes(), Goal::AtMost, 100, "MB");
    std::this_thread::sleep_for(std::chrono::seconds(32));
    bench::report("memory of page_renderer half a minute after the last page", childProcessMegabytes(), Goal::AtMost, 0,
                  "MB");
}
BENCHMARK(framesOfAPage)->Iterations(1)->Unit(benchmark::kSecond);

// Measures how much time the main thread needs for a scrolling page, in addition to the same frames of a page at rest.
void scrollingOfAPage(benchmark::State& state) {
    BenchmarkPlayer player;
    const WebServer web([](WebServer::Connection& client) {
        client.respond(repeated("<p>Ten questions, one winner, and <b>many coins</b>.", 500));
    });
    openWebView(web.url("/"));
    if (!player.world.waitUntil(isPageShown)) state.SkipWithError("the page did not open");
    on_screen::findNode<engine::WebView>()->evaluateAndWait("");
    const auto medianWhile = [&](float pointsInAFrame) {
        return bench::median(measureDrawnFrames(player.world, [&] {
            engine::Vec2 finger{320, 100};
            player.world.stage().touch(finger);
            for (int frame = 0; frame < 60; ++frame) {
                finger.y += pointsInAFrame;
                player.world.stage().moveTouch(finger);
                std::this_thread::sleep_for(std::chrono::milliseconds(33));
                player.world.step();
            }
            player.world.stage().endTouch(finger);
        }));
    };
    double still = 0, moving = 0;
    for (auto _ : state) {
        still = medianWhile(0);
        moving = medianWhile(12);
    }
    bench::report("additional time of the main thread for a frame of a scrolling page", moving - still, Goal::AtMost, 2,
                  "ms");
}
BENCHMARK(scrollingOfAPage)->Iterations(1)->Unit(benchmark::kSecond);

// Returns the time from the tap until the server has the answer. This includes the time to ask the server.
double measureAnswer(ScreenWorld& world, const practice::CurrentQuestion& question) {
    const auto answers = [&] { return world.gameServer().receivedStanzas("yarvel:iq:answer").size(); };
    const std::size_t before = answers();
    const engine::Vec2 option = engine::TestStage::centerOf(*on_screen::findText(question.right_answer));
    world.stage().touch(option);
    const auto start = Clock::now();
    world.stage().endTouch(option);
    while (answers() == before && millisecondsSince(start) < 1000) std::this_thread::yield();
    return millisecondsSince(start);
}

// Returns how many frames pass until the next question is shown, after it has arrived in the queue of the main thread.
// Returns 0 if the game ends instead.
int countFramesToNextQuestion(ScreenWorld& world, int last) {
    const auto next = [&] {
        const auto open = world.gameServer().currentQuestion();
        return open && open->number > last ? open : std::nullopt;
    };
    const auto state = [&] { return world.gameServer().playerInfo().table_state; };
    if (!world.runUntil([&] { return state() != "handle_answers"; })) return 0;
    world.run(4.6f);  // until the answer was revealed and the question was rated
    while (!next() && state() != "results") world.gameServer().advanceClock(0.1);
    const auto question = next();
    if (!question) return 0;
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    int frames = 0;
    do {
        world.step();
    } while (++frames < 300 && !world.shows(question->text));
    return frames;
}

void answerAndQuestionDelay(benchmark::State& state) {
    BenchmarkPlayer player(15);
    std::vector<double> answers, frames;
    for (auto _ : state) {
        player.playGame([&](const practice::CurrentQuestion& question) {
            answers.push_back(measureAnswer(player.world, question));
            if (const int count = countFramesToNextQuestion(player.world, question.number)) frames.push_back(count);
        });
    }
    if (frames.empty()) return state.SkipWithError("there was no second question");
    bench::report("time from a tap on an option until the server has the answer", bench::median(answers), Goal::AtMost,
                  2, "ms");
    bench::report("frames from the arrival of a question until it is shown", bench::median(frames), Goal::AtMost, 1,
                  "frames");
}
BENCHMARK(answerAndQuestionDelay)->Iterations(1)->Unit(benchmark::kSecond);

// The measured memory includes the practice server, because it runs in the same process.
void memoryAfterTenGames(benchmark::State& state) {
    BenchmarkPlayer player(15);
    for (auto _ : state) {
        if (!player.playGame()) state.SkipWithError("a game did not end");
    }
    bench::report("memory in the lobby after ten games, with the Java VM", readMemoryMegabytes("VmRSS:"), Goal::AtMost,
                  400, "MB");
}
BENCHMARK(memoryAfterTenGames)->Iterations(10)->Unit(benchmark::kSecond);

}  // namespace
