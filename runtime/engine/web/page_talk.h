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

// What the game and the program "page_renderer" say to each other.
//
// One program serves all views. It is started with a folder of its own, and with a line to the game, on which it hears
// of each new page: one byte that brings two files, the page's own line and a file in memory for its picture, and for
// the video player a third. On that line the game sends PageOrders, and gets PageNews. When a line closes, what it was
// for ends: the page, or the program with all its pages. A byte that brings no files tells whether the player can see
// the pages: 0 while the phone is put away, and then 1.
//
// To add something, write a record with its `fields` and name it in one of the two lists below.
//
// The program works on whatever the web holds, and may have fallen into its hands. So the game makes room for what it
// has asked for, not for what it is told, and takes nothing from it for granted.
namespace engine {

inline constexpr int kProgramLine = 3;
inline constexpr std::size_t kMostFilesOfPage = 3;

// Where the video is, if one came along. This page goes to "video:began", "video:ended", "video:closed" and
// "video:failed".
inline constexpr char kVideoScheme[] = "video";
inline constexpr char kPlayer[] = "video:player";
inline constexpr std::size_t kLongestMessage = 128 << 10;  // a longer one is not sent

// ---- The game says. Places are in pixels of the picture, from its top left.

// First of all, and when the view has changed. The file has room for the picture: rows from the top, pixels as an
// Image has them.
struct PageSize {
    int width = 0;
    int height = 0;
    float scale = 1;  // how many of them make a pixel of the page
    auto fields() { return std::tie(width, height, scale); }
    friend bool operator==(const PageSize&, const PageSize&) = default;
};
struct PageVisit {
    std::string address;
    std::string roots;  // as for setHttpRoots
    auto fields() { return std::tie(address, roots); }
};
// To the page from which this many steps lead back. That may be the one that is here, when it has died or is under a
// message.
struct PageReturn {
    int steps = 0;
    auto fields() { return std::tie(steps); }
};
// The answer to the last PageQuestion.
struct PageVerdict {
    bool mayGo = false;
    auto fields() { return std::tie(mayGo); }
};
struct PageTouch {
    enum class Phase { Began, Moved, Ended, Cancelled } phase = Phase::Began;
    Vec2 place;
    auto fields() { return std::tie(phase, place); }
};
struct PageWheel {
    Vec2 place;
    float down = 0;
    auto fields() { return std::tie(place, down); }
};
struct PageText {
    std::string text;
    auto fields() { return std::tie(text); }
};
struct PageKey {
    EditKey key = EditKey::Return;
    auto fields() { return std::tie(key); }
};
// Runs in the page at `address`, and in no other that may have taken its place meanwhile.
struct PageScript {
    std::string address;
    std::string text;
    bool isAsked = false;  // then a PageReply tells what it returns, once the picture shows what it did
    auto fields() { return std::tie(address, text, isAsked); }
};
// The game has read what has changed. From its PictureNews until then the program leaves the file alone.
struct PictureTaken {
    auto fields() { return std::tie(); }
};

using PageOrder = std::variant<PageSize, PageVisit, PageReturn, PageVerdict, PageTouch, PageWheel, PageText, PageKey,
                               PageScript, PictureTaken>;

// ---- The program says.

// Before each navigation but those that the game has asked for, in a frame of the page as well. The next question comes
// after the PageVerdict, however many wait.
struct PageQuestion {
    std::string address;
    bool isRedirection = false;
    bool mayBeAGuests = false;  // there is a frame of another site in the page, or it was the page before that asked
    auto fields() { return std::tie(address, isRedirection, mayBeAGuests); }
};
// Another page, or the same one under another address.
struct PageShown {
    std::string address;
    int steps = 0;  // that lead back from it
    auto fields() { return std::tie(address, steps); }
};
// With all its files.
struct PageLoaded {
    auto fields() { return std::tie(); }
};
// The page before it, if any, is still there.
struct PageFailed {
    std::string address;
    auto fields() { return std::tie(address); }
};
// It has crashed, or had to be ended. Nothing is there until the game asks for a page.
struct PageDied {
    auto fields() { return std::tie(); }
};
// These rows of the picture have changed. There are two bands at most, so that a small change at each end costs little.
struct PictureNews {
    struct Band {
        int top = 0;
        int height = 0;
    };
    int width = 0;  // of the whole picture, as the PageSize had them
    int height = 0;
    std::array<Band, 2> bands;
    auto fields() { return std::tie(width, height, bands); }
};
// A field of the page takes text from now on, or none does.
struct PageTyping {
    bool begins = false;
    auto fields() { return std::tie(begins); }
};
struct PageReply {
    std::string text;
    auto fields() { return std::tie(text); }
};

using PageNews =
    std::variant<PageQuestion, PageShown, PageLoaded, PageFailed, PageDied, PictureNews, PageTyping, PageReply>;

// ---- As bytes. What is no whole message gives none.

namespace talk {

template <typename Field>
void write(std::string& bytes, const Field& field) {
    static_assert(std::is_trivially_copyable_v<Field>);
    bytes.append(reinterpret_cast<const char*>(&field), sizeof field);
}
inline void write(std::string& bytes, const std::string& text) {
    write(bytes, text.size());
    bytes += text;
}

template <typename Field>
bool read(std::string_view& bytes, Field& field) {
    if (bytes.size() < sizeof field) return false;
    if constexpr (std::is_same_v<Field, bool>) {
        field = bytes.front() != 0;
    } else {
        std::memcpy(&field, bytes.data(), sizeof field);
    }
    bytes.remove_prefix(sizeof field);
    return true;
}
inline bool read(std::string_view& bytes, std::string& text) {
    std::size_t size = 0;
    if (!read(bytes, size) || bytes.size() < size) return false;
    text = bytes.substr(0, size);
    bytes.remove_prefix(size);
    return true;
}

template <typename Message, std::size_t index = 0>
std::optional<Message> readKind(std::size_t kind, std::string_view bytes) {
    if constexpr (index < std::variant_size_v<Message>) {
        if (kind != index) return readKind<Message, index + 1>(kind, bytes);
        std::variant_alternative_t<index, Message> record;
        if (std::apply([&](auto&... field) { return (read(bytes, field) && ...); }, record.fields())) return record;
    }
    return {};
}

}  // namespace talk

template <typename Message>
std::string packed(Message message) {
    std::string bytes;
    talk::write(bytes, message.index());
    std::visit(
        [&](auto& record) { std::apply([&](auto&... field) { (talk::write(bytes, field), ...); }, record.fields()); },
        message);
    return bytes;
}

template <typename Message>
std::optional<Message> unpacked(std::string_view bytes) {
    std::size_t kind = 0;
    if (!talk::read(bytes, kind)) return {};
    return talk::readKind<Message>(kind, bytes);
}

}  // namespace engine
