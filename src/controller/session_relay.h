#pragma once

#include "controller/game_controller.h"
#include "controller/plan.h"
#include "talk/sigslot.h"

class CMainApp;
class PushTable;

namespace roles {

// Connects the events of the session and the pushes of the server with the roles that handle them. The handlers are
// private members of the roles, which declare this class as a friend. Owned by GameController. Main thread only.
class SessionRelay final : public sigslot::has_slots<> {
public:
    SessionRelay(GameController& game, CMainApp& app);

private:
    void hearSession(CMainApp& app);
    void hearPushes(PushTable& pushes) const;

    Plan& plan_;
};

}  // namespace roles
