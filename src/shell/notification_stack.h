#pragma once

#include <functional>
#include <string>
#include <vector>

#include "shell/incoming_notification_view.h"

// The banners of one kind, under one another from the top edge, and those of them that are to come back after a change
// of scene. It must outlive the banners.
class NotificationStack {
public:
    using View = IncomingNotificationView;

    // Until its banner expires, is answered or removed. A key is remembered once.
    void remember(const std::string& key, std::function<void()> showAgain);
    void forget(const std::string& key);
    void forgetAll() { persisted_.clear(); }
    void showRemembered() const;

    // Makes a banner for `show` to fill, at the bottom. Nothing happens while no scene runs.
    void add(INCOMING_NOTIFICATION_TYPE type, const std::function<void(View&, View::Place)>& show);
    void remove(const std::string& key);
    void removeAll();

    const std::vector<engine::Ref<View>>& views() const { return views_; }
    // Null when no such banner is on the screen.
    View* find(const std::string& key) const;
    // Of the banners above this one; of all, when it is none of them.
    float getTargetHeightFor(const View* view) const;
    float getTargetHeight() const { return getTargetHeightFor(nullptr); }

private:
    struct Persisted {
        std::string key;
        std::function<void()> showAgain;
    };
    void takeOut(const View& view, bool persisted);

    std::vector<engine::Ref<View>> views_;
    std::vector<Persisted> persisted_;
};

// Lets its banners glide to their places, after one has gone or changed its height.
void autoAdjustNotificationsFor(const NotificationStack& stack);
