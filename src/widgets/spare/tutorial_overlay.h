#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/pictures/sprite.h"
#include "engine/scene/layer.h"

// One picture of a tutorial, as a file's bytes.
struct TutorialPage {
    // Has its bytes when they are in the download cache; else they are fetched for the next time.
    explicit TutorialPage(std::string address);

    std::string url;
    std::string imageBytes;
};

struct TutorialHelper {
    std::vector<TutorialPage> pages;
    std::string buttonOneBytes;
    std::string buttonTwoBytes;
};

// Pictures over a darkened screen, with a button for the next one and a button to skip them all. It is filled, then
// added, and shown once.
//
//     tutorial_ = TutorialOverlay::createTutorialLayer();
//     tutorial_->setTutHelper({quobi::deployment().text("pages", "bidding_tutorial")});
//     tutorial_->setBtnImgs("tut_gotit.png", "tut_skipall.png");
//     addChild(tutorial_, main_layer_z::kTutorial);
class TutorialOverlay : public engine::Layer {
public:
    static engine::Ref<TutorialOverlay> createTutorialLayer() { return engine::create<TutorialOverlay>(); }

    // Pages whose picture is not at hand are left out.
    void setTutHelper(const std::vector<std::string>& addresses);
    void setTutHelper(TutorialHelper pageSet);
    // Loose files.
    void setBtnImgs(std::string next, std::string skipAll);
    // The bytes of two picture files, which go before names. After the pages.
    void setBtnImgs(const std::vector<char>& next, const std::vector<char>& skipAll);

    // True until the player has pressed either button.
    bool awaitingButton() const { return awaitingButton_; }
    void closeTutorial() { removeFromParent(); }

    void enter() override;
    void leave() override;

private:
    void addButtons();
    void nextBGLayer();
    void OnButtonOnePressed();
    void OnButtonTwoPressed();

    TutorialHelper tutorialHelper_;
    std::size_t pageIndex_ = 0;
    std::string buttonOneImage_;
    std::string buttonTwoImage_;
    bool awaitingButton_ = true;
    engine::Ref<engine::Sprite> page_;
};
