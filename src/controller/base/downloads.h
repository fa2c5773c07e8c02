#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "engine/pictures/picture_opener.h"
#include "platform/web/qb_request.h"

namespace roles {

// The downloads of one owner, of which it is a member. They end with it, so a callback may use `this`; nobody else ends
// them. Every role has its own, and PictureLoads those of a screen's part.
class Downloads {
public:
    using OnResponse = std::function<void(const quobi::QbResponse& response)>;
    using OnPicture = std::function<void(engine::Ref<engine::Texture> picture)>;

    // The largest place for a player's face: that of the fastest one.
    static constexpr engine::Size kFacePlace{204, 204};
    // For all other pictures, since some are made for a screen that lies on its side.
    static engine::Size wholeScreen();

    Downloads() = default;
    ~Downloads() { cancelAll(); }
    Downloads(const Downloads&) = delete;
    Downloads& operator=(const Downloads&) = delete;

    // For what the player waits to see or to hear. `maxAge` is in seconds; 0 means a day.
    static quobi::QbRequest awaited(const std::string& url, int maxAge = 0);
    // What the cache has comes inside the call; what is refused never comes. Gives what WebManager::getWebPage does.
    int downloadImage(const std::string& url, OnResponse onResponse, const std::string& tag = {}, int maxAge = 0);
    // The picture comes as PictureOpener says. A body that is no picture is taken out of the cache, where it may have
    // lain for long, and fetched once more. The request's own callback hears of any answer first; it may be empty.
    void downloadPicture(quobi::QbRequest request, OnPicture onPicture, engine::Size place = wholeScreen());
    // Only fills the cache, and holds up nobody who waits.
    void fetchAhead(const std::string& url, int maxAge = 0);
    // Any other request with a callback.
    int getWebPage(quobi::QbRequest request);
    void cancelAll();

    static bool hasBody(const quobi::QbResponse& response);  // it succeeded, and is not empty

    // Into the writable folder, whole or not at all. A name that leads out, or is one of our records, is refused.
    static bool saveFileToDisk(const std::string& name, std::string_view bytes);
    static bool isPlainFileName(std::string_view name);

private:
    void tryPicture(quobi::QbRequest request, OnPicture onPicture, engine::Size place, std::function<void()> whenNone);

    std::set<int> requestIds_;
    engine::PictureOpener opener_;

public:  // Spare: nothing calls these.
    void canceldownloadImageCallback(int requestId);
    // Each owner does it.
    static void cancellAllDownloadRequests() {}
};

}  // namespace roles
