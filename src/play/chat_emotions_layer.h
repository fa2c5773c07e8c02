#pragma once

#include <functional>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/layer.h"
#include "widgets/pictures/emoticons.h"

// The strip of four emoticons on either side of the own player's picture. A touch beside it closes it and goes on to
// what lies there; while it is open, no key gets past it.
class ChatEmotionsLayer : public engine::Layer {
public:
    using Notifier = std::function<void(ChatEmotionsLayer& picker, EMOTICONS_TYPE emoticon)>;

    static engine::Ref<ChatEmotionsLayer> createChatEmotionsLayer(engine::Size size) {
        return engine::create<ChatEmotionsLayer>(size);
    }
    explicit ChatEmotionsLayer(engine::Size size);

    // The picker stays open after a choice; its owner decides.
    void setNotifierCallback(Notifier notifier) { notifier_ = std::move(notifier); }
    void animateToShow(bool show);
    void setEmoticonsLayerVisible(bool visible) { panel_->setVisible(visible); }

private:
    void addEmoticons();
    void acceptTouchesOnPopUp();
    void buttonCallBack(EMOTICONS_TYPE emoticon);

    engine::Ref<engine::NineSlice> panel_;
    Notifier notifier_;
};
