#include <sys/resource.h>
#include <unistd.h>

#include <fstream>
#include <iostream>

#include "engine/web/page.h"

// Does with a web page what the game is about to do with it, and may die of that. It ends with 0 when all went well;
// web/rehearsal.h says why.
namespace {

constexpr rlim_t kMostProcessorSeconds = 2;
constexpr rlim_t kMostNewBytes = 512 << 20;

rlim_t mappedBytes() {
    rlim_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages;
    return pages * static_cast<rlim_t>(getpagesize());
}

void limit(auto resource, rlim_t most) {
    const rlimit softAndHard{most, most};
    setrlimit(resource, &softAndHard);
}

}  // namespace

int main() {
    limit(RLIMIT_CORE, 0);
    limit(RLIMIT_CPU, kMostProcessorSeconds);
    limit(RLIMIT_AS, mappedBytes() + kMostNewBytes);
    _exit(engine::Page::canBeShown(std::cin) ? 0 : 1);
}
