#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <unordered_map>

#include "engine/device/safe_transfer.h"

namespace engine {

// The waiting transfers of one priority. Limits how many transfers run at the same time, for each server and in total.
// Operations stay fast even if very many transfers are waiting.
class TransferLine {
public:
    using Turn = std::int64_t;

    TransferLine(int atOneServer, int together) : atOneServer_(atOneServer), together_(together) {}

    void add(SafeTransfer& transfer, Turn turn);
    void remove(const SafeTransfer& transfer, Turn turn);  // removes a waiting transfer
    // Starts the first waiting transfer, in the order of the positions. Skips transfers whose server already has its
    // maximum number of running transfers. Returns null if no transfer can start.
    SafeTransfer* begin();
    void end(const SafeTransfer& transfer);  // frees the slot of a running transfer

private:
    using Queue = std::map<Turn, SafeTransfer*>;
    struct Server {
        int running = 0;
        Queue waiting;
    };

    void change(const std::string& server, const std::function<void(Server&)>& change);
    bool hasNext(const Server& server) const { return !server.waiting.empty() && server.running < atOneServer_; }

    const int atOneServer_, together_;
    int running_ = 0;
    std::unordered_map<std::string, Server> servers_;
    Queue next_;  // the first waiting transfer of each server that is below its limit
};

}  // namespace engine
