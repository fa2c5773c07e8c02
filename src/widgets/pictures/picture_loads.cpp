/*
 * Prepares a tagged picture request that logs a breadcrumb on reply, then passes it to downloads_
 * with the receiver of the picture.
 */
#include "widgets/pictures/picture_loads.h"

#include "platform/device/game_helper.h"

using roles::Downloads;

void PictureLoads::load(const std::string& address, WhenLoaded whenLoaded, int lifetime, const std::string& tag,
                        engine::Size place) {
    // An empty address ends here, so whenLoaded is not called.
    if (address.empty()) return;
    quobi::QbRequest request = Downloads::awaited(address, lifetime);
    request.tag = tag;
    request.callback = [this](const quobi::QbResponse&) {
        // Uses the breadcrumb that is set at the time of the reply.
        if (!breadcrumb_.empty()) GameHelper::getInstance()->printCrashlyticsLog(breadcrumb_);
    };
    downloads_.downloadPicture(std::move(request), std::move(whenLoaded), place);
}
