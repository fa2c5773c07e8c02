#pragma once

#include <functional>
#include <string>

#include "engine/text/label.h"
#include "engine/widgets/menu.h"
#include "play/play_layout.h"
#include "widgets/pictures/round_picture.h"

// What stands under the board for two seconds between questions: a button to like the question, one to share it, and
// the round's fastest player. Its wait runs on the scene's layer.
class FeedbackPanel {
public:
    FeedbackPanel(engine::Node& layer, const PlayLayout& layout);

    std::function<void()> liked;
    std::function<void()> shared;
    std::function<void()> timeOver;  // it begins to fade
    std::function<void()> fadedOut;

    // Once sharing has not been offered, it is not offered again.
    void show(bool offerSharing);
    // The name is empty for somebody who is no longer at the table.
    void showFastestPlayer(const std::string& playerId, const std::string& name);
    // Hidden at once, and nothing more is told.
    void reset();

private:
    void createQuestionFeedbackUI();
    void addFastestPlayer();
    void hideQuestionFeedBackUI();
    void questionFeedback(engine::MenuItem& button, const char* sound);
    void like();

    engine::Node& layer_;
    const PlayLayout& layout_;
    engine::Ref<engine::Menu> menu_;
    engine::Ref<engine::MenuItem> likeItem_;
    engine::Ref<engine::MenuItem> shareItem_;
    engine::Ref<engine::Sprite> innerHeart_;
    engine::Ref<engine::Sprite> heart_;  // lies on the inner one, and flies off
    engine::Ref<engine::Sprite> fastestPlayerBorder_;
    engine::Ref<RoundPicture> fastestPlayerFace_;
    engine::Ref<engine::Sprite> fastestPlayerPicture_;  // the frame that spins
    engine::Ref<engine::Node> namePlate_;
    engine::Ref<engine::Label> fastestPlayerLabel_;
    engine::ActionRun waiting_;
};
