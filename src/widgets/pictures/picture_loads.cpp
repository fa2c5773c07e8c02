#include "widgets/pictures/picture_loads.h"

#include <memory>

#include "controller/base/downloads.h"
#include "platform/device/game_helper.h"

void PictureLoads::load(const std::string& address, WhenLoaded whenLoaded, int lifetime, const std::string& tag) {
    if (address.empty()) return;
    const auto id = std::make_shared<int>(0);
    const auto handOver = [this, id, whenLoaded = std::move(whenLoaded)](const quobi::QbResponse& response) {
        std::erase(downloadIds_, *id);  // to cancel what has ended would be logged as an error
        if (!breadcrumb_.empty()) GameHelper::getInstance()->printCrashlyticsLog(breadcrumb_);
        if (auto picture = roles::Downloads::pictureOf(response)) whenLoaded(std::move(picture));
    };
    *id = roles::Downloads::downloadImage(address, handOver, tag, lifetime);
    if (*id > 0) downloadIds_.push_back(*id);
}

void PictureLoads::cancelAll() {
    for (const int id : std::exchange(downloadIds_, {})) roles::Downloads::canceldownloadImageCallback(id);
}
