#include "play/notices.h"

#include "controller/game_controller.h"

void warnPlayer(const std::string& text) {
    constexpr int kSeconds = 3;
    controller().showNotificationMessage(text, kSeconds, false);
}
