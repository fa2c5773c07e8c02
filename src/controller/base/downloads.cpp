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
    request.callback = [this, answer = std::move(request.callback)](const quobi::QbResponse& response) {
        requestIds_.erase(response.requestId);
        answer(response);
    };
    const int id = WebManager::getInstance()->getWebPage(std::move(request));
    if (id > 0) requestIds_.insert(id);
    return id;
}

void Downloads::cancelAll() {
    for (const int id : std::exchange(requestIds_, {})) WebManager::getInstance()->cancelRequest(id);
    opener_.cancelAll();
}

engine::Size Downloads::wholeScreen() {
    const engine::Size screen = engine::visibleSize();
    const float longest = std::max(screen.width, screen.height);
    return {longest, longest};
}

quobi::QbRequest Downloads::awaited(const std::string& url, int maxAge) {
    quobi::QbRequest request{.url = url, .immediate = true};
    if (maxAge > 0) request.ttl = static_cast<std::uint64_t>(maxAge);
    return request;
}

int Downloads::downloadImage(const std::string& url, OnResponse onResponse, const std::string& tag, int maxAge) {
    quobi::QbRequest request = awaited(url, maxAge);
    request.tag = tag;
    request.callback = std::move(onResponse);
    return getWebPage(std::move(request));
}

void Downloads::downloadPicture(quobi::QbRequest request, OnPicture onPicture, engine::Size place) {
    const auto fetchAgain = [=, this] { tryPicture(request, onPicture, place, nullptr); };
    tryPicture(request, onPicture, place, fetchAgain);
}

void Downloads::tryPicture(quobi::QbRequest request, OnPicture onPicture, engine::Size place,
                           std::function<void()> whenNone) {
    request.callback = [=, this, hears = std::move(request.callback)](const quobi::QbResponse& response) {
        if (hears) hears(response);
        if (!hasBody(response)) return;
        const auto whenOpen = [onPicture, whenNone, url = response.url, query = response.query](auto picture) {
            if (picture) return onPicture(std::move(picture));
            WebManager::getInstance()->deleteFileWithUrl(url, query);
            if (whenNone) whenNone();
        };
        opener_.open(response.data, place, whenOpen);
    };
    getWebPage(std::move(request));
}

void Downloads::fetchAhead(const std::string& url, int maxAge) {
    quobi::QbRequest request{.url = url, .callback = [](const quobi::QbResponse&) {}};
    if (maxAge > 0) request.ttl = static_cast<std::uint64_t>(maxAge);
    getWebPage(std::move(request));
}

bool Downloads::hasBody(const quobi::QbResponse& response) {
    return response.statusCode == 200 && !response.body().empty();
}

void Downloads::canceldownloadImageCallback(int requestId) {
    if (requestIds_.erase(requestId) > 0) WebManager::getInstance()->cancelRequest(requestId);
}

bool Downloads::isPlainFileName(std::string_view name) {
    constexpr std::string_view kForbidden("/\\\0", 3);
    return !name.empty() && name.find_first_of(kForbidden) == name.npos && name.find("..") == name.npos;
}

bool Downloads::saveFileToDisk(const std::string& name, std::string_view bytes) {
    const std::string path = engine::writableFolder() + name;
    const bool saved = isPlainFileName(name) && !quobi::isOwnFile(name) && quobi::replaceFile(path, bytes);
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YARVEL QUIZ", saved ? "File Path %s" : "2 File Path %s",
                                        path.c_str());
    return saved;
}

}  // namespace roles
