/*
 * Opens a configured web page after checking the connection first, so a player who is offline gets
 * the retry dialog even if the URL is empty.
 */
#include "lobby/selection/configured_page.h"

#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "lobby/lobby_kit.h"
#include "widgets/web/web_view_layer.h"

namespace lobby {

void openConfiguredPage(const std::string& url, const char* missingPageNotice) {
    constexpr int kExcuseSeconds = 3;
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    // The notice closes by itself, so a missing page does not hold the player up.
    if (url.empty())
        return controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, missingPageNotice,
                                                                   kExcuseSeconds);
    openWebView(url);
}

}  // namespace lobby
