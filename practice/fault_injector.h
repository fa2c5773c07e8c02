#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "practice/game_records.h"
#include "practice/state/request.h"
#include "practice/state/server_state.h"
#include "practice/tables/table_registry.h"

namespace practice {

// Receives the requests before their handlers do, and injects faults at random. For example, it delays or refuses a
// request, or removes the person from the table.
class FaultInjector {
public:
    FaultInjector(ServerState& state, TableRegistry& tables, std::function<void(const Request&)> answer_request);

    void setMode(const FaultMode& mode);
    void handleRequest(ClientConnection& connection, const Request& request);

    int delayedRequestCount() const { return delayed_request_count_; }
    const std::vector<InjectedFault>& injectedFaults() const { return injected_faults_; }
    void clearInjectedFaults() { injected_faults_.clear(); }

private:
    bool shouldInjectFault();
    std::vector<Fault> applicableFaults(const Request& request) const;
    bool isApplicable(Fault fault, const Request& request) const;
    void injectFault(Fault fault, ClientConnection& connection, const Request& request);
    void applyFaultToPerson(Fault fault, Account& person);
    void answerInOrder(ClientConnection& connection, const Request& request, Millis delay = 0);
    void refuseAndFreeSeat(const Request& request);
    void acceptWithoutSeat(const Request& request);
    void removeFromTable(const Account& person);

    ServerState& server_state_;
    TableRegistry& tables_;
    const std::function<void(const Request&)> answer_request_;
    FaultMode mode_;
    RandomSource random_{0};
    std::vector<InjectedFault> injected_faults_;
    // The keys are the person who sends a request, and the recipient of the request.
    std::map<std::pair<std::string, std::string>, Millis> earliest_answer_times_;
    int delayed_request_count_ = 0;
};

}  // namespace practice
