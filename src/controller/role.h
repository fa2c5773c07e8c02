#pragma once

#include "controller/base/basics.h"
#include "controller/base/downloads.h"
#include "controller/base/timers.h"
#include "platform/threads/main_thread_link.h"
#include "session/insistence.h"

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
class Role {
protected:
    explicit Role(const Basics& basics);
    ~Role() = default;
    Role(const Role&) = delete;

    // See launchRequest.
    template <class Task, class Build>
    void request(Build build) const;
    template <class Task, class Build, class OnReply>
    void request(Build build, OnReply onReply) const;
    // The same until the server has answered for good, also after a refusal and in the next login. What it is asked for
    // holds the result, and ends the asking with itself. See Insist; for what pays or spends, see InsistOnSending.
    template <class Task, class Build, class OnReply>
    [[nodiscard]] static engine::Ref<Insistence> insist(Build build, OnReply onReply);
    template <class Task, class Build, class OnReply>
    [[nodiscard]] static engine::Ref<Insistence> insistOnSending(Build build, OnReply onReply);
    // Shows a refusal's `error` for three seconds; only a yes comes to `onSuccess(reply)`.
    template <class Task, class Build, class OnSuccess>
    void requestOrShowError(Build build, OnSuccess onSuccess) const;

    // That of the joined table, to change it; null without one. The screens only read it.
    YarvelGame* model() const;
    Seat& seat() const;  // only Joining changes it

    CurrentScreen& screen_;
    CurrentTable& table_;
    OwnPlayer& me_;
    GameConfig& config_;
    Banners& banners_;
    Dialogs& dialogs_;
    Panels& panels_;
    News& news_;
    Timers timers_;
    Downloads downloads_;
    const quobi::MainThreadLink mainThread_;  // post(...) and guard(...), for what may come after the role's end
};

}  // namespace roles
