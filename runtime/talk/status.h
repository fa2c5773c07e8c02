#pragma once

#include <string>

#include "talk/jid.h"

namespace buzz {

// The presence information of a user.
struct Status {
    enum Show { SHOW_NONE, SHOW_OFFLINE, SHOW_XA, SHOW_AWAY, SHOW_DND, SHOW_ONLINE, SHOW_CHAT };

    Jid jid;
    bool is_available = false;
    Show show = SHOW_NONE;
    std::string status;
    std::string nick;
    int priority = 0;

    bool are_capabilities_known = false;
    bool has_voice_capability = false;
    bool has_private_chat_room_capability = false;
    bool has_video_capability = false;
    bool has_camera_capability = false;
    bool is_google_client = false;
    std::string version;
};

}  // namespace buzz
