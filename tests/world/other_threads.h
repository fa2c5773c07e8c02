#pragma once

#include <vector>

// Waits for all other threads of the process: those of the session, the server, the downloads and Java. It reads their
// states from the kernel, so the threads need no code for it and none of them can be missed.
class OtherThreads {
public:
    OtherThreads() = default;
    ~OtherThreads() { closeStatFiles(); }
    OtherThreads(const OtherThreads&) = delete;
    OtherThreads& operator=(const OtherThreads&) = delete;

    // Waits until all threads sleep at the same moment. Data that is written to a local socket wakes its reader at
    // once, so no message is in transit at that moment. Nothing more happens until the caller or a real timer wakes a
    // thread.
    void waitUntilIdle();

private:
    bool areAllAsleep();
    void openStatFiles();
    void closeStatFiles();

    std::vector<int> statDescriptors_;  // of /proc/self/task/*/stat, one for each thread
};
