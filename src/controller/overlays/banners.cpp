/*
 * Prepares banners and passes them to the banner board that the screen factory supplies. Asks for
 * the board anew in each call, because it may be missing. A banner that is sent without a board is
 * dropped, not kept for later.
 */
#include "controller/overlays/banners.h"

#include "controller/base/current_screen.h"
#include "controller/screens/screen_factory.h"
#include "platform/device/game_helper.h"

namespace roles {
namespace {

std::string shortenWords(const std::string& text) {
    constexpr unsigned kLongestWord = 12;
    return GameHelper::getInstance()->trimWordsInStringToLength(text, kLongestWord);
}

}  // namespace

void Banners::show(Banner banner) const {
    if (banner.kind == Banner::Kind::Presence && screen_.runningPlay()) return;
    // Takes the key from the full text, before the words are shortened. Otherwise
    // removeNotificationWithMessage(), which passes the full text as the key, would not find a
    // banner with a shortened word.
    if (banner.key.empty()) banner.key = banner.text;
    banner.text = shortenWords(banner.text);
    showOnBannerBoard(banner);
}

void Banners::showError(const std::string& text, int displaySeconds) const {
    showOnBannerBoard({.text = text, .key = text, .seconds = displaySeconds});
}

void Banners::showOnBannerBoard(const Banner& banner) const {
    if (auto* board = screen_.factory().bannerBoard()) board->show(banner);
}

void Banners::remove(Banner::Kind kind, const std::string& key) const {
    if (auto* board = screen_.factory().bannerBoard()) board->remove(kind, key);
}

void Banners::showPersistingNotifications() const {
    if (auto* board = screen_.factory().bannerBoard()) board->showPersistingNotifications();
}

void Banners::removeAllNotifications() const {
    if (auto* board = screen_.factory().bannerBoard()) board->removeAllNotifications();
}

// The board expects the picture before the player, the reverse of the order here.
void Banners::updateChallengerPicture(const std::string& playerId, const std::string& pictureUrl) const {
    if (auto* board = screen_.factory().bannerBoard()) board->updatePlayerAvatars(pictureUrl, playerId);
}

}  // namespace roles
