/*
 * Hands out waiting transfers from the lowest turn upwards while keeping to a limit per server and
 * one in total. The operations edit a server through `change`, which keeps `next_` in step with
 * the queues.
 */
#include "engine/device/transfer_line.h"

namespace engine {

void TransferLine::add(SafeTransfer& transfer, Turn turn) {
    change(transfer.server(), [&](Server& server) { server.waiting.emplace(turn, &transfer); });
}

void TransferLine::remove(const SafeTransfer& transfer, Turn turn) {
    change(transfer.server(), [&](Server& server) { server.waiting.erase(turn); });
}

SafeTransfer* TransferLine::begin() {
    if (running_ == together_ || next_.empty()) return nullptr;
    SafeTransfer* const next = next_.begin()->second;
    change(next->server(), [](Server& server) {
        server.waiting.erase(server.waiting.begin());
        ++server.running;
    });
    ++running_;
    return next;
}

void TransferLine::end(const SafeTransfer& transfer) {
    change(transfer.server(), [](Server& server) { --server.running; });
    --running_;
}

// The server's old candidate leaves `next_` before the edit, because the edit may replace it. A
// turn must be unique across servers, as it alone is the key in `next_`.
void TransferLine::change(const std::string& name, const std::function<void(Server&)>& change) {
    Server& server = servers_[name];
    if (hasNext(server)) next_.erase(server.waiting.begin()->first);
    change(server);
    if (hasNext(server)) next_.insert(*server.waiting.begin());
    if (server.running == 0 && server.waiting.empty()) servers_.erase(name);
}

}  // namespace engine
