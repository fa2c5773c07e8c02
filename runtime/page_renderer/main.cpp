#include <malloc.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <iostream>
#include <optional>
#include <span>
#include <sstream>

#include "engine/device/safe_transfer.h"
#include "page.h"

// Gets one web page, lays it out, and draws the strips that the game asks for; engine/web/page_talk.h has their
// conversation. It ends with the game, at its own limits, or of the page.
namespace {

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr bool kIsSanitized = true;  // so it is slow, and needs all of the address space
#else
constexpr bool kIsSanitized = false;
#endif

// For each question. The clock is for silent servers.
constexpr itimerval kMostProcessorTime{{}, {kIsSanitized ? 40 : 5, 0}};
constexpr unsigned kMostSeconds = 60;
constexpr int kMostNewBytes = 512 << 20;

// The game may have blocked or ignored them.
void resetSignals() {
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    for (const int signal : {SIGALRM, SIGPROF, SIGPIPE}) std::signal(signal, SIG_DFL);
}

rlim_t mappedBytes() {
    rlim_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages;
    return pages * static_cast<rlim_t>(getpagesize());
}

void limit(auto resource, rlim_t most) {
    const rlimit softAndHard{most, most};
    setrlimit(resource, &softAndHard);
}

// To give back what a strip has taken, and get it anew for the next, takes longer than to draw it. Threads, on which
// names of servers are looked up, would each set memory apart.
void keepMemory() {
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, kMostNewBytes);
}

void startClocks() {
    alarm(kMostSeconds);
    setitimer(ITIMER_PROF, &kMostProcessorTime, nullptr);
}

bool write(const void* bytes, std::size_t size, std::size_t to) {
    return pwrite(engine::kPageFile, bytes, size, static_cast<off_t>(to)) == static_cast<ssize_t>(size);
}

}  // namespace

int main() {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    resetSignals();
    limit(RLIMIT_CORE, 0);
    if (!kIsSanitized) limit(RLIMIT_AS, mappedBytes() + kMostNewBytes);
    keepMemory();
    engine::PageOrder order;
    std::cin >> order;
    engine::setHttpRoots(order.roots);
    std::optional<engine::Page> page;
    for (engine::PageStrip strip; recv(engine::kPageLine, &strip, sizeof strip, 0) == sizeof strip; alarm(0)) {
        startClocks();
        std::string facts;
        if (!page) {
            page.emplace(order, strip.width);
            std::ostringstream text;
            text << page->facts();
            facts = std::move(text).str().substr(0, engine::kMostBytesOfFacts);
        }
        const engine::Image picture = page->picture(strip);
        const auto pixels = std::as_bytes(std::span(picture.pixels()));
        const auto bytesOfFacts = static_cast<unsigned>(facts.size());
        if (!write(pixels.data(), pixels.size(), 0) || !write(facts.data(), facts.size(), pixels.size())) break;
        send(engine::kPageLine, &bytesOfFacts, sizeof bytesOfFacts, 0);
    }
    _exit(0);
}
