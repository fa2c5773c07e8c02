#pragma once

#include <sys/resource.h>

#include <csignal>

// Simulates a full disk: while this object exists, no file of the process can grow beyond this size.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) {
        struct sigaction handling;
        sigaction(SIGXFSZ, nullptr, &handling);
        if (handling.sa_handler == SIG_DFL) std::signal(SIGXFSZ, SIG_IGN);  // A Java VM has its own handler.
        getrlimit(RLIMIT_FSIZE, &previousLimit_);
        const rlimit full{bytes, previousLimit_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &previousLimit_); }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit previousLimit_;
};
