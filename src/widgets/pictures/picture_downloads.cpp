/*
 * Turns a URL into an urgent, tagged request and hands it to downloads_ together with the function
 * that receives the picture. An empty URL starts nothing.
 */
#include "widgets/pictures/picture_downloads.h"

#include "platform/device/game_helper.h"

using roles::Downloads;

void PictureDownloads::load(const std::string& url, OnLoaded onLoaded, int cacheLifetimeSeconds, const std::string& tag,
                            engine::Size maxSize) {
    if (url.empty()) return;
    quobi::QbRequest request = Downloads::makeUrgentRequest(url, cacheLifetimeSeconds);
    request.tag = tag;
    request.callback = [this](const quobi::QbResponse&) {
        // The message is read when the reply arrives, so a later setCrashLogMessage also affects
        // downloads that are already running.
        if (!crashLogMessage_.empty()) GameHelper::getInstance()->printCrashlyticsLog(crashLogMessage_);
    };
    downloads_.downloadPicture(std::move(request), std::move(onLoaded), maxSize);
}
