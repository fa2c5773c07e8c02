#pragma once

#include <vector>

// All threads of the process but the one that made it: the session's, the server's, the downloads', Java's. It asks the
// kernel what they are doing, so it needs no help from them and cannot overlook one.
class OtherThreads {
public:
    OtherThreads() = default;
    ~OtherThreads() { forgetThreads(); }
    OtherThreads(const OtherThreads&) = delete;
    OtherThreads& operator=(const OtherThreads&) = delete;

    // Until there has been a moment at which all slept. What is written to a socket of this machine wakes its reader at
    // once, so nothing is on its way then, and nothing more happens until the caller or a real timer starts it.
    void awaitRest();

private:
    bool areAllAsleep();
    void findThreads();
    void forgetThreads();

    std::vector<int> statFiles_;  // one for each thread
};
