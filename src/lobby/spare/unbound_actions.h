#pragma once

#include <functional>

#include "widgets/kit.h"

// What buttons of the lobby would do that it does not have at present.
namespace lobby {

void rateUsButtonSelector();
void guestLoginButtonSelector();
// The answer to a question: true creates a party, false joins one.
std::function<void(bool)> createPartyCallback();
void publishForIosScheduler();

// For developers: two fields for another server's address, and the control that applies them.
struct ServerSwitch {
    engine::Ref<engine::EditBox> host;
    engine::Ref<engine::EditBox> port;
    engine::Ref<engine::Node> apply;

    void switchServerSelector() const;  // shows or hides all three
    // Empty fields stand for the installation's server. For another address the account is forgotten, and a new login
    // begins.
    void serverChangePressed() const;
};

}  // namespace lobby
