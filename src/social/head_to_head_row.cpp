#include "social/head_to_head_row.h"

#include "social/head_to_head_rules.h"
#include "social/panel_look.h"
#include "table/penalty_word.h"
#include "widgets/pictures/round_picture.h"
#include "widgets/players/penalty_word_look.h"

using namespace engine;

namespace {

constexpr float kMargin = 10;
constexpr float kSmallButtonScale = 0.8f;

// Creates a button that contains the parts side by side. The button is as wide as all parts together.
Ref<MenuItem> makeButtonOf(const char* frame, const std::vector<Ref<Node>>& parts, std::function<void()> whenTapped) {
    constexpr float kSide = 18;
    constexpr float kGap = 6;
    float width = 2 * kSide - kGap;
    for (const auto& part : parts) width += part->bounds().width + kGap;
    auto button = makeButton(makeNineSlice(frame, {width, makeSprite(frame)->height() + 5}), std::move(whenTapped));
    float x = kSide;
    for (const auto& part : parts) {
        putFromLeft(*button, part, {x, kFaceMiddle * button->height()});
        x = part->bounds().right() + kGap;
    }
    return button;
}

}  // namespace

HeadToHeadRow::HeadToHeadRow(const HeadToHeadLayerInfoStruct& info, const Buttons& buttons) {
    setContentSize({social_look::kBoxWidth, kHeight});
    social_look::putRowGround(*this);
    addFriend(info);
    if (head_to_head::canBeWatched(info)) addPenaltyWord(info.worstString);
    if (head_to_head::isSeated(info)) {
        addButtons(buttons, head_to_head::canBeWatched(info));
    } else {
        addInviteBadge();
    }
}

void HeadToHeadRow::addFriend(const HeadToHeadLayerInfoStruct& info) {
    const auto frame = makeSprite("player_gl.png");
    frame->setScale(0.6f);
    put(*this, frame, {0.4f * frame->width(), kHeight / 2});
    const auto picture = putInMiddle(*frame, create<RoundPicture>(kPortraitRadius, kPortraitBox), -1);
    picture->showPlayer(info.playerId);
    picture->fetch(info.pictureUrl, "HeadToHeadChallengeLayer::tableCellAtIndex");

    const float left = frame->x() + frame->width() / 2 - 10;
    putFromLeft(*this, social_look::makeName(info.name, 10, 165, fonts::kBold, 25, palette::kInk), {left, 68});
    putFromLeft(*this, makeLabel("LEVEL " + info.level, fonts::kBold, 16, palette::kInk), {left, 39});
}

void HeadToHeadRow::addInviteBadge() {
    const auto badge = makeNineSlice("green_btn.png", {0.2f * width(), 0});
    put(*this, badge, {width() - kMargin - badge->width() / 2, kHeight / 2});
    putOnFace(*badge, makeLabel("INVITE", fonts::kBold, 20));
}

void HeadToHeadRow::addPenaltyWord(const std::string& worstString) {
    const auto holder = makeSprite("yarvel_placeholder.png");
    holder->setColor(penalty_word::kGround);
    holder->setScale(0.5f);
    holder->setAnchor({1, 1});
    put(*this, holder, {width() - kMargin, kHeight - 12});

    const auto fill = putInMiddle(*holder, create<ProgressNode>(makeSprite("yarvel_placeholder.png")));
    fill->setColor({255, 102, 102});
    fill->setPercentage(100 * head_to_head::filledShare(worstString));

    for (std::size_t place = 0; place < kPenaltyWord.size(); ++place) {
        const auto letter = create<BitmapLabel>("fonts/ArialBlack.fnt", std::string(1, kPenaltyWord[place]));
        letter->setColor(place < worstString.size() ? colors::white : penalty_word::kUnearned);
        const float across = (static_cast<float>(place) + 0.5f) / kPenaltyWord.size();
        put(*holder, letter, holder->at(across, 0.5f) - Vec2{0, letter->height() / 4});
    }
}

void HeadToHeadRow::addButtons(const Buttons& buttons, bool canWatch) {
    const auto menu = put(*this, makeRowMenu());
    const auto bolt = makeSprite("yq_ui_top_energy.png");
    bolt->setScale(0.6f);
    const auto cost = makeLabel(std::to_string(buttons.energyToJoin), fonts::kBold, 24);
    const auto join = makeButtonOf("green_btn.png", {cost, bolt, makeLabel("JOIN", fonts::kBold, 20)}, buttons.join);
    if (!canWatch) {
        put(*menu, join, {width() - kMargin - join->width() / 2, kHeight / 2});
        return;
    }

    const auto eye = makeSprite("watchingplayer_icon.png");
    const auto watch = makeButtonOf("red_btn.png", {eye, makeLabel("WATCH", fonts::kBold, 20)}, buttons.watch);
    for (const auto& button : {join, watch}) button->setScale(kSmallButtonScale);
    put(*menu, join, {width() - kMargin - join->bounds().width / 2, join->height() / 2});
    putBeside(*join, watch, Side::Left, kMargin);
}
