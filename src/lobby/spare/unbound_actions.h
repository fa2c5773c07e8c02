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
    // Connects to the server in the text fields. Empty fields stand for the default server. If the address has changed,
    // the saved account is deleted and a new login begins.
    void serverChangePressed() const;
};

}  // namespace lobby
