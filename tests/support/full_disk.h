#pragma once

#include <sys/resource.h>

#include <csignal>

// While it lives, no file of this process can grow beyond so many bytes.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) {
        struct sigaction handling;
        sigaction(SIGXFSZ, nullptr, &handling);
        if (handling.sa_handler == SIG_DFL) std::signal(SIGXFSZ, SIG_IGN);  // a Java VM has a handler of its own
        getrlimit(RLIMIT_FSIZE, &before_);
        const rlimit full{bytes, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit before_;
};
