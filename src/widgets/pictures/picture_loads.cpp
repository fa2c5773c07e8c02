#include "widgets/pictures/picture_loads.h"

#include "platform/device/game_helper.h"

void PictureLoads::load(const std::string& address, WhenLoaded whenLoaded, int lifetime, const std::string& tag) {
    if (address.empty()) return;
    const auto handOver = [this, whenLoaded = std::move(whenLoaded)](const quobi::QbResponse& response) {
        if (!breadcrumb_.empty()) GameHelper::getInstance()->printCrashlyticsLog(breadcrumb_);
        if (auto picture = roles::Downloads::pictureOf(response)) whenLoaded(std::move(picture));
    };
    downloads_.downloadImage(address, handOver, tag, lifetime);
}
