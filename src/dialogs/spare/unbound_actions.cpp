/*
 * Hands a screenshot to the blur and an address to the web view, and filters the rows of a friend
 * selection. The functions share no state.
 */
#include "dialogs/spare/unbound_actions.h"

#include "dialogs/energy/friend_selection.h"
#include "widgets/spare/texture_blur.h"
#include "widgets/web/web_view_layer.h"

namespace dialogs {

void afterCaptured(const engine::Texture& screen) {
    constexpr int kBlurRadius = 15;
    TextureBlur::create(screen, kBlurRadius, "blurbg.png", nullptr);
}

void showWebView(const std::string& url) { openWebView(urlOrHomePage(url), "ALERTS"); }

std::vector<std::string> selectedLocalIds(const FriendSelection& selection) {
    std::vector<std::string> ids;
    for (std::size_t row = 0; row < selection.shownFriends().size(); ++row) {
        const FriendRowData& shown = selection.shownFriends()[row];
        // The same row number addresses shownFriends() and isSelected(), so the ids keep the order
        // of the shown rows.
        if (shown.hasNoChatAccount && selection.isSelected(row)) ids.push_back(shown.id);
    }
    return ids;
}

}  // namespace dialogs
