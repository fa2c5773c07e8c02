#pragma once

#include "session/ping_tasks.h"

namespace buzz {

// One ping beside those that keep the login alive, with less patience.
class PingOutTask : public PingTask {
public:
    explicit PingOutTask(talk_base::TaskParent* client) : PingTask(client, "pingx", 15) {}
};

}  // namespace buzz
