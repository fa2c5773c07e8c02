/*
 * Runs the event loop of the sockets with poll() and an eventfd that lets other threads end a
 * wait. The poll list is rebuilt from the registered sockets on each call, so changes made by
 * handlers take effect in the next wait.
 */
#include "talk/physical_socket_server.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <system_error>
#include <vector>

#include "talk/clock.h"
#include "talk/physical_socket.h"

namespace talk_base {

PhysicalSocketServer::PhysicalSocketServer() : wakeup_descriptor_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    if (wakeup_descriptor_ < 0) throw std::system_error(errno, std::generic_category(), "eventfd");
}

PhysicalSocketServer::~PhysicalSocketServer() { close(wakeup_descriptor_); }

std::unique_ptr<AsyncSocket> PhysicalSocketServer::CreateAsyncSocket(int family) {
    return std::make_unique<PhysicalSocket>(this, family);
}

void PhysicalSocketServer::WaitForEvents(std::uint64_t max_milliseconds) {
    std::vector<pollfd> polled{{wakeup_descriptor_, POLLIN, 0}};
    // The 0 belongs to the eventfd and keeps both lists aligned. Socket ids start at 1.
    std::vector<std::uint64_t> registration_ids{0};
    for (const auto& [number, socket] : sockets_) {
        polled.push_back({socket->descriptor(), socket->WantedEvents(), 0});
        registration_ids.push_back(number);
    }

    // While a ManualClock exists, time passes only when Advance is called, which also wakes this server. So wait
    // without a timeout.
    const bool endless = max_milliseconds == kForever || (max_milliseconds > 0 && ManualClock::IsInstalled());
    // poll() takes an int, so a longer wait is cut to INT_MAX and may end early.
    const int timeout = endless ? -1 : static_cast<int>(std::min<std::uint64_t>(max_milliseconds, INT_MAX));
    if (poll(polled.data(), polled.size(), timeout) <= 0) return;

    if (polled[0].revents != 0) {
        eventfd_t count;
        eventfd_read(wakeup_descriptor_, &count);
        // Cleared after the read. In the reverse order, the read could consume a new wake-up while
        // the flag stays set, and later calls of WakeUp would write nothing.
        is_wakeup_pending_ = false;
    }
    for (std::size_t i = 1; i < polled.size(); ++i) {
        for (const auto handle : {&PhysicalSocket::OnReadable, &PhysicalSocket::OnWritable}) {
            // Looked up again before each call, because the previous handler may have closed or
            // deleted any socket.
            const auto socket = sockets_.find(registration_ids[i]);
            if (polled[i].revents != 0 && socket != sockets_.end()) (socket->second->*handle)(polled[i].revents);
        }
    }
}

void PhysicalSocketServer::WakeUp() {
    if (!is_wakeup_pending_.exchange(true)) eventfd_write(wakeup_descriptor_, 1);
}

std::uint64_t PhysicalSocketServer::RegisterSocket(PhysicalSocket* socket) {
    sockets_.emplace(++last_registration_id_, socket);
    return last_registration_id_;
}

}  // namespace talk_base
