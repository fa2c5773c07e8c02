#include "shell/notification_stack.h"

#include <algorithm>

#include "engine/scene/director.h"
#include "table/same_address.h"

void NotificationStack::show(const Banner& banner, float offset) {
    auto place = find(banner.key);
    if (place == places_.end() && places_.size() == most_) place = places_.begin();
    if (place != places_.end()) return replace(*place, banner);
    if (!banner.persist && !engine::mainLayer()) return;
    places_.push_back({banner, nullptr});
    showWhatFits(offset);
}

void NotificationStack::showWhatFits(float offset) {
    if (!engine::mainLayer()) return;
    float height = offset;
    int above = 0;
    for (Place& place : places_) {
        if (height >= engine::visibleSize().height) return;
        if (!place.view) {
            place.view = engine::create<View>(place.banner);
            place.view->setRemoveCallback([this](View& gone, bool persisted) { takeOut(gone, persisted); });
            place.view->createAndShowPopUp(above, height);
        }
        height += place.view->getNotificationHeight();
        ++above;
    }
}

// Replaces the text on the screen. Also replaces the stored banner, because the next scene would otherwise show the old
// text again.
void NotificationStack::replace(Place& place, const Banner& banner) {
    const bool isNews = place.banner.text != banner.text;
    place.banner = banner;
    if (!place.view || !isNews) return;
    place.view->updateNotification(banner);
    autoAdjustNotifications();
}

void NotificationStack::remove(const std::string& key) {
    const auto place = find(key);
    if (place == places_.end()) return;
    if (place->view) {
        place->view->removeDialog();
    } else {
        places_.erase(place);
    }
}

void NotificationStack::removeAll() {
    for (const Place& place : std::exchange(places_, {})) {
        if (place.view) place.view->removeDialog();
    }
}

std::list<NotificationStack::Place>::iterator NotificationStack::find(const std::string& key) {
    return std::ranges::find(places_, key, [](const Place& place) -> const std::string& { return place.banner.key; });
}

void NotificationStack::updatePlayerPicture(const std::string& pictureUrl, const std::string& playerId) const {
    for (const Place& place : places_) {
        if (place.view && sameAddress(place.banner.playerId, playerId)) place.view->updatePlayerPicture(pictureUrl);
    }
}

float NotificationStack::getTargetHeight() const {
    float height = 0;
    for (const Place& place : places_) height += place.view ? place.view->getNotificationHeight() : 0;
    return height;
}

void NotificationStack::takeOut(const View& view, bool persisted) {
    const auto place = std::ranges::find(places_, &view, [](const Place& shown) { return shown.view.get(); });
    if (place == places_.end()) return;
    if (persisted && place->banner.persist) {
        place->view = nullptr;
    } else {
        places_.erase(place);
    }
    // If the scene has removed this banner, it also removes all others, so none of them has to move.
    if (!persisted) autoAdjustNotifications();
}

// Moves the banners to their new positions after a banner was removed or its height has changed.
void NotificationStack::autoAdjustNotifications() {
    float height = 0;
    for (const Place& place : places_) {
        if (!place.view) break;
        place.view->adjustPosition(height);
        height += place.view->getNotificationHeight();
    }
    showWhatFits(0);
}
