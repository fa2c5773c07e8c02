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
    std::string getChatLayerText() const override { return messageEditBox_->string(); }
    void clearText() override;
    void enableChatEditBox(bool enabled) override { messageEditBox_->setEnabled(enabled); }
    void openKeyboard() override { messageEditBox_->startEditing(); }
    void closeKeyboard() override;

private:
    struct MessageEntry {
        GameMessageStruct message;
        float rowHeight = 0;  // 0 until the height has been calculated
    };

    void addHeader();
    void updateTitle();
    void showCloseButton();
    void addInputBar();
    void addMessageEditBox();
    void addMessageList();

    void onShow(bool isReopened) override;
    void onHide() override;
    void onReturnPressed(engine::EditBox&) override;

    void appendMessage(GameMessageStruct message);
    static float rowHeightOf(MessageEntry& entry);
    void setContainerOffset();
    engine::Ref<engine::ListRow> makeRow(const MessageEntry& entry) const;

    void editBoxButtonSelector();
    void send(const std::string& text);

    bool isMessagePickerOpen() const { return messagePicker_ && messagePicker_->isVisible(); }
    void showHidePdmLayerButtonCallBack();
    void addMessagePicker();
    void appendToDraft(const std::string& predefinedMessage);
    void pdmChatToggleButton();

    std::deque<MessageEntry> messageEntries_;  // the oldest message comes first
    std::string draftText_;  // the predefined messages that the player has chosen since the last clearText()

    engine::Ref<engine::Node> headerBar_;
    engine::Ref<engine::Node> titleLabel_;
    engine::Ref<RowList> messageList_;
    engine::Ref<engine::Node> inputBar_;
    engine::Ref<engine::MenuItem> openPickerButton_;
    engine::Ref<engine::MenuItem> closePickerButton_;
    engine::Ref<engine::EditBox> messageEditBox_;
    engine::Ref<PreDefinedMessagesLayer> messagePicker_;  // null until the player opens the picker for the first time

public:  // The rest of this class is unused so far, but kept for later features.
    // Updates the sender's picture in the visible messages of this player.
    void updateAvatarForID(const std::string& playerId);
};
