#include "controller/base/downloads.h"

#include "engine/device/files.h"
#include "engine/pictures/textures.h"
#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "platform/web/web_manager.h"

using quobi::WebManager;

namespace roles {

int Downloads::getWebPage(quobi::QbRequest request) {
    request.callback = [this, answer = std::move(request.callback)](const quobi::QbResponse& response) {
        std::erase(requestIds_, response.requestId);
        answer(response);
    };
    const int id = WebManager::getInstance()->getWebPage(std::move(request));
    if (id > 0) requestIds_.push_back(id);
    return id;
}

void Downloads::cancelAll() {
    for (const int id : std::exchange(requestIds_, {})) WebManager::getInstance()->cancelRequest(id);
}

int Downloads::downloadImage(const std::string& url, OnResponse onResponse, const std::string& tag, int maxAge) {
    quobi::QbRequest request{.url = url, .tag = tag, .immediate = true, .callback = std::move(onResponse)};
    if (maxAge > 0) request.ttl = static_cast<std::uint64_t>(maxAge);
    return getWebPage(std::move(request));
}

void Downloads::downloadPicture(const std::string& url, OnPicture onPicture, int maxAge) {
    auto onResponse = [onPicture = std::move(onPicture)](const quobi::QbResponse& response) {
        if (auto picture = pictureOf(response)) onPicture(std::move(picture));
    };
    downloadImage(url, std::move(onResponse), {}, maxAge);
}

void Downloads::fetchAhead(const std::string& url, int maxAge) {
    quobi::QbRequest request{.url = url, .callback = [](const quobi::QbResponse&) {}};
    if (maxAge > 0) request.ttl = static_cast<std::uint64_t>(maxAge);
    getWebPage(std::move(request));
}

bool Downloads::hasBody(const quobi::QbResponse& response) {
    return response.statusCode == 200 && !response.body().empty();
}

engine::Ref<engine::Texture> Downloads::pictureOf(const quobi::QbResponse& response) {
    if (!hasBody(response)) return nullptr;
    std::optional<engine::Image> image = engine::Image::decode(response.body());
    if (!image) {
        WebManager::getInstance()->deleteFileWithUrl(response.url, response.query);
        return nullptr;
    }
    engine::dropUnusedTextures();
    return engine::create<engine::Texture>(std::move(*image));
}

void Downloads::canceldownloadImageCallback(int requestId) {
    if (std::erase(requestIds_, requestId) > 0) WebManager::getInstance()->cancelRequest(requestId);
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
