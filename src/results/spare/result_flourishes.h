#pragma once

#include <functional>
#include <string>

#include "engine/pictures/sprite.h"

// Flourishes for the result screen that it does not use at present. What they make, the caller adds.

// Over the whole screen; `whenCollected` is told when "Collect Now" is tapped.
engine::Ref<engine::Node> levelUp(int level, int coins, std::function<void()> whenCollected);
// Five coins fly from the middle of the screen to the picture, in world points.
engine::Ref<engine::Node> animateCoinsToPlayerPic(engine::Vec2 picture);
// The mascot comes in from the left, laughing or crying.
engine::Ref<engine::Sprite> showTheYarvel(bool laugh);

// The bar grows step by step, with the icon just left of its caption; all three are on the stage.
void animateAndShowPlayAgain(engine::Node& bar, engine::Node& caption, engine::Node& icon);
// One such step; the last one stops the bar's actions.
void decreaseContentSize(engine::Node& bar, engine::Node& caption, engine::Node& icon);

void scalePLayerImage(engine::Sprite& picture);
int getXPPercentageUnlocked(const std::string& letters, int questions, int correct, bool won);
engine::Vec2 getOtherPlayerPicturePos(int index);
