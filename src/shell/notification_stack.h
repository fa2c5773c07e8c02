#pragma once

#include <limits>
#include <list>
#include <string>

#include "shell/incoming_notification_view.h"

// The banners of one kind, under one another from the top edge. Those that fit on the screen are shown, and the others
// when there is room. What persists also waits for the next scene when its own goes. It must outlive the banners.
class NotificationStack {
public:
    using View = IncomingNotificationView;

    explicit NotificationStack(std::size_t most = std::numeric_limits<std::size_t>::max()) : most_(most) {}

    // At the bottom, unless it takes the place of one with the same key; when the stack is full, that of the oldest.
    // `offset` is how far under the top edge the first new one lies.
    void show(const Banner& banner, float offset);
    void showWhatFits(float offset);  // of those that wait

    void remove(const std::string& key);
    void removeAll();

    void updatePlayerPicture(const std::string& pictureUrl, const std::string& playerId) const;
    bool isShown() const { return !places_.empty() && places_.front().view; }
    float getTargetHeight() const;  // of those that are shown

private:
    // Those that are shown come first.
    struct Place {
        Banner banner;
        engine::Ref<View> view;  // null while it waits
    };

    std::list<Place>::iterator find(const std::string& key);
    void replace(Place& place, const Banner& banner);
    void takeOut(const View& view, bool persisted);
    void autoAdjustNotifications();

    const std::size_t most_;
    std::list<Place> places_;
};
