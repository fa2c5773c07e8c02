#include "social/chat_row.h"

#include <cmath>

#include "platform/log.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kLineWidth = 427.5f;
constexpr float kOneLineRow = 95;
constexpr Size kSmallestBubble{120, 80};
constexpr Size kPadding{36, 24};  // total space on both sides of the text
constexpr float kPictureSide = 70;
constexpr float kPictureInset = 60;  // from the edge of the row to the center of the picture
constexpr float kBubbleGap = 56;     // from the center of the picture to the bubble

Ref<QuobiLabel> makeText(const std::string& text) {
    auto label = makeParagraph(text, fonts::kBold, 25, palette::kInk, kLineWidth, Align::Left);
    label->setLineBreakWithoutSpace(true);
    return label;
}

Ref<NineSlice> makeBubble(const std::string& text, bool isOwn) {
    const auto label = makeText(text);
    const Size size{std::max(label->width() + kPadding.width, kSmallestBubble.width),
                    std::max(label->height() + kPadding.height, kSmallestBubble.height)};
    auto bubble = makeNineSlice(isOwn ? "chat_ybubble.png" : "chat_wbubble.png", size);
    put(*bubble, label, bubble->at(0.5f, 0.5f) + Vec2{0, 2});

    const auto arrow = makeSprite(isOwn ? "chat_yarrow.png" : "chat_warrow.png");
    const float stickingOut = arrow->width() / 2 - 2;
    arrow->setFlippedX(!isOwn);
    put(*bubble, arrow, {isOwn ? size.width + stickingOut : -stickingOut, size.height / 2});
    return bubble;
}

}  // namespace

float ChatRow::heightFor(const std::string& text) {
    const auto label = makeText(text);
    return label->lineCount() <= 1 ? kOneLineRow : std::trunc(label->height()) + 40;
}

ChatRow::ChatRow(const GameMessageStruct& message, bool isOwn, Size size) : sender_(message.sender) {
    const auto bubble = makeBubble(message.content, isOwn);
    const Vec2 face{isOwn ? size.width - kPictureInset : kPictureInset, bubble->height() / 2};
    const float toBubble = kBubbleGap + bubble->width() / 2;
    put(*this, bubble, face + Vec2{isOwn ? -toBubble : toBubble, 0});
    picture_ = put(*this, create<RoundPicture>(kPictureSide / 2, kPictureSide), face);
    fitInto(*put(*this, makeSprite("chat_playerborder.png"), face), {73.5f, 73.5f});
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "TAG", "playerpic sender id in !cell %s", sender_.c_str());
    showSender();
}

void ChatRow::showSender() {
    picture_->showPlayer(sender_);
    if (!picture_->picture()) picture_->show(Sprite::fromFile("playericon.png"));
}

void ChatRow::refreshPictureOf(const std::string& playerId) {
    if (playerId != sender_) return;
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "TAG", "playerpic sender id in else %s", sender_.c_str());
    showSender();
}
