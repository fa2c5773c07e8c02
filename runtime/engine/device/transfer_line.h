#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <unordered_map>

#include "engine/device/safe_transfer.h"

namespace engine {

// Transfers that wait for a place. The next to begin is the one with the lowest turn whose server has a place left.
// Each step costs the same, however many wait.
class TransferLine {
public:
    using Turn = std::int64_t;

    TransferLine(int atOneServer, int together) : atOneServer_(atOneServer), together_(together) {}

    void add(SafeTransfer& transfer, Turn turn);
    void remove(const SafeTransfer& transfer, Turn turn);  // it waits no longer
    SafeTransfer* begin();                                 // takes a place; null when nobody may
    void end(const SafeTransfer& transfer);                // gives it back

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
    Queue next_;  // the first of each server that has a place left
};

}  // namespace engine
