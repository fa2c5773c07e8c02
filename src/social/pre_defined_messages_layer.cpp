/*
 * Shows the ready-made chat messages in a side panel, where the player can choose one to send or
 * start to add another. The chat's own messages come first, followed by those from the server
 * configuration. The panel does not take the text itself: it opens the chat keyboard, and the
 * finished text comes back through addNewPDM(). While that is going on, isAddingMessage_ is set;
 * choosing a message or hiding the panel resets it.
 */
#include "social/pre_defined_messages_layer.h"

#include <cmath>

#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "controller/social/chat.h"
#include "social/chat_text.h"
#include "social/panel_style.h"

using namespace engine;

namespace {

constexpr float kTextPadding = 20;  // total space on both sides of the text
constexpr float kRowGap = 20;

Ref<QuobiLabel> makeMessageLabel(const std::string& message, float fontSize, float lineWidth) {
    auto label = makeParagraph(message, fonts::kMedium, fontSize, {104, 48, 20}, lineWidth);
    // Lets a long word without spaces wrap too, so that it does not run out of its box.
    label->setLineBreakWithoutSpace(true);
    return label;
}

}  // namespace

PreDefinedMessagesLayer::PreDefinedMessagesLayer(Size size) : predefinedMessages_(controller().chat().getPdmList()) {
    const std::vector<std::string>& serverMessages = controller().config().getPDMs();
    predefinedMessages_.insert(predefinedMessages_.end(), serverMessages.begin(), serverMessages.end());

    setContentSize(size);
    put(*this, create<ColorLayer>(palette::kDimOverlay, size));
    sidePanel_ = put(*this, create<ColorLayer>(Color{217, 78, 9}, Size{std::trunc(0.7f * width()), 0.9f * height()}));
    addTitle();
    // The button has to exist first, because its height sets the lower end of the list. A button
    // 60 high is centered at 60 and ends at 90, and the list starts at 120, which leaves a gap of
    // 30.
    addMessageList(2 * addButtonForNewMessage()->height());

    acceptTouchesOnPopUp();
    addBackKeyListener(
        *this, [this] { backButton(); }, KeyPropagation::Stop);
    // This comes last, because showing the panel reloads messageList_.
    animateToShow(true);
}

void PreDefinedMessagesLayer::addTitle() {
    const auto bar = create<ColorLayer>(social_style::kYellow, Size{sidePanel_->width(), 0.1f * height()});
    put(*sidePanel_, bar, sidePanel_->at(0, 1));
    putInCenter(*bar, makeLabel("BUILT IN MESSAGES", fonts::kMedium, 28, colors::red));
}

Ref<Node> PreDefinedMessagesLayer::addButtonForNewMessage() {
    const auto button = makeButton(makeNineSlice("chat_addmessagebtn.png", {0.6f * sidePanel_->width(), 0}),
                                   [this] { addNewPdmButtonSelector(); });
    putCaption(*button, makeLabel("ADD A MESSAGE", fonts::kMedium, 24, {112, 74, 7}));
    return putButton(*sidePanel_, button, {sidePanel_->width() / 2, button->height()});
}

void PreDefinedMessagesLayer::addMessageList(float bottom) {
    // The height of a row is found by building its message box and measuring it. makeRow() uses
    // the same makeMessageBox(), so both agree. A box 60 high gives a row of 80, with the box at
    // the bottom and the gap of 20 above it.
    const RowList::Callbacks callbacks{
        .rowCount = [this] { return static_cast<int>(predefinedMessages_.size()); },
        .rowHeight = [this](int index) { return makeMessageBox(predefinedMessages_[index])->height() + kRowGap; },
        .makeRow = [this](int index) { return makeRow(predefinedMessages_[index]); },
        .onRowTapped = [this](int index) { chooseMessage(predefinedMessages_[index]); }};
    const Size size{sidePanel_->width(), sidePanel_->height() - bottom};
    messageList_ = put(*sidePanel_, create<RowList>(size, callbacks), {0, bottom});
}

