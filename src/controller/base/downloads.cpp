/*
 * Sends the downloads of one owner and remembers their IDs, so that they can be cancelled
 * together. Requests of all kinds pass through getWebPage(), which wraps the callback to forget
 * the ID once the response arrives. Pictures take a second step: the body goes to the picture
 * loader, and data that cannot be decoded is removed from the cache and requested once more.
 */
#include "controller/base/downloads.h"

#include <algorithm>

#include "engine/device/files.h"
#include "engine/scene/director.h"
#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "platform/web/web_manager.h"

using quobi::WebManager;

namespace roles {

int Downloads::getWebPage(quobi::QbRequest request) {
    request.callback = [this, onResponse = std::move(request.callback)](const quobi::QbResponse& response) {
        requestIds_.erase(response.requestId);
        onResponse(response);
    };
    const int id = WebManager::getInstance()->getWebPage(std::move(request));
    // Only positive results count as IDs that can be cancelled later.
    if (id > 0) requestIds_.insert(id);
    return id;
}

void Downloads::cancelAll() {
    // The set is emptied before the first cancellation, so the loop runs over a separate copy that
    // changes to requestIds_ cannot disturb.
    for (const int id : std::exchange(requestIds_, {})) WebManager::getInstance()->cancelRequest(id);
    // A picture that is being decoded no longer has an ID in the set, so the loader must be
    // stopped separately.
    pictureLoader_.cancelAll();
}

engine::Size Downloads::maxPictureSize() {
    const engine::Size screen = engine::visibleSize();
    const float longest = std::max(screen.width, screen.height);
    return {longest, longest};
}

quobi::QbRequest Downloads::makeUrgentRequest(const std::string& url, int maxAgeSeconds) {
    quobi::QbRequest request{.url = url, .immediate = true};
    // With 0 or a negative age, the request keeps its default lifetime.
    if (maxAgeSeconds > 0) request.ttl = static_cast<std::uint64_t>(maxAgeSeconds);
    return request;
}

int Downloads::downloadImage(const std::string& url, OnResponse onResponse, const std::string& tag, int maxAgeSeconds) {
    quobi::QbRequest request = makeUrgentRequest(url, maxAgeSeconds);
    request.tag = tag;
    request.callback = std::move(onResponse);
    return getWebPage(std::move(request));
}

int Downloads::downloadPicture(quobi::QbRequest request, OnPicture onPicture, engine::Size maxSize) {
    // The second attempt gets no retry function, so a picture is requested at most twice. The
    // returned ID is that of the first attempt; the ID of the second is only tracked in
    // requestIds_. The optional callback in the request receives the responses of both attempts.
    const auto downloadAgain = [=, this] { requestPicture(request, onPicture, maxSize, nullptr); };
    return requestPicture(request, onPicture, maxSize, downloadAgain);
}

int Downloads::requestPicture(quobi::QbRequest request, OnPicture onPicture, engine::Size maxSize,
                              std::function<void()> onInvalidPicture) {
    request.callback = [=, this, onResponse = std::move(request.callback)](const quobi::QbResponse& response) {
        if (onResponse) onResponse(response);
        // A failed or empty response ends here: it neither calls onPicture nor starts the second
        // attempt.
        if (!hasBody(response)) return;
        const auto onLoaded = [onPicture, onInvalidPicture, url = response.url, query = response.query](auto picture) {
            if (picture) return onPicture(std::move(picture));
            // The file must leave the cache before the retry, or the retry could receive the same
            // invalid data again.
            WebManager::getInstance()->deleteFileWithUrl(url, query);
            if (onInvalidPicture) onInvalidPicture();
        };
        pictureLoader_.load(response.data, maxSize, onLoaded);
    };
    return getWebPage(std::move(request));
}

void Downloads::prefetch(const std::string& url, int maxAgeSeconds) {
    // The callback is empty but must exist, because getWebPage() calls it without a test, and
    // calling an empty std::function throws.
    quobi::QbRequest request{.url = url, .callback = [](const quobi::QbResponse&) {}};
    if (maxAgeSeconds > 0) request.ttl = static_cast<std::uint64_t>(maxAgeSeconds);
    getWebPage(std::move(request));
}

bool Downloads::hasBody(const quobi::QbResponse& response) {
    return response.statusCode == 200 && !response.body().empty();
}

void Downloads::canceldownloadImageCallback(int requestId) {
    if (requestIds_.erase(requestId) > 0) WebManager::getInstance()->cancelRequest(requestId);
}

bool Downloads::isFileNameWithoutPath(std::string_view name) {
    // The explicit length 3 keeps the null character in the set; without it, the view would end
    // before that character. Two dots are refused anywhere, so "a..b" fails as well as "../a",
    // while "logo.png" passes.
    constexpr std::string_view kForbidden("/\\\0", 3);
    return !name.empty() && name.find_first_of(kForbidden) == name.npos && name.find("..") == name.npos;
}

bool Downloads::saveFileToDisk(const std::string& name, std::string_view bytes) {
    const std::string path = engine::writableFolder() + name;
    // The checks come first, so a refused name never reaches replaceFile().
    const bool saved =
        isFileNameWithoutPath(name) && !quobi::isReservedFileName(name) && quobi::replaceFile(path, bytes);
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YARVEL QUIZ", saved ? "File Path %s" : "2 File Path %s",
                                        path.c_str());
    return saved;
}

}  // namespace roles
