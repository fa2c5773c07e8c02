#include "social/chat_layer.h"

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/social/chat.h"
#include "social/chat_row.h"
#include "social/chat_text.h"
#include "social/panel_look.h"
#include "table/yarvel_game.h"

using namespace engine;

namespace {

constexpr std::size_t kMostMessages = 100;
constexpr int kMostTypedCharacters = 80;
constexpr int kLongestTitle = 60;
constexpr float kGapAboveInput = 50;

// The input bar is in front of the message picker. Otherwise the picker would receive a touch on the bar's buttons
// first, and close.
constexpr int kPickerZ = 1099;
constexpr int kInputBarZ = kPickerZ + 1;

}  // namespace

ChatLayer::ChatLayer()
    : SlidePanelOf({.motion = Motion::None,
                    .closing = Closing::TouchOutside,
                    .soundsOnShow = false,
                    .soundsOnHide = false,
                    .dimming = 200}) {
    setBox(put(*this, create<Layer>()), 0);
    addHeader();
    addInputBar();
    addMessageList();
}

void ChatLayer::addHeader() {
    const Size size{width(), 0.0625f * height()};
    headerBar_ =
        put(*this, create<ColorLayer>(social_look::kYellow, size), {0, height() - safeAreaTop() - size.height});
    showCloseButton();
}

// Updates the title each time the panel opens, because the admin may have renamed the party.
void ChatLayer::showTitle() {
    if (title_) title_->removeFromParent();
    const YarvelGame* game = controller().table().currentGame();
    const std::string title = game ? game->getPartyName() + "'s Party" : "PARTY";
    title_ = putInMiddle(*headerBar_,
                         social_look::makeName(title, kLongestTitle, width() - 170, fonts::kBold, 35, palette::kInk));
}

void ChatLayer::showCloseButton() {
    const auto close = makeButton("gp_crossbtn.png", [this] { backButton(); });
    putButton(*headerBar_, close, {width() - close->width(), headerBar_->height() / 2});
}

void ChatLayer::addInputBar() {
    inputBar_ = put(*this, create<ColorLayer>(social_look::kYellow, Size{width(), 0.1f * height()}), {}, kInputBarZ);
    const float middle = inputBar_->height() / 2;

    pdmButton_ = makeButton("chat_addpdm.png", [this] { showHidePdmLayerButtonCallBack(); });
    pdmCloseButton_ = makeButton("chat_pdmcrossbtn.png", [this] { showHidePdmLayerButtonCallBack(); });
    for (const auto& button : {pdmButton_, pdmCloseButton_}) {
        putButton(*inputBar_, button, {0.025f * width() + pdmButton_->width() / 2, middle});
    }

    addEditBox();

    const auto sendButton =
        makeButton(makeNineSlice("chat_sendbtn.png", {0.2f * width(), 0}), [this] { editBoxButtonSelector(); });
    putOnFace(*sendButton, makeLabel("SEND", fonts::kMedium, 24));
    putButton(*inputBar_, sendButton, {width() - sendButton->width() / 2 - 15, middle});
}

void ChatLayer::addEditBox() {
    const auto ground = makeNineSlice("chat_inputbox.png");
    editBox_ = create<EditBox>(Size{0.6f * width(), ground->height()}, ground);
    editBox_->setFont(fonts::kMedium, 22);
    editBox_->setPlaceholder("     Say Something .. ");
    editBox_->setPlaceholderColor(colors::white);
    editBox_->setMaxLength(kMostTypedCharacters);
    editBox_->setReturnKey(EditBox::ReturnKey::Send);
    editBox_->setInitialCapitals(true);
    editBox_->setDelegate(this);
    putFromLeft(*inputBar_, editBox_, {pdmButton_->bounds().right() + 15, inputBar_->height() / 2});
}

void ChatLayer::addMessageList() {
    const float bottom = inputBar_->height() + kGapAboveInput;
    const RowList::Rows rows{.count = [this] { return static_cast<int>(messages_.size()); },
                             .height = [this](int index) { return heightOf(messages_[index]); },
                             .make = [this](int index) { return makeRow(messages_[index]); }};
    tableView_ = put(*this, create<RowList>(Size{width(), headerBar_->y() - bottom}, rows), {0, bottom});
}

