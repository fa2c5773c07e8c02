#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>

#include "talk/async_socket.h"

namespace talk_base {

class PhysicalSocket;

// Creates sockets, waits for their events and raises them. Only one thread may use it, except for WakeUp, which may be
// called from any thread. Its sockets must be destroyed before it.
class PhysicalSocketServer {
public:
    PhysicalSocketServer();
    ~PhysicalSocketServer();
    PhysicalSocketServer(const PhysicalSocketServer&) = delete;
    PhysicalSocketServer& operator=(const PhysicalSocketServer&) = delete;

    // Creates a TCP socket for AF_INET or AF_INET6. Bind, Connect or Listen reports an unsupported family.
    std::unique_ptr<AsyncSocket> CreateAsyncSocket(int family);

    static constexpr std::uint64_t kForever = UINT64_MAX;

    // Waits until a socket has an event or WakeUp is called, but for at most `max_milliseconds` on the clock of Time().
    // Then raises the events of the sockets.
    void WaitForEvents(std::uint64_t max_milliseconds);
    void WakeUp();

    // Raised each time that a socket has received data. The argument is the number of bytes.
    sigslot::signal<std::size_t> SignalDataReceived;

private:
    friend class PhysicalSocket;

    // Returns a new id each time a socket is opened. If a handler closes the socket and opens it again, the events that
    // poll() has reported for the old id are ignored.
    std::uint64_t RegisterSocket(PhysicalSocket* socket);
    void UnregisterSocket(std::uint64_t registration_id) { sockets_.erase(registration_id); }

    int wakeup_descriptor_;
    std::atomic<bool> is_wakeup_pending_ = false;
    std::uint64_t last_registration_id_ = 0;
    std::map<std::uint64_t, PhysicalSocket*> sockets_;
};

}  // namespace talk_base
