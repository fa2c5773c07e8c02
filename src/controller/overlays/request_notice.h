#pragma once

#include <string>

#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"

namespace roles {

// Stands until the reply to the request that follows. Without a login that is dropped, and nothing would end the
// notice.
inline void showRequestNotice(Dialogs& dialogs, const std::string& text) {
    if (OwnPlayer::isLoggedIn()) dialogs.showMessageDialog(POPUP_TYPE::Message, text);
}

}  // namespace roles
