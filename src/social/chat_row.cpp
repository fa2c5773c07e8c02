/*
 * Measures and draws the rows of the chat. The row height and the bubble both come from
 * makeMessageLabel(), so the space that the list reserves matches the line breaks that are drawn.
 * Changes to the font or the line width belong in that function.
 */
#include "social/chat_row.h"

#include <cmath>

#include "platform/log.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kMaxLineWidth = 427.5f;
constexpr float kOneLineRowHeight = 95;
constexpr Size kMinBubbleSize{120, 80};
constexpr Size kPadding{36, 24};  // total space on both sides of the text
constexpr float kPictureSize = 70;
constexpr float kPictureInset = 60;  // from the edge of the row to the center of the picture
constexpr float kBubbleGap = 56;     // from the center of the picture to the bubble

Ref<QuobiLabel> makeMessageLabel(const std::string& text) {
    auto label = makeParagraph(text, fonts::kBold, 25, palette::kInk, kMaxLineWidth, Align::Left);
    // Lets a long word without spaces break, so that it stays within the maximum width.
    label->setLineBreakWithoutSpace(true);
    return label;
}

Ref<NineSlice> makeBubble(const std::string& text, bool isOwn) {
    const auto label = makeMessageLabel(text);
    // A label of 50 x 30 would give 86 x 54, so the minimum of 120 x 80 applies. A label of 400 x
    // 60 gives 436 x 84.
    const Size size{std::max(label->width() + kPadding.width, kMinBubbleSize.width),
                    std::max(label->height() + kPadding.height, kMinBubbleSize.height)};
    auto bubble = makeNineSlice(isOwn ? "chat_ybubble.png" : "chat_wbubble.png", size);
    put(*bubble, label, bubble->at(0.5f, 0.5f) + Vec2{0, 2});

    const auto arrow = makeSprite(isOwn ? "chat_yarrow.png" : "chat_warrow.png");
    // Moves the arrow outside the bubble, except for an overlap of 2 units that avoids a gap. An
    // arrow 20 wide has its center 8 units beyond the edge.
    const float arrowOffset = arrow->width() / 2 - 2;
    arrow->setFlippedX(!isOwn);
    put(*bubble, arrow, {isOwn ? size.width + arrowOffset : -arrowOffset, size.height / 2});
    return bubble;
}

}  // namespace

float ChatRow::rowHeightFor(const std::string& text) {
    const auto label = makeMessageLabel(text);
    // A label 100.6 high gives a row of 140. Its bubble is 124.6 high, which leaves about 15 units
    // between messages, as with a single line.
    return label->lineCount() <= 1 ? kOneLineRowHeight : std::trunc(label->height()) + 40;
}

ChatRow::ChatRow(const GameMessageStruct& message, bool isOwn, Size size) : senderId_(message.sender) {
    const auto bubble = makeBubble(message.content, isOwn);
    // In a row 720 wide, the player's own picture is centered at x = 660. A bubble 200 wide is
    // then centered at 660 - 156 = 504.
    const Vec2 pictureCenter{isOwn ? size.width - kPictureInset : kPictureInset, bubble->height() / 2};
    const float bubbleDistance = kBubbleGap + bubble->width() / 2;
    put(*this, bubble, pictureCenter + Vec2{isOwn ? -bubbleDistance : bubbleDistance, 0});
    senderPicture_ = put(*this, create<RoundPicture>(kPictureSize / 2, kPictureSize), pictureCenter);
    fitInto(*put(*this, makeSprite("chat_playerborder.png"), pictureCenter), {73.5f, 73.5f});
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "TAG", "playerpic sender id in !cell %s", senderId_.c_str());
    showSenderPicture();
}

void ChatRow::showSenderPicture() {
    senderPicture_->showPlayer(senderId_);
    // Falls back to the default icon if showPlayer() has not set a picture.
    if (!senderPicture_->picture()) senderPicture_->show(Sprite::fromFile("playericon.png"));
}

void ChatRow::updatePictureOf(const std::string& playerId) {
    if (playerId != senderId_) return;
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "TAG", "playerpic sender id in else %s", senderId_.c_str());
    showSenderPicture();
}
