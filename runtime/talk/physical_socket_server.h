#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>

#include "talk/async_socket.h"

namespace talk_base {

class PhysicalSocket;

// Waits for the sockets it made and raises their events. One thread serves it; only WakeUp is for all threads.
// Its sockets end before it does.
class PhysicalSocketServer {
public:
    PhysicalSocketServer();
    ~PhysicalSocketServer();
    PhysicalSocketServer(const PhysicalSocketServer&) = delete;
    PhysicalSocketServer& operator=(const PhysicalSocketServer&) = delete;

    // A TCP socket for AF_INET or AF_INET6. What is wrong with the family shows when it connects.
    std::unique_ptr<AsyncSocket> CreateAsyncSocket(int family);

    static constexpr std::uint64_t kForever = UINT64_MAX;

    // Raises the events that are due, waiting that many milliseconds at most for the first, or for WakeUp.
    void Wait(std::uint64_t milliseconds);
    void WakeUp();

private:
    friend class PhysicalSocket;

    // Each opening of a socket has a number of its own, so that what poll said of an earlier one reaches nobody.
    std::uint64_t Add(PhysicalSocket* socket);
    void Remove(std::uint64_t number) { sockets_.erase(number); }

    int wake_fd_;
    std::atomic<bool> woken_ = false;
    std::uint64_t last_number_ = 0;
    std::map<std::uint64_t, PhysicalSocket*> sockets_;
};

}  // namespace talk_base
