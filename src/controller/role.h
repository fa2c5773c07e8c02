#pragma once

#include "controller/base/basics.h"
#include "controller/base/downloads.h"
#include "controller/base/timers.h"
#include "platform/threads/main_thread_link.h"

class YarvelGame;

namespace roles {

struct Seat;

// What every role above the overlays stands on. A role is a member of the Plan; it gets the Basics and the roles below
// it that it calls, keeps its state private, and lives on the main thread. Its source file includes role_body.h.
//
//     class Inventory : private Role {
//     public:
//         Inventory(const Basics& basics, Wallet& wallet);
//         void useEnergy(const std::string& item);
//     };
//
//     Inventory::Inventory(const Basics& basics, Wallet& wallet) : Role(basics), wallet_(wallet) {
//         me_.SignalLoggedOut.connect([this] { energyInventory_.clear(); });
//     }
//
//     void Inventory::useEnergy(const std::string& item) {
//         request<EnergyUseNotifierTask>(
//             [item](auto& task, const buzz::Jid& gameServer) { task.UseEnergy(gameServer, item); },
//             [this](bool ok, const EnergyUseStruct& reply) { ... });
//     }
//
// A constructor only takes its references and connects: there is no session, no view and no Java before the launch.
class Role : protected Basics {
protected:
    explicit Role(const Basics& basics) : Basics(basics) {}
    ~Role() = default;
    Role(const Role&) = delete;

    // See launchRequest.
    template <class Task, class Build>
    void request(Build build) const;
    template <class Task, class Build, class OnReply>
    void request(Build build, OnReply onReply) const;
    // Shows a refusal's `error` for three seconds; only a yes comes to `onSuccess(reply)`.
    template <class Task, class Build, class OnSuccess>
    void requestOrShowError(Build build, OnSuccess onSuccess) const;

    // That of the joined table, to change it; null without one. The screens only read it.
    YarvelGame* model() const;
    const Seat& seat() const;

    Timers timers_;
    Downloads downloads_;
    const quobi::MainThreadLink mainThread_;  // post(...) and guard(...), for what may come after the role's end
};

}  // namespace roles
