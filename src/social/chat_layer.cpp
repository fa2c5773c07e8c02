/*
 * Keeps the messages in a deque that the list reads through callbacks, so the rows follow the
 * deque after a reload. Received and sent messages both pass through appendMessage(), which limits
 * their number and length, and setContainerOffset() then reloads the list. Text leaves through
 * editBoxButtonSelector(), which gives it to the open picker as a new predefined message or sends
 * it to the table. The picker's choices collect in draftText_, which the edit box displays until
 * clearText() empties both.
 */
#include "social/chat_layer.h"

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/social/chat.h"
#include "platform/text/name_in_sentence.h"
#include "social/chat_row.h"
#include "social/chat_text.h"
#include "social/panel_style.h"
#include "table/yarvel_game.h"

using namespace engine;

namespace {

constexpr std::size_t kMaxMessages = 100;
// Limits only the typing. Before a message is sent, truncateMessage() applies its own limit of 78.
constexpr int kMaxTypedCharacters = 80;
constexpr int kMaxTitleLength = 60;
constexpr float kGapAboveInput = 50;

// The input bar is in front of the message picker. Otherwise the picker would receive a touch on the bar's buttons
// first, and close.
constexpr int kPickerZ = 1099;
constexpr int kInputBarZ = kPickerZ + 1;

}  // namespace

ChatLayer::ChatLayer()
    : SlidePanelOf({.motion = Motion::None,
                    .closeTrigger = CloseTrigger::TouchOutside,
                    .playsShowSound = false,
                    .playsHideSound = false,
                    .dimOpacity = 200}) {
    setBox(put(*this, create<Layer>()), 0);
    addHeader();
    addInputBar();
    // Must come after the header and the input bar, because the list fills the space between them.
    addMessageList();
}

void ChatLayer::addHeader() {
    const Size size{width(), 0.0625f * height()};
    // The bar takes a sixteenth of the height, below the safe area. With a height of 1280 and an
    // inset of 40, it is 80 high and starts at y = 1160.
    headerBar_ =
        put(*this, create<ColorLayer>(social_style::kYellow, size), {0, height() - safeAreaTopInset() - size.height});
    showCloseButton();
}

// Updates the title each time the panel opens, because the admin may have renamed the party.
void ChatLayer::updateTitle() {
    // Each opening creates a new label, so the old one has to go first or the two would overlap.
    if (titleLabel_) titleLabel_->removeFromParent();
    const YarvelGame* game = controller().table().currentGame();
    const std::string title =
        game && !game->getPartyName().empty() ? quobi::nameInSentence(game->getPartyName()) + "'s Party" : "PARTY";
    // The centered title leaves 85 units free on each side of the bar.
    titleLabel_ = putInCenter(*headerBar_, social_style::makeNameLabel(title, kMaxTitleLength, width() - 170,
                                                                       fonts::kBold, 35, palette::kInk));
}

void ChatLayer::showCloseButton() {
    const auto close = makeButton("gp_crossbtn.png", [this] { backButton(); });
    putButton(*headerBar_, close, {width() - close->width(), headerBar_->height() / 2});
}

void ChatLayer::addInputBar() {
    inputBar_ = put(*this, create<ColorLayer>(social_style::kYellow, Size{width(), 0.1f * height()}), {}, kInputBarZ);
    const float middle = inputBar_->height() / 2;

    openPickerButton_ = makeButton("chat_addpdm.png", [this] { showHidePdmLayerButtonCallBack(); });
    closePickerButton_ = makeButton("chat_pdmcrossbtn.png", [this] { showHidePdmLayerButtonCallBack(); });
    // Both buttons share one place and one callback. pdmChatToggleButton() makes just one of them
    // visible.
    for (const auto& button : {openPickerButton_, closePickerButton_}) {
        putButton(*inputBar_, button, {0.025f * width() + openPickerButton_->width() / 2, middle});
    }

    // The edit box is placed to the right of the picker button, so that button must exist already.
    addMessageEditBox();

    const auto sendButton =
        makeButton(makeNineSlice("chat_sendbtn.png", {0.2f * width(), 0}), [this] { editBoxButtonSelector(); });
    putCaption(*sendButton, makeLabel("SEND", fonts::kMedium, 24));
    putButton(*inputBar_, sendButton, {width() - sendButton->width() / 2 - 15, middle});
}

