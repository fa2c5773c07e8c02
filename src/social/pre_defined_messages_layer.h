#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/layer.h"
#include "social/row_list.h"

// The picker with predefined messages (PDMs), which the chat panel shows in front of its messages. It lists the
// messages that are stored on the device, then those from the server. The player enters new ones in the chat's text
// field.
class PreDefinedMessagesLayer : public engine::Layer {
public:
    static engine::Ref<PreDefinedMessagesLayer> createPreDefinedMessagesLayer(engine::Size size) {
        return engine::create<PreDefinedMessagesLayer>(size);
    }

    explicit PreDefinedMessagesLayer(engine::Size size);

    void setPDMCallback(std::function<void(const std::string& chosen)> callback) {
        onMessageChosen_ = std::move(callback);
    }
    void setHiddenCallback(std::function<void()> callback) { onHidden_ = std::move(callback); }
    void animateToShow(bool show);

    // Returns true after the player has tapped "ADD A MESSAGE", until the new message is added, a listed message is
    // chosen or the picker is closed.
    bool isAddingMessage() const { return isAddingMessage_; }
    void addNewPDM(const std::string& text);

private:
    void addTitle();
    engine::Ref<engine::Node> addButtonForNewMessage();
    void addMessageList(float bottom);
    void acceptTouchesOnPopUp();

    engine::Ref<engine::Node> makeMessageBox(const std::string& message) const;
    engine::Ref<engine::ListRow> makeRow(const std::string& message) const;
    void setContainerOffset();
    bool isListTallerThanPanel() const;

    void chooseMessage(const std::string& message);
    void addNewPdmButtonSelector();
    void backButton();

    std::vector<std::string> predefinedMessages_;
    bool isAddingMessage_ = false;
    std::function<void(const std::string&)> onMessageChosen_;
    std::function<void()> onHidden_;

    engine::Ref<engine::Node> sidePanel_;
    engine::Ref<RowList> messageList_;
    engine::Ref<engine::MenuItem> closeButton_;

public:  // The rest of this class is unused so far, but kept for later features.
    void showCloseButton();
    void pdmButtonSelector() { backButton(); }
};
