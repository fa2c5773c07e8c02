#include "shell/notification_stack.h"

#include <algorithm>

#include "engine/scene/director.h"

void NotificationStack::remember(const std::string& key, std::function<void()> showAgain) {
    const auto hasKey = [&](const Persisted& record) { return record.key == key; };
    if (std::none_of(persisted_.begin(), persisted_.end(), hasKey)) persisted_.push_back({key, std::move(showAgain)});
}

void NotificationStack::forget(const std::string& key) {
    std::erase_if(persisted_, [&](const Persisted& record) { return record.key == key; });
}

void NotificationStack::showRemembered() const {
    for (const Persisted& record : std::vector(persisted_)) record.showAgain();
}

void NotificationStack::add(INCOMING_NOTIFICATION_TYPE type, const std::function<void(View&, View::Place)>& show) {
    if (!engine::mainLayer()) return;
    const auto view = engine::create<View>(type);
    view->setRemoveCallback([this](View& gone, bool persisted) { takeOut(gone, persisted); });
    show(*view, {static_cast<int>(views_.size()), getTargetHeight()});
    views_.push_back(view);
}

void NotificationStack::remove(const std::string& key) {
    for (const auto& view : std::vector(views_)) {
        if (view->key() != key) continue;
        view->setPersistance(false);
        view->removeDialog();
    }
}

void NotificationStack::removeAll() {
    for (const auto& view : std::vector(views_)) view->removeDialog();
}

NotificationStack::View* NotificationStack::find(const std::string& key) const {
    const auto found = std::find_if(views_.begin(), views_.end(), [&](const auto& view) { return view->key() == key; });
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
    if (!persisted) forget(view.key());
    std::erase(views_, &view);
    autoAdjustNotificationsFor(*this);
}

void autoAdjustNotificationsFor(const NotificationStack& stack) {
    for (const auto& view : stack.views()) view->adjustPosition(stack.getTargetHeightFor(view.get()));
}
