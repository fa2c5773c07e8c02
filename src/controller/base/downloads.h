#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "engine/pictures/picture_loader.h"
#include "platform/web/qb_request.h"

namespace roles {

// The downloads of one owner, which has this object as a member. Destroying the owner cancels its downloads, so a
// callback may use the owner. Every class derived from Role has its own Downloads, and screens usually use
// PictureDownloads.
class Downloads {
public:
    using OnResponse = std::function<void(const quobi::QbResponse& response)>;
    using OnPicture = std::function<void(engine::Ref<engine::Texture> picture)>;

    // The largest size, in points, in which a player's picture is shown. The picture of the fastest player has this
    // size.
    static constexpr engine::Size kMaxPlayerPictureSize{204, 204};
    // Returns the default maximum size of a downloaded picture. It is a square with the longer side of the screen.
    static engine::Size maxPictureSize();

    Downloads() = default;
    ~Downloads() { cancelAll(); }
    Downloads(const Downloads&) = delete;
    Downloads& operator=(const Downloads&) = delete;

    // Returns a request with high priority. If it downloads the file, the cached file expires after `maxAgeSeconds`; 0
    // means one day.
    static quobi::QbRequest makeUrgentRequest(const std::string& url, int maxAgeSeconds = 0);
    // Downloads a file with high priority. A cached file is passed to `onResponse` before this function returns. If
    // WebManager rejects the request, `onResponse` is never called. Returns the same value as WebManager::getWebPage.
    int downloadImage(const std::string& url, OnResponse onResponse, const std::string& tag = {},
                      int maxAgeSeconds = 0);
    // Downloads a picture and passes it to `onPicture` as soon as it is decoded. If the data is not a valid picture,
    // removes it from the cache and downloads it once more. The callback in `request` is optional. It receives each
    // response before the picture is decoded. Returns the same value as WebManager::getWebPage.
    int downloadPicture(quobi::QbRequest request, OnPicture onPicture, engine::Size maxSize = maxPictureSize());
    // Downloads a file into the cache with low priority, so that it does not delay urgent downloads.
    void prefetch(const std::string& url, int maxAgeSeconds = 0);
    // Sends a request with any options. The request must have a callback.
    int getWebPage(quobi::QbRequest request);
    void cancelAll();

    static bool hasBody(const quobi::QbResponse& response);  // status 200 and a body that is not empty

    // Saves a file in the writable folder, either completely or not at all. Returns false if this fails, if the name is
    // not a plain file name, or if it belongs to one of the game's own data files.
    static bool saveFileToDisk(const std::string& name, std::string_view bytes);
    static bool isFileNameWithoutPath(std::string_view name);

private:
    int requestPicture(quobi::QbRequest request, OnPicture onPicture, engine::Size maxSize,
                       std::function<void()> onInvalidPicture);

    std::set<int> requestIds_;
    engine::PictureLoader pictureLoader_;

public:  // The rest of this class is unused so far, but kept for later features.
    void canceldownloadImageCallback(int requestId);
    // Does nothing, because every owner cancels its own downloads.
    static void cancellAllDownloadRequests() {}
};

}  // namespace roles
