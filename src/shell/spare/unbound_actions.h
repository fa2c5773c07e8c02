#pragma once

// Unused functions of the settings panel, kept for later features. Main thread only.
namespace shell {

// Tells players with a Facebook account to log out before they change their name. The panel does not need this, because
// it shows the row "CHANGE USER NAME" only to guests.
void refuseNameChange();

}  // namespace shell
