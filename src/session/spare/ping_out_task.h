#pragma once

#include "session/ping_tasks.h"

namespace buzz {

// Sends one additional ping, with a shorter time limit than the periodic pings.
class PingOutTask : public PingTask {
public:
    explicit PingOutTask(talk_base::TaskParent* client) : PingTask(client, "pingx", 15) {}
};

}  // namespace buzz
