#include "shell/notification_stack.h"

#include <algorithm>

#include "engine/scene/director.h"

void NotificationStack::remember(const Banner& banner) {
    const bool isKnown = std::ranges::find(persisted_, banner.key, &Banner::key) != persisted_.end();
    if (banner.persist && !isKnown) persisted_.push_back(banner);
}

void NotificationStack::forget(const std::string& key) {
    std::erase_if(persisted_, [&](const Banner& banner) { return banner.key == key; });
}

void NotificationStack::add(const Banner& banner, float offset) {
    remember(banner);
    if (!engine::mainLayer()) return;
    const auto view = engine::create<View>(banner);
    view->setRemoveCallback([this](View& gone, bool persisted) { takeOut(gone, persisted); });
    view->createAndShowPopUp(static_cast<int>(views_.size()), getTargetHeight() + offset);
    views_.push_back(view);
}

// The old text is forgotten, or it would come back in the next scene, when it is no longer true.
void NotificationStack::replace(View& view, const Banner& banner) {
    forget(view.banner().key);
    remember(banner);
    if (view.banner().text == banner.text) return;
    view.updateNotification(banner);
    autoAdjustNotifications();
}

void NotificationStack::remove(const std::string& key) {
    if (View* view = find(key)) view->removeDialog();
    forget(key);
}

void NotificationStack::removeAll() {
    for (const auto& view : std::vector(views_)) view->removeDialog();
}

NotificationStack::View* NotificationStack::find(const std::string& key) const {
    const auto found = std::ranges::find(views_, key, [](const auto& view) { return view->banner().key; });
    return found == views_.end() ? nullptr : found->get();
}

float NotificationStack::getTargetHeightFor(const View* view) const {
    float height = 0;
    for (const auto& above : views_) {
        if (above.get() == view) break;
        height += above->getNotificationHeight();
    }
    return height;
}

void NotificationStack::takeOut(const View& view, bool persisted) {
    if (!persisted) forget(view.banner().key);
    std::erase(views_, &view);
    autoAdjustNotifications();
}

// Each glides to its place, after one has gone or changed its height.
void NotificationStack::autoAdjustNotifications() {
    for (const auto& view : views_) view->adjustPosition(getTargetHeightFor(view.get()));
}
