#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/pictures/sprite.h"
#include "engine/scene/layer.h"

// One picture of a tutorial, with the bytes of its PNG or JPEG file.
struct TutorialPage {
    // Reads the picture from the download cache. If it is not there, `imageBytes` stays empty, and the picture is
    // downloaded for the next time. Without a network connection, `imageBytes` always stays empty.
    explicit TutorialPage(std::string pictureUrl);

    std::string url;
    std::string imageBytes;
};

struct TutorialHelper {
    std::vector<TutorialPage> pages;
    std::string buttonOneBytes;
    std::string buttonTwoBytes;
};

// Shows pictures over a darkened screen, with a button for the next picture and a button that skips all pictures. Set
// the pictures before you add the overlay to the screen. The overlay deletes the pictures when it leaves the stage.
//
//     tutorial_ = TutorialOverlay::createTutorialLayer();
//     tutorial_->setTutHelper({quobi::deploymentConfig().text("pages", "bidding_tutorial")});
//     tutorial_->setBtnImgs("tut_gotit.png", "tut_skipall.png");
//     addChild(tutorial_, main_layer_z::kTutorial);
class TutorialOverlay : public engine::Layer {
public:
    static engine::Ref<TutorialOverlay> createTutorialLayer() { return engine::create<TutorialOverlay>(); }

    // Sets the pictures of the tutorial. Leaves out pictures that are not in the download cache.
    void setTutHelper(const std::vector<std::string>& pictureUrls);
    void setTutHelper(TutorialHelper pageSet);
    // Sets the names of the picture files for the two buttons.
    void setBtnImgs(std::string next, std::string skipAll);
    // Sets the content of the picture files for the two buttons, which then takes precedence over the file names. Call
    // this after `setTutHelper`, because that function deletes the content.
    void setBtnImgs(const std::vector<char>& next, const std::vector<char>& skipAll);

    // Returns true until the player has pressed one of the two buttons.
    bool awaitingButton() const { return awaitingButton_; }
    void closeTutorial() { removeFromParent(); }

    void onEnterStage() override;
    void onLeaveStage() override;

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
