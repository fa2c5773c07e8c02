#include "widgets/pictures/picture_loads.h"

#include "controller/base/downloads.h"

void PictureLoads::load(const std::string& address, WhenLoaded whenLoaded, int lifetime) {
    if (address.empty()) return;
    const int id = roles::Downloads::downloadPicture(address, std::move(whenLoaded), lifetime);
    if (id > 0) downloadIds_.push_back(id);
}

void PictureLoads::cancelAll() {
    for (const int id : std::exchange(downloadIds_, {})) roles::Downloads::canceldownloadImageCallback(id);
}