void PreDefinedMessagesLayer::acceptTouchesOnPopUp() {
    // A touch on the side panel is accepted, while one on the dimmed area around it hides the
    // whole layer.
    swallowTouches(*sidePanel_)->began = [this](Touch& touch) {
        if (sidePanel_->containsPoint(touch.location())) return true;
        animateToShow(false);
        return false;
    };
}

Ref<Node> PreDefinedMessagesLayer::makeMessageBox(const std::string& message) const {
    const float boxWidth = 0.9f * sidePanel_->width();
    // The text wraps 20 before the width of the box, which leaves 10 on each side. The height
    // follows from the wrapped text: 61.4 is cut to 61 and gives a box of 81.
    const auto text = makeMessageLabel(message, 25, boxWidth - kTextPadding);
    const auto box = makeNineSlice("chat_pdmbox.png", {boxWidth, std::trunc(text->height()) + kTextPadding});
    put(*box, text, box->at(0.5f, 0.5f) + Vec2{0, 2});
    return box;
}

Ref<ListRow> PreDefinedMessagesLayer::makeRow(const std::string& message) const {
    const auto row = create<CustomTableViewCell>();
    const auto box = makeMessageBox(message);
    put(*row, box, {sidePanel_->width() / 2, box->height() / 2});
    return row;
}

void PreDefinedMessagesLayer::animateToShow(bool show) {
    setVisible(show);
    // The rest of the method is only for hiding: it ends the adding of a message and gives the
    // chat its edit box back before the callback runs.
    if (show) return setContainerOffset();
    isAddingMessage_ = false;
    controller().chat().enableChatEditBox(true);
    if (onHidden_) onHidden_();
}

// A long list opens at the end, where new messages are added.
void PreDefinedMessagesLayer::setContainerOffset() {
    // The rows are reloaded first, so that the scrolling below works with the current messages.
    messageList_->reloadFromTop();
    if (isListTallerThanPanel()) messageList_->scrollToEnd();
}

bool PreDefinedMessagesLayer::isListTallerThanPanel() const {
    float length = 0;
    for (const std::string& message : predefinedMessages_) {
        length += makeMessageLabel(message, 24, 0.55f * sidePanel_->width())->height() + kTextPadding;
        // Stops measuring as soon as the answer is known. With a panel 800 high, the limit is 750.
        if (length >= sidePanel_->height() - 50) return true;
    }
    return false;
}

void PreDefinedMessagesLayer::chooseMessage(const std::string& message) {
    isAddingMessage_ = false;  // The message is already in the list, so the player wants to send it.
    if (onMessageChosen_) onMessageChosen_(message);
    controller().chat().enableChatEditBox(true);
}

void PreDefinedMessagesLayer::addNewPdmButtonSelector() {
    // Set before the keyboard opens, so that the text typed next counts as a new message for the
    // list.
    isAddingMessage_ = true;
    controller().chat().enableChatEditBox(true);
    controller().chat().openChatKeyBoard();
}

void PreDefinedMessagesLayer::addNewPDM(const std::string& text) {
    // Adding ends here even if the text is empty, in which case the list stays as it is.
    isAddingMessage_ = false;
    controller().chat().enableChatEditBox(false);
    if (text.empty()) return;
    predefinedMessages_.push_back(truncateMessage(text));
    // Saves the truncated text, so that the database and the list hold the same message.
    controller().chat().addPdmToDb(predefinedMessages_.back());
    // The new row exists only after the reload, so scrolling to it has to come second.
    messageList_->reloadFromTop();
    messageList_->scrollToEnd();
}

void PreDefinedMessagesLayer::backButton() {
    playTapSound();
    animateToShow(false);
}

void PreDefinedMessagesLayer::showCloseButton() {
    // A second call keeps the existing button instead of stacking another on top of it.
    if (closeButton_) return;
    closeButton_ =
        putButton(*messageList_, makeButton("cross_btn.png", [this] { backButton(); }), messageList_->at(1, 1));
}
