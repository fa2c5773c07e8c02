/*
 * Shows a strip of emoticon buttons and hands the chosen emoticon to the notifier. The buttons sit
 * in panel_, while animateToShow shows or hides the whole layer around it.
 */
#include "play/chat_emotions_layer.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kHeight = 86;  // a taller panel would cover the other players
constexpr float kGap = 15;

}  // namespace

ChatEmotionsLayer::ChatEmotionsLayer(Size size) {
    setContentSize(size);
    panel_ = putInCenter(*this, makeNineSlice("emo_bg_2.png", {size.width, kHeight}));
    addEmoticonButtons();
    acceptTouchesOnPopUp();
    swallowKeys(*panel_);
}

void ChatEmotionsLayer::addEmoticonButtons() {
    const Size box{0.15f * panel_->width(), 0.9f * panel_->height()};
    auto menu = put(*panel_, create<Menu>());
    float x = kGap + box.width / 2;
    for (const EMOTICONS_TYPE emoticon : {EMOTICON_LAUGH, EMOTICON_CRY, EMOTICON_PUNCH, EMOTICON_RAGE}) {
        // Leaves room for the player's picture between the second and the third button. In a panel
        // 600 wide each box is 90, so the centers are 60 and 165, then 270 plus the picture's
        // width.
        if (emoticon == EMOTICON_PUNCH) x += makeSprite("player_gl.png")->width();
        auto button = makeButton(makeEmoticon(emoticon), [this, emoticon] { buttonCallBack(emoticon); });
        fitInto(*button, box);
        put(*menu, button, {x, panel_->height() / 2});
        x += box.width + kGap;
    }
}

void ChatEmotionsLayer::acceptTouchesOnPopUp() {
    auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    touches->began = [this](Touch& touch) {
        const bool inside = panel_->containsPoint(touch.location());
        if (!inside) animateToShow(false);
        return inside;
    };
    panel_->addListener(touches);
}

void ChatEmotionsLayer::animateToShow(bool show) {
    setVisible(show);
    // The panel has a visibility of its own, which setEmoticonsLayerVisible may have turned off.
    if (show) setEmoticonsLayerVisible(true);
}

void ChatEmotionsLayer::buttonCallBack(EMOTICONS_TYPE emoticon) {
    if (onEmoticonChosen_) onEmoticonChosen_(*this, emoticon);
}
