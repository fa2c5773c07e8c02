#pragma once

#include "controller/base/common_roles.h"
#include "controller/base/downloads.h"
#include "controller/base/timers.h"
#include "platform/threads/main_thread_dispatcher.h"

class YarvelGame;

namespace roles {

struct SeatState;

// Base class of all roles outside base/ and overlays/. A role is one part of the application controller, such as the
// inventory or the invitations, and usually a member of AllRoles. Its constructor gets the CommonRoles and all other
// roles that it calls. A role keeps its state private and lives on the main thread. Its source file includes
// role_includes.h.
//
//     class Inventory : private Role {
//     public:
//         Inventory(const CommonRoles& commonRoles, Wallet& wallet);
//         void useEnergy(const std::string& item);
//     };
//
//     Inventory::Inventory(const CommonRoles& commonRoles, Wallet& wallet) : Role(commonRoles), wallet_(wallet) {
//         me_.SignalLoggedOut.connect([this] { energyInventory_.clear(); });
//     }
//
//     void Inventory::useEnergy(const std::string& item) {
//         request<EnergyUseNotifierTask>(
//             [item](auto& task, const buzz::Jid& gameServer) { task.UseEnergy(gameServer, item); },
//             [this](bool ok, const EnergyUseStruct& reply) { ... });
//     }
//
// A constructor must not use the session, the view or the Java side, because they do not exist before the launch.
class Role : protected CommonRoles {
protected:
    explicit Role(const CommonRoles& commonRoles) : CommonRoles(commonRoles) {}
    ~Role() = default;
    Role(const Role&) = delete;

    // Send a request to the server: see sendRequest.
    template <class Task, class Build>
    void request(Build build) const;
    template <class Task, class Build, class OnReply>
    void request(Build build, OnReply onReply) const;
    // Calls `onSuccess(reply)` if the server accepts the request. If the server rejects it, shows the reply's `error`
    // for three seconds.
    template <class Task, class Build, class OnSuccess>
    void sendRequestOrShowError(Build build, OnSuccess onSuccess) const;

    // Returns the model of the current table, which only roles may change. Returns null without a table.
    YarvelGame* model() const;
    const SeatState& seatState() const;

    Timers timers_;
    Downloads downloads_;
    // Runs posted functions on the main thread. Drops callbacks that arrive after the role has been destroyed.
    const quobi::MainThreadDispatcher mainThread_;
};

}  // namespace roles
