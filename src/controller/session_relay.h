#pragma once

#include "controller/all_roles.h"
#include "controller/game_controller.h"
#include "talk/sigslot.h"

class CMainApp;
class PushHandlers;

namespace roles {

// Connects events of the session and pushes of the server with the roles that handle them. Most handlers are private
// members of the roles, which declare this class as a friend. Owned by GameController. Main thread only.
class SessionRelay final : public sigslot::has_slots<> {
public:
    SessionRelay(GameController& game, CMainApp& app);

private:
    void connectSessionEvents(CMainApp& app);
    void connectPushes(PushHandlers& pushHandlers) const;

    AllRoles& controllerRoles_;
};

}  // namespace roles
