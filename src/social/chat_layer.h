#pragma once

#include <deque>
#include <string>
#include <vector>

#include "controller/screens/panel.h"
#include "engine/widgets/edit_box.h"
#include "social/pre_defined_messages_layer.h"
#include "social/row_list.h"
#include "widgets/panels/slide_panel.h"

// The chat of a party's waiting room. It shows the latest 100 messages, a bar to enter text, and a picker with
// predefined messages (PDMs). Hiding the panel does not delete the messages.
class ChatLayer : public SlidePanelOf<ChatPanel>, public engine::EditBoxDelegate {
public:
    static engine::Ref<ChatLayer> createChatLayer() { return engine::create<ChatLayer>(); }

    ChatLayer();

    void setList(std::vector<GameMessageStruct> messages) override;
    void addChatMessage(GameMessageStruct message) override;
    std::string getChatLayerText() const override { return editBox_->string(); }
    void clearText() override;
    void enableChatEditBox(bool enabled) override { editBox_->setEnabled(enabled); }
    void openKeyboard() override { editBox_->edit(); }
    void closeKeyboard() override;

private:
    struct Line {
        GameMessageStruct message;
        float rowHeight = 0;  // 0 until the height has been calculated
    };

    void addHeader();
    void showTitle();
    void showCloseButton();
    void addInputBar();
    void addEditBox();
    void addMessageList();

    void showing(bool again) override;
    void hiding() override;
    void returnPressed(engine::EditBox&) override;

    void keep(GameMessageStruct message);
    static float heightOf(Line& line);
    void setContainerOffset();
    engine::Ref<engine::ListRow> makeRow(const Line& line) const;

    void editBoxButtonSelector();
    void send(const std::string& text);

    bool isPicking() const { return pdmLayer_ && pdmLayer_->isVisible(); }
    void showHidePdmLayerButtonCallBack();
    void addPdmLayer();
    void compose(const std::string& pdm);
    void pdmChatToggleButton();

    std::deque<Line> messages_;  // the oldest message comes first
    std::string composedText_;   // the predefined messages that the player has chosen since the last message was sent

    engine::Ref<engine::Node> headerBar_;
    engine::Ref<engine::Node> title_;
    engine::Ref<RowList> tableView_;
    engine::Ref<engine::Node> inputBar_;
    engine::Ref<engine::MenuItem> pdmButton_;
    engine::Ref<engine::MenuItem> pdmCloseButton_;
    engine::Ref<engine::EditBox> editBox_;
    engine::Ref<PreDefinedMessagesLayer> pdmLayer_;  // null until the player opens the picker for the first time

public:  // The rest of this class is unused so far, but kept for later features.
    // Updates the sender's picture in the visible messages of this player.
    void updateAvatarForID(const std::string& playerId);
};
