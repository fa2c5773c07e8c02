#include "engine/pictures/picture_loader.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/core/main_thread.h"
#include "engine/drawing/cairo_image.h"
#include "engine/pictures/texture_cache.h"
#include "engine/scene/director.h"
#include "talk/thread.h"

namespace engine {
namespace {

// The size and modification time of a file. Pictures from memory have only one version.
using Version = std::pair<std::uintmax_t, std::filesystem::file_time_type>;

// Identifies a picture and the largest size in pixels at which it is shown.
struct Source {
    std::string file;                        // empty for a picture from memory
    std::weak_ptr<const std::string> bytes;  // identifies the data, but does not keep it in memory
    float maxWidth;
    float maxHeight;

    bool operator<(const Source& other) const {
        if (bytes.owner_before(other.bytes)) return true;
        if (other.bytes.owner_before(bytes)) return false;
        return std::tie(file, maxWidth, maxHeight) < std::tie(other.file, other.maxWidth, other.maxHeight);
    }
    Version version() const {
        std::error_code missing;
        if (file.empty()) return {};
        return {std::filesystem::file_size(file, missing), std::filesystem::last_write_time(file, missing)};
    }
};

struct LoadRequest {
    Source source;
    Version version;
    PictureLoader::Bytes bytes;  // null for a file
};

struct CacheEntry {
    Ref<Texture> picture;                        // null if not loaded yet, or not a picture
    std::optional<Version> version;              // empty until a version has been loaded
    std::shared_ptr<const LoadRequest> request;  // resetting this pointer cancels a request that has not started
    std::vector<std::pair<const PictureLoader*, PictureLoader::OnLoaded>> callbacks;
};

// Never destroyed, because loaders may still use it while the program ends.
std::map<Source, CacheEntry>& cacheEntries() {
    static auto* known = new std::map<Source, CacheEntry>;
    return *known;
}

// Unused pictures from files stay in the cache up to this total size, so that a list can show them again at once when
// the player scrolls back. A pixel needs 4 bytes.
constexpr std::size_t kMaxUnusedPixels = 4 << 20;

bool isUnused(const CacheEntry& known) {
    return known.callbacks.empty() && (!known.picture || known.picture->hasSingleReference());
}

bool hasTooManyUnusedPictures() {
    std::size_t pixels = 0;
    for (const auto& [source, known] : cacheEntries()) {
        if (known.picture && isUnused(known))
            pixels += static_cast<std::size_t>(known.picture->pixelWidth()) * known.picture->pixelHeight();
    }
    return pixels > kMaxUnusedPixels;
}

void removeUnused() {
    removeUnusedTextures();
    std::erase_if(cacheEntries(), [](const auto& entry) { return isUnused(entry.second); });
}

void deliverPicture(const Source& source, const Version& version, Ref<Texture> picture) {
    const auto opened = cacheEntries().find(source);
    if (opened == cacheEntries().end() || !opened->second.request || opened->second.request->version != version) return;
    opened->second.request = nullptr;
    opened->second.version = version;
    opened->second.picture = picture;
    if (source.file.empty() || hasTooManyUnusedPictures()) removeUnused();
    // Looks up the entry again before each callback, because the previous callback may have removed the entry. If a
    // callback has requested a newer version of the picture, the remaining callbacks wait for that version.
    for (;;) {
        const auto known = cacheEntries().find(source);
        if (known == cacheEntries().end() || known->second.request || known->second.callbacks.empty()) return;
        auto& waiting = known->second.callbacks;
        const PictureLoader::OnLoaded onLoaded = std::move(waiting.front().second);
        waiting.erase(waiting.begin());
        onLoaded(picture);
    }
}

// Decodes one picture at a time, to limit how much memory is needed.
class DecodingThread : private talk_base::MessageHandler {
public:
    DecodingThread() { thread_.Start(); }

    void open(const std::weak_ptr<const LoadRequest>& request) {
        thread_.Post(this, 0, std::make_unique<talk_base::TypedMessageData<std::weak_ptr<const LoadRequest>>>(request));
    }

private:
    void OnMessage(talk_base::Message* message) override {
        auto request = message->Value<std::weak_ptr<const LoadRequest>>().lock();
        if (!request) return;
        const Source source = request->source;
        const Version version = request->version;
        auto image = request->bytes ? Image::decode(*request->bytes) : Image::load(source.file);
        request = nullptr;  // releases the bytes if the request has been cancelled
        float density = 1;
        if (image) {
            density = std::min({density, source.maxWidth / static_cast<float>(image->width()),
                                source.maxHeight / static_cast<float>(image->height())});
            if (density < 1) image = scaledImage(*image, density);
        }
        performOnMainThread([source, version, image = std::move(image), density]() mutable {
            deliverPicture(source, version, image ? create<Texture>(std::move(*image), density, source.file) : nullptr);
        });
    }

    talk_base::Thread thread_;
};

}  // namespace

void PictureLoader::load(Bytes bytes, Size maxSize, OnLoaded onLoaded) {
    load({}, std::move(bytes), maxSize, std::move(onLoaded));
}

void PictureLoader::loadFile(const std::string& path, Size maxSize, OnLoaded onLoaded) {
    load(path, nullptr, maxSize, std::move(onLoaded));
}

void PictureLoader::load(const std::string& file, Bytes bytes, Size maxSize, OnLoaded onLoaded) {
    static auto* thread = new DecodingThread;  // never destroyed, so that the program can end without waiting for it
    const Size maxPixels = maxSize * director().pixelsPerPoint();
    const Source source{file, bytes, maxPixels.width, maxPixels.height};
    const Version version = source.version();
    CacheEntry& entry = cacheEntries()[source];
    const auto currentPicture = entry.picture;
    if (entry.version != version) {
        entry.callbacks.emplace_back(this, onLoaded);
        if (!entry.request || entry.request->version != version) {
            entry.request = std::make_shared<const LoadRequest>(source, version, std::move(bytes));
            thread->open(entry.request);
        }
        if (!currentPicture) return;
    }
    onLoaded(currentPicture);
}

void PictureLoader::cancelAll() {
    // The callbacks are destroyed at the end of this function, because destroying them may destroy other loaders, which
    // changes the map.
    std::vector<OnLoaded> cancelledCallbacks;
    for (auto& [source, known] : cacheEntries()) {
        const auto own = std::ranges::stable_partition(known.callbacks,
                                                       [this](const auto& waiting) { return waiting.first != this; });
        for (auto& waiting : own) cancelledCallbacks.push_back(std::move(waiting.second));
        known.callbacks.erase(own.begin(), own.end());
        if (known.callbacks.empty()) known.request = nullptr;
    }
    std::erase_if(cacheEntries(),
                  [](const auto& entry) { return entry.second.callbacks.empty() && !entry.second.picture; });
}

bool PictureLoader::hasPendingRequests() {
    return std::ranges::any_of(cacheEntries(), [](const auto& entry) { return !entry.second.callbacks.empty(); });
}

}  // namespace engine
