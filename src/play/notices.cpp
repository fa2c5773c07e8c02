#include "play/notices.h"

#include "controller/game_controller.h"
#include "controller/overlays/banners.h"

void warnPlayer(const std::string& text) {
    constexpr int kSeconds = 3;
    controller().banners().showNotificationMessage(text, kSeconds, false);
}
