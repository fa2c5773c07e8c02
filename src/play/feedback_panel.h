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

    std::function<void()> onLiked;
    std::function<void()> onShared;
    std::function<void()> onTimeOver;  // called when the panel begins to fade out
    std::function<void()> onFadedOut;

    // If `offerSharing` is false, the share button stays hidden for the rest of the game.
    void show(bool offerSharing);
    // `name` is empty if the table's model does not contain the player.
    void showFastestPlayer(const std::string& playerId, const std::string& name);
    // Hides the panel at once, without calling any callback.
    void reset();

private:
    void createQuestionFeedbackUI();
    void createFastestPlayerNodes();
    void hideQuestionFeedBackUI();
    void questionFeedback(engine::MenuItem& button, const char* sound);
    void likeQuestion();

    engine::Node& layer_;
    const PlayLayout& layout_;
    engine::Ref<engine::Menu> buttonMenu_;
    engine::Ref<engine::MenuItem> likeButton_;
    engine::Ref<engine::MenuItem> shareButton_;
    engine::Ref<engine::Sprite> likeButtonHeart_;
    // Covers the heart on the like button. When the player taps the button, this heart flies up.
    engine::Ref<engine::Sprite> flyingHeart_;
    engine::Ref<engine::Sprite> fastestPlayerBorder_;
    engine::Ref<RoundPicture> fastestPlayerFace_;
    engine::Ref<engine::Sprite> spinningFrame_;
    engine::Ref<engine::Node> fastestPlayerNamePlate_;
    engine::Ref<engine::Label> fastestPlayerLabel_;
    engine::ActionHandle hideTimer_;
};
