#include "world/other_threads.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <stdexcept>
#include <string_view>
#include <thread>

namespace {

constexpr char kThreads[] = "/proc/self/task";
constexpr auto kPatience = std::chrono::seconds(60);

long timesOthersFellAsleep() {
    rusage all{};
    rusage own{};
    getrusage(RUSAGE_SELF, &all);
    getrusage(RUSAGE_THREAD, &own);
    return all.ru_nvcsw - own.ru_nvcsw;
}

std::size_t countOthers() {
    constexpr std::size_t kLinksBesideTheirs = 3;  // two of the folder itself, and one of the calling thread
    struct stat folder {};
    stat(kThreads, &folder);
    return folder.st_nlink - kLinksBesideTheirs;
}

}  // namespace

// The threads are checked one after the other. A thread that was already checked may be woken by another one, which
// then falls asleep. So no thread may have fallen asleep during the check.
void OtherThreads::awaitRest() {
    const auto end = std::chrono::steady_clock::now() + kPatience;
    for (;; std::this_thread::sleep_for(std::chrono::microseconds(30))) {
        const long before = timesOthersFellAsleep();
        if (areAllAsleep() && timesOthersFellAsleep() == before) return;
        if (std::chrono::steady_clock::now() > end) throw std::runtime_error("a thread does not come to rest");
    }
}

bool OtherThreads::areAllAsleep() {
    bool areAllKnown = countOthers() == statFiles_.size();
    for (auto file = statFiles_.begin(); areAllKnown && file != statFiles_.end(); ++file) {
        char text[64];  // "1234 (name) S ..."
        const ssize_t length = pread(*file, text, sizeof text, 0);
        areAllKnown = length > 0;
        if (areAllKnown && std::string_view(text, length).find(") S ") == std::string_view::npos) return false;
    }
    if (!areAllKnown) findThreads();
    return areAllKnown;
}

void OtherThreads::findThreads() {
    forgetThreads();
    const std::string self = std::to_string(gettid());
    for (const auto& thread : std::filesystem::directory_iterator(kThreads)) {
        if (thread.path().filename() == self) continue;
        statFiles_.push_back(open((thread.path() / "stat").c_str(), O_RDONLY | O_CLOEXEC));
    }
}

void OtherThreads::forgetThreads() {
    for (const int file : statFiles_) close(file);
    statFiles_.clear();
}
