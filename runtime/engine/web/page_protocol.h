#pragma once

#include <array>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <variant>

#include "engine/core/geometry.h"
#include "engine/scene/input.h"

// The messages between the game and the program "page_renderer".
//
// One renderer process runs the pages of all views. The game starts it with a temporary folder and a control
// connection. To open a page, the game sends one byte over the control connection, together with two file descriptors:
// the connection of the new page, and a file in memory for its picture. For the video player, there is a third
// descriptor: the video. A byte without descriptors tells whether the pages are visible: 0 when the game goes to the
// background, and 1 when it comes back.
//
// Over the connection of a page, the game sends PageCommands and receives PageEvents. When this connection is closed,
// the page ends. When the control connection is closed, the renderer ends with all of its pages.
//
// To add a message, write a struct with its `fields` and add it to PageCommand or PageEvent.
//
// A malicious page may take control of the renderer. So the game must check what it receives, and it accepts only
// pictures of the size that it has requested.
namespace engine {

inline constexpr int kControlDescriptor = 3;
inline constexpr std::size_t kMaxDescriptorsPerPage = 3;

// The URLs of the video player's page. To report its state, that page navigates to "video:began", "video:ended",
// "video:closed" or "video:failed".
inline constexpr char kVideoScheme[] = "video";
inline constexpr char kVideoPlayerUrl[] = "video:player";
inline constexpr char kSilentVideoPlayerUrl[] = "video:player#silent";
inline constexpr std::size_t kMaxMessageBytes = 128 << 10;  // the game does not send longer messages

// ---- Commands from the game. Positions are in pixels of the picture, from its top left corner.

// The size of the page's picture in pixels. This is the first command, and it is sent again when the size of the view
// changes. The picture file contains the rows from top to bottom, in the pixel format of Image.
struct PageSize {
    int width = 0;
    int height = 0;
    float scale = 1;  // pixels of the picture for each CSS pixel of the page
    auto fields() { return std::tie(width, height, scale); }
    friend bool operator==(const PageSize&, const PageSize&) = default;
};
struct PageLoadRequest {
    std::string url;
    std::string caCertificatesFile;  // the file that was passed to setCaCertificatesFile
    // If a page shows nothing yet and has received no data for this time, it counts as failed. The limit is three times
    // as long if a part of the page has arrived. It also applies to the pages to which the player goes from here, but
    // not to the answer to a form that was sent with POST.
    int maxSecondsWithoutProgress = 60;
    auto fields() { return std::tie(url, caCertificatesFile, maxSecondsWithoutProgress); }
};
// Goes back in the history until the player can go back only `remainingBackSteps` more times. If this is already true
// for the current page, shows that page again in place of an error message, or loads it again after a crash. Also
// closes an open dialog of the page. If the page shows a list of options, only closes this list.
struct PageBackRequest {
    int remainingBackSteps = 0;
    auto fields() { return std::tie(remainingBackSteps); }
};
// The reply to the last NavigationRequest.
struct NavigationDecision {
    bool isAllowed = false;
    auto fields() { return std::tie(isAllowed); }
};
struct PageTouch {
    enum class Phase { Began, Moved, Ended, Cancelled } phase = Phase::Began;
    Vec2 position;
    auto fields() { return std::tie(phase, position); }
};
struct PageScroll {
    Vec2 position;
    float deltaY = 0;
    auto fields() { return std::tie(position, deltaY); }
};
struct PageTextInput {
    std::string text;
    auto fields() { return std::tie(text); }
};
struct PageKeyPress {
    EditKey key = EditKey::Return;
    auto fields() { return std::tie(key); }
};
// Runs a script in the current page. `url` is the page that was shown when the game sent the script. If a page of
// another site has been loaded since then, the script is skipped.
struct PageScript {
    std::string url;
    std::string code;
    // Requests a ScriptResult, which is sent as soon as the picture shows the effect of the script, or when another
    // page is shown.
    bool wantsResult = false;
    auto fields() { return std::tie(url, code, wantsResult); }
};
// The game has handled a PictureUpdate. After each update, the renderer does not change the picture file until it
// receives this message or a new PageSize.
struct PictureUpdateAcknowledged {
    auto fields() { return std::tie(); }
};

using PageCommand = std::variant<PageSize, PageLoadRequest, PageBackRequest, NavigationDecision, PageTouch, PageScroll,
                                 PageTextInput, PageKeyPress, PageScript, PictureUpdateAcknowledged>;

// ---- Events from the renderer.

// The page, or a frame inside it, is about to load another URL. Not sent for the URL of a PageLoadRequest, or for URLs
// that begin with "about:". The next request follows only after the game has replied with a NavigationDecision.
struct NavigationRequest {
    std::string url;
    bool isRedirection = false;
    // True if the request may come from a frame of another site, or from the previous page.
    bool mayBeFromOtherSite = false;
    auto fields() { return std::tie(url, isRedirection, mayBeFromOtherSite); }
};
// Describes the page that is shown. Sent when another page is shown, and when the URL or the number of back steps may
// have changed.
struct PageShown {
    std::string url;             // empty if the page showed nothing; a PageLoadFailed follows
    int availableBackSteps = 0;  // how many steps the player can go back
    auto fields() { return std::tie(url, availableBackSteps); }
};
// The browser engine has finished loading the page.
struct PageLoaded {
    auto fields() { return std::tie(); }
};
// The page at this URL could not be loaded, or the server has replied with an error status and an empty page. The
// renderer keeps the previous page, if there is one. But if an empty page has already replaced the previous page, the
// renderer first sends a PageShown without a URL.
struct PageLoadFailed {
    std::string url;
    auto fields() { return std::tie(url); }
};
// The page has crashed, or was ended because it did not respond or used too much memory. No page is shown until the
// game requests one.
struct PageCrashed {
    auto fields() { return std::tie(); }
};
// These rows of the picture have changed. There are up to two ranges of rows, so that small changes at the top and at
// the bottom do not require a copy of the rows between them.
struct PictureUpdate {
    struct RowRange {
        int top = 0;
        int height = 0;
    };
    int width = 0;  // size of the whole picture, possibly that of an earlier PageSize
    int height = 0;
    std::array<RowRange, 2> changedRows;
    auto fields() { return std::tie(width, height, changedRows); }
};
// A text field of the page has received or lost the focus.
struct TextFieldFocusChanged {
    bool hasFocus = false;
    auto fields() { return std::tie(hasFocus); }
};
struct ScriptResult {
    std::string text;
    auto fields() { return std::tie(text); }
};

using PageEvent = std::variant<NavigationRequest, PageShown, PageLoaded, PageLoadFailed, PageCrashed, PictureUpdate,
                               TextFieldFocusChanged, ScriptResult>;

// ---- Serialization. An incomplete or unknown message results in nullopt.

namespace serialization {

template <typename Field>
void writeField(std::string& bytes, const Field& field) {
    static_assert(std::is_trivially_copyable_v<Field>);
    bytes.append(reinterpret_cast<const char*>(&field), sizeof field);
}
inline void writeField(std::string& bytes, const std::string& text) {
    writeField(bytes, text.size());
    bytes += text;
}

template <typename Field>
bool readField(std::string_view& bytes, Field& field) {
    if (bytes.size() < sizeof field) return false;
    if constexpr (std::is_same_v<Field, bool>) {
        field = bytes.front() != 0;
    } else {
        std::memcpy(&field, bytes.data(), sizeof field);
    }
    bytes.remove_prefix(sizeof field);
    return true;
}
inline bool readField(std::string_view& bytes, std::string& text) {
    std::size_t size = 0;
    if (!readField(bytes, size) || bytes.size() < size) return false;
    text = bytes.substr(0, size);
    bytes.remove_prefix(size);
    return true;
}

template <typename Message, std::size_t index = 0>
std::optional<Message> readMessage(std::size_t typeIndex, std::string_view bytes) {
    if constexpr (index < std::variant_size_v<Message>) {
        if (typeIndex != index) return readMessage<Message, index + 1>(typeIndex, bytes);
        std::variant_alternative_t<index, Message> record;
        if (std::apply([&](auto&... field) { return (readField(bytes, field) && ...); }, record.fields()))
            return record;
    }
    return {};
}

}  // namespace serialization

template <typename Message>
std::string serialize(Message message) {
    std::string bytes;
    serialization::writeField(bytes, message.index());
    std::visit(
        [&](auto& record) {
            std::apply([&](auto&... field) { (serialization::writeField(bytes, field), ...); }, record.fields());
        },
        message);
    return bytes;
}

template <typename Message>
std::optional<Message> deserialize(std::string_view bytes) {
    std::size_t typeIndex = 0;
    if (!serialization::readField(bytes, typeIndex)) return {};
    return serialization::readMessage<Message>(typeIndex, bytes);
}

}  // namespace engine
