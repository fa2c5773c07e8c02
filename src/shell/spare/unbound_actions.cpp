/*
 * Implements the refusal as a message dialog with a timeout of 3, and changes no setting itself.
 */
#include "shell/spare/unbound_actions.h"

#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"

namespace shell {

void refuseNameChange() {
    controller().dialogs().showMessageDialogWithTimeout(
        POPUP_TYPE::Message, "Please log out of Facebook/Google before trying to change your user name..", 3);
}

}  // namespace shell
