/*
 * Builds one row for an online friend in its constructor and has no method that changes the row
 * later. Two rules from head_to_head choose what goes on the right side: a friend without a table
 * gets a badge, a friend at a table gets a join button, and penalty letters add the penalty word
 * and a watch button. The row keeps no data of its own, and taps go straight to the callbacks in
 * the button settings.
 */
#include "social/head_to_head_row.h"

#include "social/head_to_head_rules.h"
#include "social/panel_style.h"
#include "table/penalty_word.h"
#include "widgets/pictures/round_picture.h"
#include "widgets/players/penalty_word_colors.h"

using namespace engine;

namespace {

constexpr float kMargin = 10;
constexpr float kSmallButtonScale = 0.7f;

// Creates a button that contains the parts side by side and is wide enough for them.
Ref<MenuItem> makeButtonWithParts(const char* frame, const std::vector<Ref<Node>>& parts,
                                  std::function<void()> onTapped) {
    constexpr float kSideMargin = 18;
    constexpr float kGap = 6;
    // Starts with both side margins minus one gap, because the loop adds a gap after each part,
    // including the last. Parts of 40 and 60 give 30 + 46 + 66 = 142, which is 18 + 40 + 6 + 60 +
    // 18.
    float width = 2 * kSideMargin - kGap;
    for (const auto& part : parts) width += part->bounds().width + kGap;
    auto button = makeButton(makeNineSlice(frame, {width, makeSprite(frame)->height() + 5}), std::move(onTapped));
    float x = kSideMargin;
    for (const auto& part : parts) {
        putLeftAligned(*button, part, {x, kButtonFaceCenter * button->height()});
        x = part->bounds().right() + kGap;
    }
    return button;
}

}  // namespace

HeadToHeadRow::HeadToHeadRow(const HeadToHeadLayerInfoStruct& info, const ButtonSettings& buttonSettings) {
    setContentSize({social_style::kBoxWidth, kHeight});
    social_style::putRowBackground(*this);
    addPictureAndName(info);
    // canBeWatched requires a table, so the penalty word never appears together with the invite
    // badge.
    if (head_to_head::canBeWatched(info)) addPenaltyWord(info.worstString);
    if (head_to_head::isAtTable(info)) {
        addButtons(buttonSettings, head_to_head::canBeWatched(info));
    } else {
        addInviteBadge();
    }
}

void HeadToHeadRow::addPictureAndName(const HeadToHeadLayerInfoStruct& info) {
    const auto frame = makeSprite("player_gl.png");
    frame->setScale(0.6f);
    put(*this, frame, {0.4f * frame->width(), kHeight / 2});
    const auto picture = putInCenter(*frame, create<RoundPicture>(kPortraitRadius, kPortraitSize), -1);
    picture->showPlayer(info.playerId);
    picture->loadWithCrashLogMessage(info.pictureUrl, "HeadToHeadChallengeLayer::tableCellAtIndex");

    const float left = frame->x() + frame->width() / 2 - 10;
    putLeftAligned(*this, social_style::makeNameLabel(info.name, 10, 165, fonts::kBold, 25, palette::kInk), {left, 68});
    putLeftAligned(*this, makeLabel("LEVEL " + info.level, fonts::kBold, 16, palette::kInk), {left, 39});
}

void HeadToHeadRow::addInviteBadge() {
    const auto badge = makeNineSlice("green_btn.png", {0.2f * width(), 0});
    put(*this, badge, {width() - kMargin - badge->width() / 2, kHeight / 2});
    putCaption(*badge, makeLabel("INVITE", fonts::kBold, 20));
}

void HeadToHeadRow::addPenaltyWord(const std::string& penaltyLetters) {
    const auto holder = makeSprite("yarvel_placeholder.png");
    holder->setColor(penalty_word::kBackgroundColor);
    holder->setScale(0.5f);
    // With the anchor in the top right corner, the position given to put is that corner and not
    // the center.
    holder->setAnchor({1, 1});
    put(*this, holder, {width() - kMargin, kHeight - 15});

    const auto fill = putInCenter(*holder, create<ProgressNode>(makeSprite("yarvel_placeholder.png")));
    fill->setColor({255, 102, 102});
    fill->setPercentage(100 * head_to_head::penaltyWordProgress(penaltyLetters));

    for (std::size_t index = 0; index < kPenaltyWord.size(); ++index) {
        const auto letter = create<BitmapLabel>("fonts/ArialBlack.fnt", std::string(1, kPenaltyWord[index]));
        // The number of received letters counts, not their content: with two of them, the letters
        // at index 0 and 1 turn white.
        letter->setColor(index < penaltyLetters.size() ? colors::white : penalty_word::kUnearnedLetterColor);
        // Centers each letter in an equal share of the width. In a word of five letters, index 0
        // would be at 0.1 and index 2 at 0.5.
        const float xFraction = (static_cast<float>(index) + 0.5f) / kPenaltyWord.size();
        put(*holder, letter, holder->at(xFraction, 0.5f) - Vec2{0, letter->height() / 4});
    }
}

void HeadToHeadRow::addButtons(const ButtonSettings& buttonSettings, bool canWatch) {
    const auto menu = put(*this, makeListRowMenu());
    const auto bolt = makeSprite("yq_ui_top_energy.png");
    // The scale must be set before makeButtonWithParts measures the bolt with bounds().
    bolt->setScale(0.6f);
    const auto cost = makeLabel(std::to_string(buttonSettings.energyCost), fonts::kBold, 24);
    const auto join =
        makeButtonWithParts("green_btn.png", {cost, bolt, makeLabel("JOIN", fonts::kBold, 20)}, buttonSettings.onJoin);
    // A lone join button keeps its full size and is centered vertically. onWatch is not used in
    // this case.
    if (!canWatch) {
        put(*menu, join, {width() - kMargin - join->width() / 2, kHeight / 2});
        return;
    }

    const auto eye = makeSprite("watchingplayer_icon.png");
    const auto watch =
        makeButtonWithParts("red_btn.png", {eye, makeLabel("WATCH", fonts::kBold, 20)}, buttonSettings.onWatch);
    // Two buttons have to share the row with the penalty word, so both shrink. Scaling comes
    // first, because the placement below reads the reduced size from bounds().
    for (const auto& button : {join, watch}) button->setScale(kSmallButtonScale);
    put(*menu, join, {width() - kMargin - join->bounds().width / 2, join->height() / 2});
    putBeside(*join, watch, Side::Left, kMargin);
}
