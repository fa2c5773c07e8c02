#pragma once

#include "engine/pictures/sprite.h"
#include "engine/scene/color_layer.h"

// A turning icon on a veil. The indicator itself hangs nowhere: it lends its veil to a parent while it turns.
//
//     indicator_->setParent(screen);
//     indicator_->startAnimating();
class ActivityIndicator : public engine::Layer {
public:
    ActivityIndicator();

    void setParent(engine::Node& parent);
    // Of the icon.
    void setPosition(engine::Vec2 position) override { spinner_->setPosition(position); }

    void startAnimating();
    // Also takes the veil from its parent.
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

// The one that turns while the player waits, on whichever screen that is.
class Spinner {
public:
    void showSpinner(engine::Node& parent);
    void hideSpinner();

private:
    engine::Ref<ActivityIndicator> indicator_;
};
