#include "lobby/selection/configured_page.h"

#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "lobby/lobby_kit.h"
#include "widgets/web/web_view_layer.h"

namespace lobby {

void openConfiguredPage(const std::string& address, const char* excuse) {
    constexpr int kExcuseSeconds = 3;
    if (!controller().navigation().requireOnline()) return;
    if (address.empty())
        return controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, excuse, kExcuseSeconds);
    openWebView(address);
}

}  // namespace lobby
