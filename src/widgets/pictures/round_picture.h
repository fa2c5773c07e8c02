#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/clipping_node.h"
#include "widgets/pictures/picture_downloads.h"

// Sizes for the portrait of a player: the radius of the visible circle, and the side of the square to which the picture
// is scaled.
inline constexpr float kPortraitRadius = 60;
inline constexpr float kPortraitSize = 125;

// Shows a picture that is clipped to a circle. The node has no size; its position is the center of the circle.
//
//     auto face = putInCenter(*ring, create<RoundPicture>(kPortraitRadius, kPortraitSize));
//     face->showPlayer(playerId);  // shows the default icon until the picture is loaded
//     face->load(url);             // replaces it when the download is complete
class RoundPicture : public engine::ClippingNode {
public:
    // With `ShrinkOnly`, a picture keeps its size if its width or its height is less than `pictureSize`.
    enum class ScaleMode { GrowOrShrink, ShrinkOnly };

    // With `GrowOrShrink`, each picture is scaled to fit into a square with the side length `pictureSize`.
    RoundPicture(float radius, float pictureSize, ScaleMode scaleMode = ScaleMode::GrowOrShrink);

    // Replaces the current picture. Null removes it.
    void show(engine::Ref<engine::Sprite> picture);
    void showPlayer(const std::string& playerId);
    // Downloads a picture and then shows it. Until then, the current picture stays. Cancels the previous download.
    void load(const std::string& url, int cacheLifetimeSeconds = lifetimes::kDefault);
    // Same as `load`, and sends `crashLogMessage` to the crash reporter when the download ends.
    void loadWithCrashLogMessage(const std::string& url, const char* crashLogMessage);
    // Updates the picture of a player. Downloads it from `url`. If `url` is empty, shows the player's picture from the
    // cache on the device, if there is one.
    void updatePlayerPicture(const std::string& playerId, const std::string& url, const char* crashLogMessage);

    // Returns null if there is no picture.
    engine::Sprite* picture() const { return picture_.get(); }

private:
    float pictureSize_;
    ScaleMode scaleMode_;
    engine::Ref<engine::Sprite> picture_;
    PictureDownloads downloads_;
};
