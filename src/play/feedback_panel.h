#pragma once

#include <functional>
#include <string>

#include "engine/text/label.h"
#include "engine/widgets/menu.h"
#include "play/play_layout.h"
#include "widgets/pictures/round_picture.h"

// The panel that appears below the board for two seconds after a question. It has buttons to like and to share the
// question, and shows the player who answered fastest. Its timer runs on the scene's layer.
class FeedbackPanel {
public:
    FeedbackPanel(engine::Node& layer, const PlayLayout& layout);

    std::function<void()> liked;
    std::function<void()> shared;
    std::function<void()> timeOver;  // called when the panel begins to fade out
    std::function<void()> fadedOut;

    // If `offerSharing` is false, the share button stays hidden for the rest of the game.
    void show(bool offerSharing);
    // `name` is empty if the player has left the table.
    void showFastestPlayer(const std::string& playerId, const std::string& name);
    // Hides the panel at once, without calling any callback.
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
    // Covers the heart on the like button. When the player taps the button, this heart flies up.
    engine::Ref<engine::Sprite> heart_;
    engine::Ref<engine::Sprite> fastestPlayerBorder_;
    engine::Ref<RoundPicture> fastestPlayerFace_;
    engine::Ref<engine::Sprite> fastestPlayerPicture_;
    engine::Ref<engine::Node> namePlate_;
    engine::Ref<engine::Label> fastestPlayerLabel_;
    engine::ActionRun waiting_;
};