void ChatLayer::showing(bool /*isReopened*/) {
    showTitle();
    controller().chat().turnChatExcalmationOff();
    setContainerOffset();
    pdmChatToggleButton();
}

void ChatLayer::hiding() {
    closeKeyboard();
    editBoxButtonSelector();
}

void ChatLayer::setList(std::vector<GameMessageStruct> messages) {
    messages_.clear();
    for (GameMessageStruct& message : messages) keep(std::move(message));
    setContainerOffset();
}

void ChatLayer::addChatMessage(GameMessageStruct message) {
    keep(std::move(message));
    // Updates the list only once for all messages that arrive in this frame.
    scheduleOnce(&ChatLayer::setContainerOffset, 0);
}

void ChatLayer::keep(GameMessageStruct message) {
    if (messages_.size() == kMostMessages) messages_.pop_front();
    message.content = cutToBubble(message.content);
    messages_.push_back({std::move(message)});
}

float ChatLayer::heightOf(Line& line) {
    if (line.rowHeight == 0) line.rowHeight = ChatRow::heightFor(line.message.content);
    return line.rowHeight;
}

// Shows the newest message. If the list does not fill the view, the messages start at the top.
void ChatLayer::setContainerOffset() {
    tableView_->reload();
    tableView_->showEnd();
}

Ref<ListRow> ChatLayer::makeRow(const Line& line) const {
    const bool isOwn = !controller().me().getMineInfo() || controller().me().isMe(line.message.sender);
    return create<ChatRow>(line.message, isOwn, Size{width(), line.rowHeight});
}

void ChatLayer::clearText() {
    editBox_->setString("");
    composedText_.clear();
}

void ChatLayer::closeKeyboard() {
    const bool enabled = editBox_->isEnabled();
    editBox_->setEnabled(false);
    editBox_->setEnabled(enabled);
}

void ChatLayer::returnPressed(EditBox&) {
    performOnMainThread([chat = Weak<ChatLayer>(this)] {
        if (!chat) return;
        chat->editBoxButtonSelector();
        chat->clearText();
    });
}

void ChatLayer::editBoxButtonSelector() {
    if (!controller().table().currentGame()) return;
    const std::string text = editBox_->string();
    clearText();
    if (GameHelper::getInstance()->checkIfStringEmptyOrWithOnlyWhiteSpace(text)) return;
    if (isPicking() && pdmLayer_->isAdding()) return pdmLayer_->addNewPDM(text);
    send(text);
    if (isPicking()) pdmLayer_->animateToShow(false);
}

void ChatLayer::send(const std::string& text) {
    const GameMessageStruct message{.sender = controller().me().myBareJid(), .content = cutToMessageLength(text)};
    keep(message);
    setContainerOffset();
    controller().chat().sendGameMessage(message.sender, message.content, controller().table().currentTableId());
}

void ChatLayer::showHidePdmLayerButtonCallBack() {
    if (pdmLayer_) {
        pdmLayer_->animateToShow(!isPicking());
    } else {
        addPdmLayer();
    }
    pdmChatToggleButton();
    enableChatEditBox(!isPicking());
}

void ChatLayer::addPdmLayer() {
    const float bottom = inputBar_->height();
    pdmLayer_ = PreDefinedMessagesLayer::createPreDefinedMessagesLayer({width(), height() - safeAreaTop() - bottom});
    pdmLayer_->setPDMCallback([this](const std::string& pdm) { compose(pdm); });
    pdmLayer_->setHiddenCallback([this] { pdmChatToggleButton(); });
    put(*this, pdmLayer_, {0, bottom}, kPickerZ);
}

void ChatLayer::compose(const std::string& pdm) {
    composedText_ = cutToMessageLength(composedText_ + " " + pdm);
    editBox_->setString(composedText_);
}

void ChatLayer::pdmChatToggleButton() {
    pdmButton_->setVisible(!isPicking());
    pdmCloseButton_->setVisible(isPicking());
}

void ChatLayer::updateAvatarForID(const std::string& playerId) {
    for (ChatRow* row : tableView_->rowsInView<ChatRow>()) row->refreshPictureOf(playerId);
}
