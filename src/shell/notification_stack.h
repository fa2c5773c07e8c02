#pragma once

#include <limits>
#include <list>
#include <string>

#include "shell/incoming_notification_view.h"

// A stack of banners, one below the other at the top of the screen. While the screen is full, further banners wait.
// Persistent banners are shown again in the next scene. The stack must exist longer than its banners.
class NotificationStack {
public:
    using View = IncomingNotificationView;

    explicit NotificationStack(std::size_t maxBannerCount = std::numeric_limits<std::size_t>::max())
        : maxBannerCount_(maxBannerCount) {}

    // Replaces the banner with the same key. Otherwise adds the banner at the bottom, or replaces the first banner if
    // the stack is full. `yOffset` is added to the distance between the top edge of the screen and a new banner.
    void show(const Banner& banner, float yOffset);
    void showWaitingBanners(float yOffset);  // shows waiting banners until the screen is full

    void remove(const std::string& key);
    void removeAllBanners();

    void updatePlayerPicture(const std::string& pictureUrl, const std::string& playerId) const;
    bool hasVisibleBanner() const { return !bannerEntries_.empty() && bannerEntries_.front().view; }
    float getTargetHeight() const;  // total height of the visible banners

private:
    // In the list, visible banners come before waiting ones.
    struct BannerEntry {
        Banner banner;
        engine::Ref<View> view;  // null while the banner waits
    };

    std::list<BannerEntry>::iterator findEntry(const std::string& key);
    void replaceBanner(BannerEntry& entry, const Banner& banner);
    void onBannerRemoved(const View& view, bool shouldReappear);
    void autoAdjustNotifications();

    const std::size_t maxBannerCount_;
    std::list<BannerEntry> bannerEntries_;
};
