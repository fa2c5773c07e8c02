/*
 * Runs a waiting icon whose overlay is attached by `setParent` and detached by `stopAnimating`.
 * `Spinner` creates a new indicator for each call of `showSpinner` and drops it when hiding.
 */
#include "widgets/spare/activity_indicator.h"

#include <utility>

#include "widgets/kit.h"

using namespace engine;

ActivityIndicator::ActivityIndicator()
    : overlay_(create<ColorLayer>(Color{37, 0, 89, 100})),
      spinner_(putInCenter(*overlay_, Sprite::fromFile("loadingicon.png"))) {}

void ActivityIndicator::setParent(Node& parent) {
    if (overlay_->parent() == &parent) return;
    parent.addChild(overlay_, 100);
    // Hides the icon until `startAnimating` shows it, unless `hidesWhenStopped_` is false.
    updateVisibility();
}

void ActivityIndicator::startAnimating() {
    if (animating_) return;
    animating_ = true;
    spinner_->setVisible(true);
    spinner_->run(repeatForever(rotateBy(0.1f, 10)));
}

void ActivityIndicator::stopAnimating() {
    if (!animating_) return;
    animating_ = false;
    spinner_->stopActions();
    // `animating_` must already be false here, or the icon would stay visible.
    updateVisibility();
    overlay_->removeFromParent(CleanUp::No);
}

void ActivityIndicator::updateVisibility() {
    if (hidesWhenStopped_ && !animating_) spinner_->setVisible(false);
}

void ActivityIndicator::acceptTouchesOnPopUp() { swallowTouches(*overlay_); }

void Spinner::showSpinner(Node& parent) {
    hideSpinner();
    indicator_ = create<ActivityIndicator>();
    indicator_->setParent(parent);
    indicator_->startAnimating();
}

void Spinner::hideSpinner() {
    // The exchange empties `indicator_` first, while `shown` keeps the indicator alive until it
    // has stopped.
    if (const auto shown = std::exchange(indicator_, nullptr)) shown->stopAnimating();
}
