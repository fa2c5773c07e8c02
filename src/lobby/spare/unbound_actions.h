#pragma once

#include <functional>

#include "widgets/kit.h"

// Unused functions of the lobby, kept for later features.
namespace lobby {

void rateUsButtonSelector();
void guestLoginButtonSelector();
// Returns the callback for a dialog that offers to create or join a party. `true` creates a party, and `false` opens
// the dialog for joining one.
std::function<void(bool)> createPartyCallback();
void publishForIosScheduler();

// For developers: two text fields for the address of another server, and the button that applies them.
struct ServerSwitch {
    engine::Ref<engine::EditBox> host;
    engine::Ref<engine::EditBox> port;
    engine::Ref<engine::Node> apply;

    void switchServerSelector() const;  // shows or hides the text fields and the button
    // If the text fields name another server than the current one, deletes the saved account and logs in again.
    // CMainApp ignores the new address, so the login uses the server from the deployment settings.
    void serverChangePressed() const;
};

}  // namespace lobby
