#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/object.h"
#include "platform/web/qb_request.h"

namespace engine {
class Texture;
}

namespace roles {

// The downloads of one owner, of which it is a member. They end with it, so a callback may use `this`; nobody else ends
// them. Every role has its own, and PictureLoads those of a screen's part.
class Downloads {
public:
    using OnResponse = std::function<void(const quobi::QbResponse& response)>;
    using OnPicture = std::function<void(engine::Ref<engine::Texture> picture)>;

    Downloads() = default;
    ~Downloads() { cancelAll(); }
    Downloads(const Downloads&) = delete;
    Downloads& operator=(const Downloads&) = delete;

    // What somebody waits for, to see or to hear it. The cache answers inside the call; a refused one never comes.
    // `maxAge` is in seconds; 0 means a day. Gives what WebManager::getWebPage does.
    int downloadImage(const std::string& url, OnResponse onResponse, const std::string& tag = {}, int maxAge = 0);
    // Only a picture that decodes is handed over.
    void downloadPicture(const std::string& url, OnPicture onPicture, int maxAge = 0);
    // Only fills the cache, and holds up nobody who waits.
    void fetchAhead(const std::string& url, int maxAge = 0);
    // Any other request with a callback.
    int getWebPage(quobi::QbRequest request);
    void cancelAll();

    // Null after a failure. A body that is no picture is also taken out of the cache, so that it is fetched anew. Each
    // new picture frees the textures that nobody shows any more.
    static engine::Ref<engine::Texture> pictureOf(const quobi::QbResponse& response);
    static bool hasBody(const quobi::QbResponse& response);  // it succeeded, and is not empty

    // Into the writable folder, whole or not at all. A name that leads out, or is one of our records, is refused.
    static bool saveFileToDisk(const std::string& name, std::string_view bytes);
    static bool isPlainFileName(std::string_view name);

private:
    std::vector<int> requestIds_;

public:  // Spare: nothing calls these.
    void canceldownloadImageCallback(int requestId);
    // Each owner does it.
    static void cancellAllDownloadRequests() {}
};

}  // namespace roles
