#pragma once

#include "engine/pictures/sprite.h"
#include "engine/scene/color_layer.h"

// A turning icon on a half-transparent overlay. The indicator itself is never added to a parent. `setParent` adds only
// its overlay, and `stopAnimating` removes the overlay.
//
//     indicator_->setParent(screen);
//     indicator_->startAnimating();
class ActivityIndicator : public engine::Layer {
public:
    ActivityIndicator();

    void setParent(engine::Node& parent);
    // Sets the position of the icon.
    void setPosition(engine::Vec2 position) override { spinner_->setPosition(position); }

    void startAnimating();
    // Also removes the overlay from its parent. Does nothing if the icon is not turning.
    void stopAnimating();

    void updateVisibility();
    void acceptTouchesOnPopUp();
    bool getHidesWhenStopped() const { return hidesWhenStopped_; }
    void setHidesWhenStopped(bool hides) { hidesWhenStopped_ = hides; }

private:
    engine::Ref<engine::ColorLayer> overlay_;
    engine::Ref<engine::Sprite> spinner_;
    bool hidesWhenStopped_ = true;
    bool animating_ = false;
};

// Shows one ActivityIndicator while the player waits, on any screen.
class Spinner {
public:
    void showSpinner(engine::Node& parent);
    void hideSpinner();

private:
    engine::Ref<ActivityIndicator> indicator_;
};
