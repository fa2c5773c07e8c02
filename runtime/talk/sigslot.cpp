#include "talk/sigslot.h"

#include <mutex>

namespace sigslot {

namespace {

// Protects the lists of all signals and all receivers. They share one mutex, because each connection is stored in two
// lists: the list of its signal and the list of its receiver. A signal does not hold the mutex while it calls a slot.
std::mutex mutex;

}  // namespace

void receiver_base::disconnect_all() {
    const std::lock_guard lock(mutex);
    for (signal_base* signal : signals_) signal->remove(this);
    signals_.clear();
}

void signal_base::add(std::shared_ptr<connection> new_connection) {
    const std::lock_guard lock(mutex);
    auto list = connections_ ? std::make_shared<connection_list>(*connections_) : std::make_shared<connection_list>();
    new_connection->receiver->signals_.push_back(this);
    list->push_back(std::move(new_connection));
    connections_ = std::move(list);
}

void signal_base::disconnect(receiver_base* receiver) {
    const std::lock_guard lock(mutex);
    remove(receiver);
    std::erase(receiver->signals_, this);
}

void signal_base::disconnect_all() {
    const std::lock_guard lock(mutex);
    if (!connections_) return;
    for (const auto& each : *connections_) {
        each->connected = false;
        std::erase(each->receiver->signals_, this);
    }
    connections_.reset();
}

void signal_base::remove(receiver_base* receiver) {
    if (!connections_) return;
    auto kept = std::make_shared<connection_list>();
    for (const auto& each : *connections_) {
        if (each->receiver == receiver) {
            each->connected = false;
        } else {
            kept->push_back(each);
        }
    }
    connections_ = std::move(kept);
}

std::shared_ptr<const signal_base::connection_list> signal_base::connections() const {
    const std::lock_guard lock(mutex);
    return connections_;
}

}  // namespace sigslot