void ChatLayer::addMessageEditBox() {
    const auto background = makeNineSlice("chat_inputbox.png");
    messageEditBox_ = create<EditBox>(Size{0.6f * width(), background->height()}, background);
    messageEditBox_->setFont(fonts::kMedium, 22);
    messageEditBox_->setPlaceholder("     Say Something .. ");
    messageEditBox_->setPlaceholderColor(colors::white);
    messageEditBox_->setMaxLength(kMaxTypedCharacters);
    messageEditBox_->setReturnKey(EditBox::ReturnKey::Send);
    messageEditBox_->setInitialCapitals(true);
    messageEditBox_->setDelegate(this);
    putLeftAligned(*inputBar_, messageEditBox_, {openPickerButton_->bounds().right() + 15, inputBar_->height() / 2});
}

void ChatLayer::addMessageList() {
    const float bottom = inputBar_->height() + kGapAboveInput;
    // The callbacks look up entries by index at the time of the call. After a change to
    // messageEntries_, the list needs a reload, because removing the oldest message shifts every
    // index.
    const RowList::Callbacks callbacks{.rowCount = [this] { return static_cast<int>(messageEntries_.size()); },
                                       .rowHeight = [this](int index) { return rowHeightOf(messageEntries_[index]); },
                                       .makeRow = [this](int index) { return makeRow(messageEntries_[index]); }};
    // With a height of 1280 and a header at y = 1160, the list starts at 128 + 50 = 178 and is 982
    // high.
    messageList_ = put(*this, create<RowList>(Size{width(), headerBar_->y() - bottom}, callbacks), {0, bottom});
}

void ChatLayer::onShow(bool /*isReopened*/) {
    updateTitle();
    controller().chat().turnChatExcalmationOff();
    setContainerOffset();
    pdmChatToggleButton();
}

// Text that is still in the edit box is handled as if the player had tapped SEND, provided that
// there is a current game.
void ChatLayer::onHide() {
    closeKeyboard();
    editBoxButtonSelector();
}

void ChatLayer::setList(std::vector<GameMessageStruct> messages) {
    messageEntries_.clear();
    // Adding the messages one by one applies the limit. Of 130 messages, the first 30 are dropped
    // again.
    for (GameMessageStruct& message : messages) appendMessage(std::move(message));
    setContainerOffset();
}

void ChatLayer::addChatMessage(GameMessageStruct message) {
    appendMessage(std::move(message));
    // Updates the list only once for all messages that arrive in this frame.
    scheduleOnce(&ChatLayer::setContainerOffset, 0);
}

void ChatLayer::appendMessage(GameMessageStruct message) {
    if (messageEntries_.size() == kMaxMessages) messageEntries_.pop_front();
    // Shortens the text before it is stored, so that the height calculation and the bubble use the
    // same text.
    message.content = truncateForChatBubble(message.content);
    messageEntries_.push_back({std::move(message)});
}

// Calculates the height once per message, because measuring means building a label. ChatRow never
// returns 0, so 0 can stand for "not calculated yet".
float ChatLayer::rowHeightOf(MessageEntry& entry) {
    if (entry.rowHeight == 0) entry.rowHeight = ChatRow::rowHeightFor(entry.message.content);
    return entry.rowHeight;
}

// Reloads the list and shows the newest message. If the list does not fill the view, the messages start at the top.
void ChatLayer::setContainerOffset() {
    messageList_->reloadFromTop();
    messageList_->scrollToEnd();
}

