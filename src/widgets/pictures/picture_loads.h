#pragma once

#include <string>

#include "controller/base/downloads.h"
#include "platform/web/lifetimes.h"

// Downloads pictures for its owner, which has a PictureDownloads as a member. The downloads are cancelled when the
// owner is destroyed, so a callback may use `this`.
//
//     downloads_.load(url, [this](Ref<Texture> picture) { logo_->setTexture(picture); }, lifetimes::kHalfYear);
//
// `onLoaded` is called before `load` returns if the same picture is already shown somewhere. Otherwise it is called in
// a later frame. It is never called if the download fails, is refused or is cancelled. Main thread only.
class PictureLoads {
public:
    using WhenLoaded = roles::Downloads::OnPicture;

    PictureLoads() = default;
    // `crashLogMessage` is sent to the crash reporter for each reply, before the picture is decoded.
    explicit PictureLoads(std::string breadcrumb) : breadcrumb_(std::move(breadcrumb)) {}

    void load(const std::string& address, WhenLoaded whenLoaded, int lifetime = lifetimes::kDefault,
              const std::string& tag = "", engine::Size place = roles::Downloads::wholeScreen());
    // Same as `load`, for the picture of a player. The picture is kept at a lower resolution, because it is never shown
    // large.
    void loadFace(const std::string& address, WhenLoaded whenLoaded, int lifetime = lifetimes::kDefault) {
        load(address, std::move(whenLoaded), lifetime, "", roles::Downloads::kFacePlace);
    }
    void cancelAll() { downloads_.cancelAll(); }
    void setBreadcrumb(std::string breadcrumb) { breadcrumb_ = std::move(breadcrumb); }

private:
    std::string breadcrumb_;  // may be empty
    roles::Downloads downloads_;
};
