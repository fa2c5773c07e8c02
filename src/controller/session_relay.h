#pragma once

#include "controller/game_controller.h"
#include "controller/plan.h"
#include "talk/sigslot.h"

class CMainApp;
class PushTable;

namespace roles {

// Hands what the session and the server tell to the role that it concerns, since roles keep those operations to
// themselves. All of it stands in the source file. Owned by the controller; main thread only.
class SessionRelay final : public sigslot::has_slots<> {
public:
    SessionRelay(GameController& game, CMainApp& app);

private:
    void hearSession(CMainApp& app);
    void hearPushes(PushTable& pushes) const;

    Plan& plan_;
};

}  // namespace roles
