#pragma once

#include <functional>
#include <string>

#include "engine/pictures/sprite.h"

// Unused functions for the result screen, kept for later features. The caller must add the returned nodes to the
// screen.

// Creates an overlay that covers the whole screen and announces the new level. `onCollected` is called when the player
// taps "Collect Now".
engine::Ref<engine::Node> levelUp(int level, int coins, std::function<void()> onCollected);
// Five coins fly from the center of the screen to `picture`, a position in world coordinates.
engine::Ref<engine::Node> animateCoinsToPlayerPic(engine::Vec2 picture);
// The mascot comes in from the left, laughing or crying.
engine::Ref<engine::Sprite> showTheYarvel(bool laugh);

// Makes the bar wider step by step, and keeps the icon to the left of the caption.
void animateAndShowPlayAgain(engine::Node& bar, engine::Node& caption, engine::Node& icon);
// Despite its name, makes the bar wider by one step. At the full width, stops all actions of the bar.
void decreaseContentSize(engine::Node& bar, engine::Node& caption, engine::Node& icon);

void scalePLayerImage(engine::Sprite& picture);
int getXPPercentageUnlocked(const std::string& letters, int questions, int correct, bool won);
engine::Vec2 getOtherPlayerPicturePos(int index);
