#pragma once

#include <string>

#include "controller/base/downloads.h"
#include "platform/web/lifetimes.h"

// The picture downloads of one owner, of which it is a member. They end with it, so a callback may use `this`.
//
//     loads_.load(address, [this](Ref<Texture> picture) { logo_->setTexture(picture); }, lifetimes::kHalfYear);
//
// A picture that somebody shows already comes inside the call, all others in a later frame. A failed, refused or
// cancelled one never comes. Main thread only.
class PictureLoads {
public:
    using WhenLoaded = roles::Downloads::OnPicture;

    PictureLoads() = default;
    // The crash reporter gets this text before each reply is decoded.
    explicit PictureLoads(std::string breadcrumb) : breadcrumb_(std::move(breadcrumb)) {}

    void load(const std::string& address, WhenLoaded whenLoaded, int lifetime = lifetimes::kDefault,
              const std::string& tag = "", engine::Size place = roles::Downloads::wholeScreen());
    // The same for a player's face, which is never shown large.
    void loadFace(const std::string& address, WhenLoaded whenLoaded, int lifetime = lifetimes::kDefault) {
        load(address, std::move(whenLoaded), lifetime, "", roles::Downloads::kFacePlace);
    }
    void cancelAll() { downloads_.cancelAll(); }
    void setBreadcrumb(std::string breadcrumb) { breadcrumb_ = std::move(breadcrumb); }

private:
    std::string breadcrumb_;  // empty for none
    roles::Downloads downloads_;
};