// Relies on rowHeightOf() having filled in entry.rowHeight. The list must therefore ask for a
// row's height before it asks for the row.
Ref<ListRow> ChatLayer::makeRow(const MessageEntry& entry) const {
    const bool isOwn = !controller().me().getMineInfo() || controller().me().isMe(entry.message.sender);
    return create<ChatRow>(entry.message, isOwn, Size{width(), entry.rowHeight});
}

// Clears the draft along with the box. Otherwise the next predefined message would be added to
// text that was already sent.
void ChatLayer::clearText() {
    messageEditBox_->setString("");
    draftText_.clear();
}

// Disabling the edit box closes the keyboard. The previous state is restored afterwards, because
// the box may have been disabled already while the picker is open.
void ChatLayer::closeKeyboard() {
    const bool enabled = messageEditBox_->isEnabled();
    messageEditBox_->setEnabled(false);
    messageEditBox_->setEnabled(enabled);
}

void ChatLayer::onReturnPressed(EditBox&) {
    // The panel may be gone when the task runs, so the task holds only a weak reference. It calls
    // clearText() itself, because editBoxButtonSelector() leaves the text in place if there is no
    // current game.
    performOnMainThread([chat = Weak<ChatLayer>(this)] {
        if (!chat) return;
        chat->editBoxButtonSelector();
        chat->clearText();
    });
}

void ChatLayer::editBoxButtonSelector() {
    if (!controller().table().currentGame()) return;
    const std::string text = messageEditBox_->string();
    // Clears the box after its text has been copied and before the checks below, so text of only
    // white space disappears too.
    clearText();
    if (GameHelper::getInstance()->checkIfStringEmptyOrWithOnlyWhiteSpace(text)) return;
    // While the picker is adding a message, the text becomes a predefined message and is not sent
    // to the table.
    if (isMessagePickerOpen() && messagePicker_->isAddingMessage()) return messagePicker_->addNewPDM(text);
    send(text);
    if (isMessagePickerOpen()) messagePicker_->animateToShow(false);
}

void ChatLayer::send(const std::string& text) {
    const GameMessageStruct message{.sender = controller().me().myBareJid(), .content = truncateMessage(text)};
    // Shows the player's own message at once. appendMessage() changes only its copy, so line
    // breaks that it replaces for display remain in the message that is sent.
    appendMessage(message);
    setContainerOffset();
    controller().chat().sendGameMessage(message.sender, message.content, controller().table().currentTableId());
}

void ChatLayer::showHidePdmLayerButtonCallBack() {
    // The first tap creates the picker, and later taps show or hide it.
    if (messagePicker_) {
        messagePicker_->animateToShow(!isMessagePickerOpen());
    } else {
        addMessagePicker();
    }
    pdmChatToggleButton();
    enableChatEditBox(!isMessagePickerOpen());
}

void ChatLayer::addMessagePicker() {
    const float bottom = inputBar_->height();
    messagePicker_ =
        PreDefinedMessagesLayer::createPreDefinedMessagesLayer({width(), height() - safeAreaTopInset() - bottom});
    messagePicker_->setPDMCallback([this](const std::string& pdm) { appendToDraft(pdm); });
    // Updates the buttons when the picker has hidden itself, for example after a message was sent.
    messagePicker_->setHiddenCallback([this] { pdmChatToggleButton(); });
    put(*this, messagePicker_, {0, bottom}, kPickerZ);
}

void ChatLayer::appendToDraft(const std::string& predefinedMessage) {
    // Joins the choices with spaces and shortens the whole draft, not each choice. The draft then
    // replaces the content of the edit box.
    draftText_ = truncateMessage(draftText_ + " " + predefinedMessage);
    messageEditBox_->setString(draftText_);
}

void ChatLayer::pdmChatToggleButton() {
    openPickerButton_->setVisible(!isMessagePickerOpen());
    closePickerButton_->setVisible(isMessagePickerOpen());
}

void ChatLayer::updateAvatarForID(const std::string& playerId) {
    // Rows outside the view need no update, because a row looks up its picture when it is created.
    for (ChatRow* row : messageList_->visibleRows<ChatRow>()) row->updatePictureOf(playerId);
}
