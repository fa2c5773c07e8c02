#include "controller/base/downloads.h"

#include "engine/device/files.h"
#include "engine/pictures/textures.h"
#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "platform/web/web_manager.h"

using quobi::WebManager;

namespace roles {

int Downloads::downloadImage(const std::string& url, OnResponse onResponse, const std::string& tag, int maxAge) {
    quobi::QbRequest request{.url = url, .tag = tag, .callback = std::move(onResponse)};
    if (maxAge > 0) request.ttl = static_cast<std::uint64_t>(maxAge);
    return WebManager::getInstance()->getWebPage(std::move(request));
}

int Downloads::downloadPicture(const std::string& url, OnPicture onPicture, int maxAge) {
    auto onResponse = [onPicture = std::move(onPicture)](const quobi::QbResponse& response) {
        if (auto picture = pictureOf(response)) onPicture(std::move(picture));
    };
    return downloadImage(url, std::move(onResponse), {}, maxAge);
}

void Downloads::fetchAhead(const std::string& url, int maxAge) {
    const auto ignore = [](const quobi::QbResponse&) {};
    downloadImage(url, ignore, {}, maxAge);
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
    return engine::create<engine::Texture>(std::move(*image));
}

void Downloads::canceldownloadImageCallback(int requestId) { WebManager::getInstance()->cancelRequest(requestId); }

void Downloads::cancelAllDownloads() { WebManager::getInstance()->cancelAll(); }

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
