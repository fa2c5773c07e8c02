/*
 * Keeps an ordered list of banners and creates views for as many as the screen can hold. An entry
 * without a view is waiting, and showWaitingBanners() gives it one as soon as there is a scene and
 * room. Each view reports its removal to onBannerRemoved(), which erases the entry or sets it back
 * to waiting, and lets the remaining banners move up if the scene is still there.
 */
#include "shell/notification_stack.h"

#include <algorithm>

#include "engine/scene/director.h"
#include "table/bare_jid.h"

void NotificationStack::show(const Banner& banner, float yOffset) {
    auto entry = findEntry(banner.key);
    // With a limit of 3 and the keys a, b and c, a new banner d takes over the entry of a,
    // including its view and its place at the top.
    if (entry == bannerEntries_.end() && bannerEntries_.size() == maxBannerCount_) entry = bannerEntries_.begin();
    if (entry != bannerEntries_.end()) return replaceBanner(*entry, banner);
    // Without a scene, a banner that does not persist is dropped, not queued.
    if (!banner.persist && !engine::mainLayer()) return;
    bannerEntries_.push_back({banner, nullptr});
    showWaitingBanners(yOffset);
}

void NotificationStack::showWaitingBanners(float yOffset) {
    if (!engine::mainLayer()) return;
    float height = yOffset;
    int bannersAbove = 0;
    for (BannerEntry& entry : bannerEntries_) {
        // On a screen 1000 high with banners 300 high, banners start at 0, 300, 600 and 900. The
        // fifth would start at 1200, so it waits.
        if (height >= engine::visibleSize().height) return;
        if (!entry.view) {
            entry.view = engine::create<View>(entry.banner);
            entry.view->setRemoveCallback([this](View& gone, bool persisted) { onBannerRemoved(gone, persisted); });
            entry.view->createAndShowPopUp(bannersAbove, height);
        }
        height += entry.view->getNotificationHeight();
        ++bannersAbove;
    }
}

// Replaces the text on the screen. Also replaces the stored banner, because the next scene would otherwise show the old
// text again.
void NotificationStack::replaceBanner(BannerEntry& entry, const Banner& banner) {
    const bool hasNewText = entry.banner.text != banner.text;
    entry.banner = banner;
    // A banner with unchanged text leaves the view alone, so its timer is not restarted. A waiting
    // entry needs no update, because its view will be created from the stored banner.
    if (!entry.view || !hasNewText) return;
    entry.view->updateNotification(banner);
    autoAdjustNotifications();
}

void NotificationStack::remove(const std::string& key) {
    const auto entry = findEntry(key);
    if (entry == bannerEntries_.end()) return;
    if (entry->view) {
        // Calls onBannerRemoved() before it returns, which can erase this entry, so `entry` must
        // not be used afterwards.
        entry->view->removeDialog();
    } else {
        bannerEntries_.erase(entry);
    }
}

void NotificationStack::removeAllBanners() {
    // The list is emptied first. The callbacks from removeDialog() then find no entry and return,
    // so they neither change the list during the loop nor show waiting banners.
    for (const BannerEntry& entry : std::exchange(bannerEntries_, {})) {
        if (entry.view) entry.view->removeDialog();
    }
}

std::list<NotificationStack::BannerEntry>::iterator NotificationStack::findEntry(const std::string& key) {
    return std::ranges::find(bannerEntries_, key,
                             [](const BannerEntry& entry) -> const std::string& { return entry.banner.key; });
}

void NotificationStack::updatePlayerPicture(const std::string& pictureUrl, const std::string& playerId) const {
    for (const BannerEntry& entry : bannerEntries_) {
        if (entry.view && isSameBareJid(entry.banner.playerId, playerId)) entry.view->updatePlayerPicture(pictureUrl);
    }
}

float NotificationStack::getTargetHeight() const {
    float height = 0;
    for (const BannerEntry& entry : bannerEntries_) height += entry.view ? entry.view->getNotificationHeight() : 0;
    return height;
}

void NotificationStack::onBannerRemoved(const View& view, bool shouldReappear) {
    const auto entry =
        std::ranges::find(bannerEntries_, &view, [](const BannerEntry& shown) { return shown.view.get(); });
    if (entry == bannerEntries_.end()) return;
    if (shouldReappear && entry->banner.persist) {
        entry->view = nullptr;
    } else {
        bannerEntries_.erase(entry);
    }
    // If the scene has removed this banner, it also removes all others, so none of them has to move.
    if (!shouldReappear) autoAdjustNotifications();
}

// Moves the banners to their new positions after a banner was removed or its height has changed. Then shows waiting
// banners until the screen is full.
void NotificationStack::autoAdjustNotifications() {
    float height = 0;
    for (const BannerEntry& entry : bannerEntries_) {
        if (!entry.view) break;
        entry.view->adjustPosition(height);
        height += entry.view->getNotificationHeight();
    }
    showWaitingBanners(0);
}
