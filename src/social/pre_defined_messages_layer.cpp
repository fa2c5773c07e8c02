#include "social/pre_defined_messages_layer.h"

#include <cmath>

#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "controller/social/chat.h"
#include "social/chat_text.h"
#include "social/panel_look.h"

using namespace engine;

namespace {

constexpr float kTextPadding = 20;  // total space on both sides of the text
constexpr float kRowGap = 20;

Ref<QuobiLabel> makeText(const std::string& message, float fontSize, float lineWidth) {
    auto label = makeParagraph(message, fonts::kMedium, fontSize, {104, 48, 20}, lineWidth);
    label->setLineBreakWithoutSpace(true);
    return label;
}

}  // namespace

PreDefinedMessagesLayer::PreDefinedMessagesLayer(Size size) : messages_(controller().chat().getPdmList()) {
    const std::vector<std::string>& ofServer = controller().config().getPDMs();
    messages_.insert(messages_.end(), ofServer.begin(), ofServer.end());

    setContentSize(size);
    put(*this, create<ColorLayer>(palette::kDim, size));
    sidePanel_ = put(*this, create<ColorLayer>(Color{217, 78, 9}, Size{std::trunc(0.7f * width()), 0.9f * height()}));
    addTitle();
    addList(2 * addAddButton()->height());

    acceptTouchesOnPopUp();
    onBackKey(
        *this, [this] { backButton(); }, Keys::Kept);
    animateToShow(true);
}

void PreDefinedMessagesLayer::addTitle() {
    const auto bar = create<ColorLayer>(social_look::kYellow, Size{sidePanel_->width(), 0.1f * height()});
    put(*sidePanel_, bar, sidePanel_->at(0, 1));
    putInMiddle(*bar, makeLabel("BUILT IN MESSAGES", fonts::kMedium, 28, colors::red));
}

Ref<Node> PreDefinedMessagesLayer::addAddButton() {
    const auto button = makeButton(makeNineSlice("chat_addmessagebtn.png", {0.6f * sidePanel_->width(), 0}),
                                   [this] { addNewPdmButtonSelector(); });
    putOnFace(*button, makeLabel("ADD A MESSAGE", fonts::kMedium, 24, {112, 74, 7}));
    return putButton(*sidePanel_, button, {sidePanel_->width() / 2, button->height()});
}

void PreDefinedMessagesLayer::addList(float bottom) {
    const RowList::Rows rows{
        .count = [this] { return static_cast<int>(messages_.size()); },
        .height = [this](int index) { return makeMessageBox(messages_[index])->height() + kRowGap; },
        .make = [this](int index) { return makeRow(messages_[index]); },
        .touched = [this](int index) { choose(messages_[index]); }};
    const Size size{sidePanel_->width(), sidePanel_->height() - bottom};
    list_ = put(*sidePanel_, create<RowList>(size, rows), {0, bottom});
}

void PreDefinedMessagesLayer::acceptTouchesOnPopUp() {
    swallowTouches(*sidePanel_)->began = [this](Touch& touch) {
        if (sidePanel_->covers(touch.location())) return true;
        animateToShow(false);
        return false;
    };
}

Ref<Node> PreDefinedMessagesLayer::makeMessageBox(const std::string& message) const {
    const float boxWidth = 0.9f * sidePanel_->width();
    const auto text = makeText(message, 25, boxWidth - kTextPadding);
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
    if (show) return setContainerOffset();
    adding_ = false;
    controller().chat().enableChatEditBox(true);
    if (whenHidden_) whenHidden_();
}

// A long list opens at the end, where new messages are added.
void PreDefinedMessagesLayer::setContainerOffset() {
    list_->reload();
    if (isLongList()) list_->showEnd();
}

bool PreDefinedMessagesLayer::isLongList() const {
    float length = 0;
    for (const std::string& message : messages_) {
        length += makeText(message, 24, 0.55f * sidePanel_->width())->height() + kTextPadding;
        if (length >= sidePanel_->height() - 50) return true;
    }
    return false;
}

void PreDefinedMessagesLayer::choose(const std::string& message) {
    if (whenChosen_) whenChosen_(message);
    controller().chat().enableChatEditBox(true);
}

void PreDefinedMessagesLayer::addNewPdmButtonSelector() {
    adding_ = true;
    controller().chat().enableChatEditBox(true);
    controller().chat().openChatKeyBoard();
}

void PreDefinedMessagesLayer::addNewPDM(const std::string& text) {
    adding_ = false;
    controller().chat().enableChatEditBox(false);
    if (text.empty()) return;
    messages_.push_back(cutToMessageLength(text));
    controller().chat().addPdmToDb(messages_.back());
    list_->reload();
    list_->showEnd();
}

void PreDefinedMessagesLayer::backButton() {
    playTapSound();
    animateToShow(false);
}

void PreDefinedMessagesLayer::showCloseButton() {
    if (closeButton_) return;
    closeButton_ = putButton(*list_, makeButton("cross_btn.png", [this] { backButton(); }), list_->at(1, 1));
}
