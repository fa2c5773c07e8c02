/*
 * Times a web cache in three ways: a picture served from memory, a picture served from disk, and a
 * hundred pictures stored at once. Each benchmark first fills a folder on disk with cached
 * pictures and then opens the cache on it. The function url() ties the parts together: the same
 * number gives the same address in the records and in the requests.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/core/main_thread.h"
#include "engine/device/data_folder.h"
#include "engine/device/files.h"
#include "goals.h"
#include "platform/device/device_helper.h"
#include "platform/web/web_manager.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr int kRecords = 2000;
const std::string kPicture(100'000, 'p');

std::string url(int number) {
    return "https://content.quiz.example/questions/picture-" + std::to_string(number) + ".png";
}

// A writable folder with 2,000 cached pictures.
class CacheFolder {
public:
    // Leftovers of an earlier run go first, because create_hard_link throws if the name already
    // exists. The picture is written once and then linked under each cached name, so 2,000 entries
    // take the disk space of one.
    CacheFolder() : folder_(std::filesystem::temp_directory_path() / "quiz-bench") {
        std::filesystem::remove_all(folder_);
        engine::setDataFolder(folder_.string());
        const std::string files = engine::writableFolder(), picture = files + "picture";
        std::ofstream(picture) << kPicture;
        std::ofstream records(files + "webcache.data");
        for (int i = 0; i < kRecords; ++i) {
            std::filesystem::create_hard_link(picture, files + quobi::WebManager::encodeFilename(url(i)));
            records << url(i) << " 99999999999\n";
        }
    }
    ~CacheFolder() { std::filesystem::remove_all(folder_); }

private:
    std::filesystem::path folder_;
};

void measureCacheHit(benchmark::State& state, quobi::MEDIUM medium) {
    // Declared before the manager, so the folder exists when the manager is created and is removed
    // only after the manager is gone.
    const CacheFolder disk;
    quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(true);
    quobi::WebManager web;
    int number = 0;
    std::size_t size = 0;
    bool right = true;
    const auto ask = [&] {
        web.getWebPage({.url = url(number), .callback = [&](const quobi::QbResponse& response) {
                            size += response.body().size();
                            right = right && response.medium == medium;
                        }});
    };
    // The first request cannot be a hit in memory yet. It runs before the timed loop, and its
    // verdict is dropped.
    if (medium == quobi::MEDIUM::Memory) {
        ask();
        right = true;
    }
    for (auto _ : state) {
        ask();
        // A repeated address could be answered from memory, so each request to the disk takes the
        // next picture. The fixed number of iterations equals kRecords, so the numbers 0 to 1999
        // all have a record.
        if (medium == quobi::MEDIUM::Disk) ++number;
    }
    // The flag starts as true and would stay so if no callback ran; the size check catches that
    // case.
    if (!right || size < kPicture.size()) state.SkipWithError("the file did not come from the measured cache");
}

void HitInMemory(benchmark::State& state) { measureCacheHit(state, quobi::MEDIUM::Memory); }
BENCHMARK(HitInMemory);

void HitOnDisk(benchmark::State& state) { measureCacheHit(state, quobi::MEDIUM::Disk); }
BENCHMARK(HitOnDisk)->Iterations(kRecords);

// Measures how much time the main thread needs for a hundred downloads that arrive in one frame, and how long the disk
// is busy.
void HundredStores(benchmark::State& state) {
    const CacheFolder disk;
    quobi::ExpiringCache cache("webcache.data", {"bench", "", "", "", "", ""});
    const auto body = std::make_shared<const std::string>(kPicture);
    // Starts behind the numbers of the cached pictures, so each store adds a new address.
    int number = kRecords;
    double mainThread = 0, untilWritten = 0;
    for (auto _ : state) {
        int written = 0;
        const auto start = Clock::now();
        for (int i = 0; i < 100; ++i) {
            cache.store(url(number++), body, 99999999999, [&](const std::string&) { ++written; });
        }
        std::chrono::duration<double> spent = Clock::now() - start;
        // Only the store calls and the posted functions count as time of the main thread; the
        // sleeps between them do not. The loop ends after all hundred callbacks, so none of them
        // can touch `written` after its scope ends.
        while (written < 100) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            const auto step = Clock::now();
            for (auto& function : engine::takePostedFunctions()) function->run();
            spent += Clock::now() - step;
        }
        state.SetIterationTime(spent.count());
        mainThread += spent.count();
        untilWritten += std::chrono::duration<double>(Clock::now() - start).count();
    }
    const auto rounds = static_cast<double>(state.iterations());
    state.counters["ms_until_written"] = untilWritten / rounds * 1000;
    bench::report("time of the main thread to store a hundred files of 100 KB", mainThread / rounds * 1000,
                  bench::Goal::AtMost, 2, "ms");
}
BENCHMARK(HundredStores)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
