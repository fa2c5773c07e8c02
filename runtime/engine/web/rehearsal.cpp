#include "engine/web/rehearsal.h"

#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <fstream>

namespace engine {
namespace {

constexpr time_t kMostProcessorSeconds = 2;
constexpr unsigned kMostSeconds = 20;  // for a copy that waits for something
constexpr rlim_t kMostNewBytes = 512 << 20;

rlim_t mappedBytes() {
    rlim_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages;
    return pages * static_cast<rlim_t>(sysconf(_SC_PAGESIZE));
}

// Java's handlers would report the end of the copy as a crash of the game.
void dieQuietlyOfSignals() {
    for (int number = 1; number < NSIG; ++number) std::signal(number, SIG_DFL);
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    prctl(PR_SET_DUMPABLE, 0);
}

[[noreturn]] void rehearse(const std::function<bool()>& work, rlim_t mapped) noexcept {
    dieQuietlyOfSignals();
    const itimerval processorTime{.it_interval = {}, .it_value = {kMostProcessorSeconds, 0}};
    setitimer(ITIMER_PROF, &processorTime, nullptr);
    alarm(kMostSeconds);
    const rlimit memory{mapped + kMostNewBytes, mapped + kMostNewBytes};
    if (mapped > 0) setrlimit(RLIMIT_AS, &memory);
    _exit(work() ? 0 : 1);
}

}  // namespace

Rehearsal::Rehearsal(const std::function<bool()>& work) {
    const rlim_t mapped = mappedBytes();
    copy_ = fork();
    if (copy_ == 0) rehearse(work, mapped);
    if (copy_ < 0) outcome_ = Outcome::NotHeld;
}

Rehearsal::~Rehearsal() {
    if (outcome() != Outcome::Pending) return;
    kill(copy_, SIGKILL);
    wait();
}

Rehearsal::Outcome Rehearsal::ask(bool waits) {
    while (outcome_ == Outcome::Pending) {
        int status = 0;
        const pid_t ended = waitpid(copy_, &status, waits ? 0 : WNOHANG);
        if (ended == 0) break;
        if (ended == copy_) {
            outcome_ = WIFEXITED(status) && WEXITSTATUS(status) == 0 ? Outcome::Passed : Outcome::Failed;
        } else if (errno != EINTR) {
            outcome_ = Outcome::NotHeld;
        }
    }
    return outcome_;
}

}  // namespace engine
