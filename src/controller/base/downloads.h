#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/object.h"

namespace engine {
class Texture;
}
namespace quobi {
struct QbResponse;
}

namespace roles {

// The way to the download cache for roles and screens. Every change of scene cancels all downloads, and so does the
// controller's end: nothing may wait for a callback.
class Downloads {
public:
    using OnResponse = std::function<void(const quobi::QbResponse& response)>;
    using OnPicture = std::function<void(engine::Ref<engine::Texture> picture)>;

    ~Downloads() { cancelAllDownloads(); }

    // Both give the id to cancel by; 0 when the cache has answered inside the call, -1 when refused. `maxAge` is in
    // seconds; 0 means a day.
    static int downloadImage(const std::string& url, OnResponse onResponse, const std::string& tag = {},
                             int maxAge = 0);
    // Only a picture that decodes is handed over.
    static int downloadPicture(const std::string& url, OnPicture onPicture, int maxAge = 0);
    // Only fills the cache.
    static void fetchAhead(const std::string& url, int maxAge = 0);
    // Null after a failure. A body that is no picture is also taken out of the cache, so that it is fetched anew.
    static engine::Ref<engine::Texture> pictureOf(const quobi::QbResponse& response);
    static bool hasBody(const quobi::QbResponse& response);  // it succeeded, and is not empty

    static void canceldownloadImageCallback(int requestId);
    static void cancelAllDownloads();

    // Into the writable folder, whole or not at all. A name that leads out, or is one of our records, is refused.
    static bool saveFileToDisk(const std::string& name, std::string_view bytes);
    static bool isPlainFileName(std::string_view name);

public:  // Spare: nothing calls these.
    // The change of scene has done it.
    static void cancellAllDownloadRequests() {}
};

}  // namespace roles
