#pragma once

#include <signal.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <iterator>
#include <string>
#include <thread>
#include <vector>

inline std::vector<pid_t> childrenOf(pid_t parent) {
    const std::string name = std::to_string(parent);
    std::ifstream children("/proc/" + name + "/task/" + name + "/children");
    return {std::istream_iterator<pid_t>(children), {}};
}

inline void killChildProcesses() {
    for (const pid_t child : childrenOf(getpid())) kill(child, SIGKILL);
    while (!childrenOf(getpid()).empty()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}
