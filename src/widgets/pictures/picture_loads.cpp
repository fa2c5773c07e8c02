#include "widgets/pictures/picture_loads.h"

#include "controller/base/downloads.h"

void PictureLoads::load(const std::string& address, WhenLoaded whenLoaded, int lifetime, const std::string& tag) {
    if (address.empty()) return;
    const auto handOver = [whenLoaded = std::move(whenLoaded)](const quobi::QbResponse& response) {
        if (auto picture = roles::Downloads::pictureOf(response)) whenLoaded(std::move(picture));
    };
    const int id = roles::Downloads::downloadImage(address, handOver, tag, lifetime);
    if (id > 0) downloadIds_.push_back(id);
}

void PictureLoads::cancelAll() {
    for (const int id : std::exchange(downloadIds_, {})) roles::Downloads::canceldownloadImageCallback(id);
}
