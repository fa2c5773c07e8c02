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
constexpr auto kMaxWait = std::chrono::seconds(60);

long countSleepsOfOtherThreads() {
    rusage all{};
    rusage own{};
    getrusage(RUSAGE_SELF, &all);
    getrusage(RUSAGE_THREAD, &own);
    return all.ru_nvcsw - own.ru_nvcsw;
}

std::size_t countOtherThreads() {
    constexpr std::size_t kOtherLinks = 3;  // two of the folder itself, and one of the calling thread
    struct stat folder {};
    stat(kThreads, &folder);
    return folder.st_nlink - kOtherLinks;
}

}  // namespace

// The threads are checked one after the other. A thread that was already checked may be woken by another one, which
// then falls asleep. So no thread may have fallen asleep during the check.
void OtherThreads::waitUntilIdle() {
    const auto end = std::chrono::steady_clock::now() + kMaxWait;
    for (;; std::this_thread::sleep_for(std::chrono::microseconds(30))) {
        const long before = countSleepsOfOtherThreads();
        if (areAllAsleep() && countSleepsOfOtherThreads() == before) return;
        if (std::chrono::steady_clock::now() > end) throw std::runtime_error("the other threads did not become idle");
    }
}

bool OtherThreads::areAllAsleep() {
    bool areAllKnown = countOtherThreads() == statDescriptors_.size();
    for (auto file = statDescriptors_.begin(); areAllKnown && file != statDescriptors_.end(); ++file) {
        char text[64];  // "1234 (name) S ..."
        const ssize_t length = pread(*file, text, sizeof text, 0);
        areAllKnown = length > 0;
        if (areAllKnown && std::string_view(text, length).find(") S ") == std::string_view::npos) return false;
    }
    if (!areAllKnown) openStatFiles();
    return areAllKnown;
}

void OtherThreads::openStatFiles() {
    closeStatFiles();
    const std::string self = std::to_string(gettid());
    for (const auto& thread : std::filesystem::directory_iterator(kThreads)) {
        if (thread.path().filename() == self) continue;
        statDescriptors_.push_back(open((thread.path() / "stat").c_str(), O_RDONLY | O_CLOEXEC));
    }
}

void OtherThreads::closeStatFiles() {
    for (const int file : statDescriptors_) close(file);
    statDescriptors_.clear();
}
