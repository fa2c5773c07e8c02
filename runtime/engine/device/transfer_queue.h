#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <unordered_map>

#include "engine/device/http_transfer.h"

namespace engine {

// The waiting transfers of one priority. Limits how many transfers run at the same time, for each server and in total.
// Operations stay fast even if very many transfers are waiting.
class TransferQueue {
public:
    using Position = std::int64_t;

    TransferQueue(int maxRunningPerServer, int maxRunningTotal)
        : maxRunningPerServer_(maxRunningPerServer), maxRunningTotal_(maxRunningTotal) {}

    void add(HttpTransfer& transfer, Position position);
    void remove(const HttpTransfer& transfer, Position position);  // removes a waiting transfer
    // Returns the first waiting transfer, in the order of the positions, and counts it as running. Skips transfers
    // whose server already has its maximum number of running transfers. Returns null if no transfer can start.
    HttpTransfer* startNextTransfer();
    void releaseSlot(const HttpTransfer& transfer);  // frees the slot of a running transfer

private:
    using TransfersByPosition = std::map<Position, HttpTransfer*>;
    struct ServerTransfers {
        int runningCount = 0;
        TransfersByPosition waitingTransfers;
    };

    void updateServerTransfers(const std::string& server, const std::function<void(ServerTransfers&)>& update);
    bool canStartNext(const ServerTransfers& server) const {
        return !server.waitingTransfers.empty() && server.runningCount < maxRunningPerServer_;
    }

    const int maxRunningPerServer_, maxRunningTotal_;
    int runningCount_ = 0;
    std::unordered_map<std::string, ServerTransfers> servers_;
    TransfersByPosition startableTransfers_;  // the first waiting transfer of each server that is below its limit
};

}  // namespace engine
