#pragma once

#include <functional>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/layer.h"
#include "widgets/pictures/emoticons.h"

// The strip of four emoticons, two on each side of the local player's picture. A touch outside the strip closes it, and
// still reaches the node below. While the strip is open, the nodes behind it receive no keys.
class ChatEmotionsLayer : public engine::Layer {
public:
    using Notifier = std::function<void(ChatEmotionsLayer& picker, EMOTICONS_TYPE emoticon)>;

    static engine::Ref<ChatEmotionsLayer> createChatEmotionsLayer(engine::Size size) {
        return engine::create<ChatEmotionsLayer>(size);
    }
    explicit ChatEmotionsLayer(engine::Size size);

    // Sets the function that receives the chosen emoticon. The choice itself does not close the strip.
    void setNotifierCallback(Notifier notifier) { onEmoticonChosen_ = std::move(notifier); }
    void animateToShow(bool show);
    void setEmoticonsLayerVisible(bool visible) { panel_->setVisible(visible); }

private:
    void addEmoticonButtons();
    void acceptTouchesOnPopUp();
    void buttonCallBack(EMOTICONS_TYPE emoticon);

    engine::Ref<engine::NineSlice> panel_;
    Notifier onEmoticonChosen_;
};
