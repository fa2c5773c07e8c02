#pragma once

#include <string>

#include "controller/base/downloads.h"
#include "platform/web/lifetimes.h"

// Downloads pictures for its owner, which has a PictureDownloads as a member. The downloads are cancelled when the
// owner is destroyed, so a callback may use `this`.
//
//     downloads_.load(url, [this](Ref<Texture> picture) { logo_->setTexture(picture); }, lifetimes::kHalfYear);
//
// If the picture is already in memory, for example because it is shown elsewhere, `onLoaded` may be called before
// `load` returns. Otherwise it is called in a later frame. It is never called if the download fails, is refused or is
// cancelled. Main thread only.
class PictureDownloads {
public:
    using OnLoaded = roles::Downloads::OnPicture;

    PictureDownloads() = default;
    // `crashLogMessage` is sent to the crash reporter for each reply, before the picture is decoded.
    explicit PictureDownloads(std::string crashLogMessage) : crashLogMessage_(std::move(crashLogMessage)) {}

    void load(const std::string& url, OnLoaded onLoaded, int cacheLifetimeSeconds = lifetimes::kDefault,
              const std::string& tag = "", engine::Size maxSize = roles::Downloads::maxPictureSize());
    // Same as `load`, for the picture of a player. The picture is kept at a lower resolution, because it is never shown
    // large.
    void loadPlayerPicture(const std::string& url, OnLoaded onLoaded, int cacheLifetimeSeconds = lifetimes::kDefault) {
        load(url, std::move(onLoaded), cacheLifetimeSeconds, "", roles::Downloads::kMaxPlayerPictureSize);
    }
    void cancelAll() { downloads_.cancelAll(); }
    void setCrashLogMessage(std::string crashLogMessage) { crashLogMessage_ = std::move(crashLogMessage); }

private:
    std::string crashLogMessage_;  // may be empty
    roles::Downloads downloads_;
};
