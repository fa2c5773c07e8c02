#pragma once

#include <string>

#include "talk/jid.h"

namespace buzz {

// The presence information of a user.
struct Status {
    enum Show { SHOW_NONE, SHOW_OFFLINE, SHOW_XA, SHOW_AWAY, SHOW_DND, SHOW_ONLINE, SHOW_CHAT };

    Jid jid;
    bool available = false;
    Show show = SHOW_NONE;
    std::string status;
    std::string nick;
    int priority = 0;

    bool knows_capabilities = false;
    bool voice_capability = false;
    bool pmuc_capability = false;
    bool video_capability = false;
    bool camera_capability = false;
    bool google_client = false;
    std::string version;
};

}  // namespace buzz
