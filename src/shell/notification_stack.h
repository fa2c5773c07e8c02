#pragma once

#include <string>
#include <vector>

#include "shell/incoming_notification_view.h"

// The banners of one kind, under one another from the top edge, and those of them that are to come back after a change
// of scene. It must outlive the banners.
class NotificationStack {
public:
    using View = IncomingNotificationView;

    // At the bottom, and so much lower. Without a running scene it is only remembered.
    void add(const Banner& banner, float offset);
    void replace(View& view, const Banner& banner);
    void remove(const std::string& key);
    void removeAll();

    // Those that persist, until they expire, are answered or removed.
    const std::vector<Banner>& remembered() const { return persisted_; }
    void forgetAll() { persisted_.clear(); }

    const std::vector<engine::Ref<View>>& views() const { return views_; }
    // Null when no such banner is on the screen.
    View* find(const std::string& key) const;
    // Of the banners above this one; of all, when it is none of them.
    float getTargetHeightFor(const View* view) const;
    float getTargetHeight() const { return getTargetHeightFor(nullptr); }

private:
    void remember(const Banner& banner);
    void forget(const std::string& key);
    void takeOut(const View& view, bool persisted);
    void autoAdjustNotifications();

    std::vector<engine::Ref<View>> views_;
    std::vector<Banner> persisted_;
};
