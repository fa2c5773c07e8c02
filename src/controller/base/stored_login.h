#pragma once

#include "engine/device/settings.h"
#include "platform/settings_keys.h"

namespace roles {

// By what the settings remember, so also before the first login; OwnPlayer::isLoggedInViaGuest asks the session.
inline bool isStoredAsGuest() { return engine::settings().getText(keys::kGuestLogin) == keys::kGuest; }

}  // namespace roles
