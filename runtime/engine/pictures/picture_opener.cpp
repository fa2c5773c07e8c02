#include "engine/pictures/picture_opener.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/core/main_thread.h"
#include "engine/drawing/cairo_image.h"
#include "engine/pictures/textures.h"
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
    float mostAcross;
    float mostDown;

    bool operator<(const Source& other) const {
        if (bytes.owner_before(other.bytes)) return true;
        if (other.bytes.owner_before(bytes)) return false;
        return std::tie(file, mostAcross, mostDown) < std::tie(other.file, other.mostAcross, other.mostDown);
    }
    Version version() const {
        std::error_code missing;
        if (file.empty()) return {};
        return {std::filesystem::file_size(file, missing), std::filesystem::last_write_time(file, missing)};
    }
};

struct Order {
    Source source;
    Version version;
    PictureOpener::Bytes bytes;  // null for a file
};

struct Known {
    Ref<Texture> picture;                 // null if the data is not a picture
    std::optional<Version> version;       // empty until a version has been loaded
    std::shared_ptr<const Order> coming;  // resetting this pointer cancels a request that has not started
    std::vector<std::pair<const PictureOpener*, PictureOpener::WhenOpen>> waiting;
};

// Never destroyed, because loaders may still use it while the program ends.
std::map<Source, Known>& knownPictures() {
    static auto* known = new std::map<Source, Known>;
    return *known;
}

void dropUnused() {
    dropUnusedTextures();
    std::erase_if(knownPictures(), [](const auto& entry) {
        const Known& known = entry.second;
        return known.waiting.empty() && (!known.picture || known.picture->isHeldOnce());
    });
}

void take(const Source& source, const Version& version, Ref<Texture> picture) {
    const auto opened = knownPictures().find(source);
    if (opened == knownPictures().end() || !opened->second.coming || opened->second.coming->version != version) return;
    opened->second.coming = nullptr;
    opened->second.version = version;
    opened->second.picture = picture;
    if (source.file.empty()) dropUnused();
    // Looks up the entry again before each callback, because the previous callback may have removed the entry. If a
    // callback has requested a newer version of the picture, the remaining callbacks wait for that version.
    for (;;) {
        const auto known = knownPictures().find(source);
        if (known == knownPictures().end() || known->second.coming || known->second.waiting.empty()) return;
        auto& waiting = known->second.waiting;
        const PictureOpener::WhenOpen whenOpen = std::move(waiting.front().second);
        waiting.erase(waiting.begin());
        whenOpen(picture);
    }
}

// Decodes one picture at a time, so that only one is in memory at its full size.
class OpeningThread : private talk_base::MessageHandler {
public:
    OpeningThread() { thread_.Start(); }

    void open(const std::weak_ptr<const Order>& order) {
        thread_.Post(this, 0, std::make_unique<talk_base::TypedMessageData<std::weak_ptr<const Order>>>(order));
    }

private:
    void OnMessage(talk_base::Message* message) override {
        auto order = message->Value<std::weak_ptr<const Order>>().lock();
        if (!order) return;
        const Source source = order->source;
        const Version version = order->version;
        auto image = order->bytes ? Image::decode(*order->bytes) : Image::load(source.file);
        order = nullptr;  // releases the bytes, which may be as large as the picture
        float density = 1;
        if (image) {
            density = std::min({density, source.mostAcross / static_cast<float>(image->width()),
                                source.mostDown / static_cast<float>(image->height())});
            if (density < 1) image = resized(*image, density);
        }
        performOnMainThread([source, version, image = std::move(image), density]() mutable {
            take(source, version, image ? create<Texture>(std::move(*image), density, source.file) : nullptr);
        });
    }

    talk_base::Thread thread_;
};

}  // namespace

void PictureOpener::open(Bytes bytes, Size place, WhenOpen whenOpen) {
    open({}, std::move(bytes), place, std::move(whenOpen));
}

void PictureOpener::openFile(const std::string& path, Size place, WhenOpen whenOpen) {
    open(path, nullptr, place, std::move(whenOpen));
}

void PictureOpener::open(const std::string& file, Bytes bytes, Size place, WhenOpen whenOpen) {
    static auto* thread = new OpeningThread;  // never destroyed, so that the program can end without waiting for it
    const Size most = place * director().pixelsPerPoint();
    const Source source{file, bytes, most.width, most.height};
    const Version version = source.version();
    Known& known = knownPictures()[source];
    const auto present = known.picture;
    if (known.version != version) {
        known.waiting.emplace_back(this, whenOpen);
        if (!known.coming || known.coming->version != version) {
            known.coming = std::make_shared<const Order>(source, version, std::move(bytes));
            thread->open(known.coming);
        }
        if (!present) return;
    }
    whenOpen(present);
}

void PictureOpener::cancelAll() {
    // The callbacks are destroyed at the end of this function, because destroying them may destroy other loaders, which
    // changes the map.
    std::vector<WhenOpen> ended;
    for (auto& [source, known] : knownPictures()) {
        const auto own =
            std::ranges::stable_partition(known.waiting, [this](const auto& waiting) { return waiting.first != this; });
        for (auto& waiting : own) ended.push_back(std::move(waiting.second));
        known.waiting.erase(own.begin(), own.end());
        if (known.waiting.empty()) known.coming = nullptr;
    }
    std::erase_if(knownPictures(),
                  [](const auto& entry) { return entry.second.waiting.empty() && !entry.second.picture; });
}

bool PictureOpener::isAwaited() {
    return std::ranges::any_of(knownPictures(), [](const auto& entry) { return !entry.second.waiting.empty(); });
}

}  // namespace engine
