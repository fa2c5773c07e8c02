/*
 * Picks the next transfer to run without searching the waiting ones. Each server has its own
 * ordered queue, and `startableTransfers_` holds just the heads of those that may start. Edits to
 * a server go through `updateServerTransfers`, which keeps the two in step.
 */
#include "engine/device/transfer_queue.h"

namespace engine {

void TransferQueue::add(HttpTransfer& transfer, Position position) {
    updateServerTransfers(transfer.server(),
                          [&](ServerTransfers& server) { server.waitingTransfers.emplace(position, &transfer); });
}

void TransferQueue::remove(const HttpTransfer& transfer, Position position) {
    updateServerTransfers(transfer.server(), [&](ServerTransfers& server) { server.waitingTransfers.erase(position); });
}

// With a limit of 1, let server A have positions 3 and 5 and server B position 4. After 3 starts,
// A is full, so 4 is next; 5 becomes startable when A's slot is released.
HttpTransfer* TransferQueue::startNextTransfer() {
    if (runningCount_ == maxRunningTotal_ || startableTransfers_.empty()) return nullptr;
    HttpTransfer* const next = startableTransfers_.begin()->second;
    updateServerTransfers(next->server(), [](ServerTransfers& server) {
        server.waitingTransfers.erase(server.waitingTransfers.begin());
        ++server.runningCount;
    });
    ++runningCount_;
    return next;
}

void TransferQueue::releaseSlot(const HttpTransfer& transfer) {
    updateServerTransfers(transfer.server(), [](ServerTransfers& server) { --server.runningCount; });
    --runningCount_;
}

void TransferQueue::updateServerTransfers(const std::string& name,
                                          const std::function<void(ServerTransfers&)>& update) {
    ServerTransfers& server = servers_[name];
    if (canStartNext(server)) startableTransfers_.erase(server.waitingTransfers.begin()->first);
    update(server);
    if (canStartNext(server)) startableTransfers_.insert(*server.waitingTransfers.begin());
    // Idle servers are dropped, so the map does not grow with every name seen.
    if (server.runningCount == 0 && server.waitingTransfers.empty()) servers_.erase(name);
}

}  // namespace engine
