/*
 * Builds one row of the achievement list: picture on the left, texts in the middle, state icon or
 * claim button on the right. The state derived from the `lock` text steers the colors, the number
 * of text lines and whether there is a button to claim. The constructor lays out the whole row
 * from the achievement's data, and nothing here updates a finished row.
 */
#include "dialogs/lists/achievement_item.h"

#include "platform/device/game_helper.h"
#include "protocol/account/achievements.h"
#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

namespace {

constexpr float kSeparatorHeight = 0.02f * AchievementItem::kSize.height;
// The middle of the area above the separator: for a row 100 high the separator takes 2, so the
// center is at 51.
constexpr float kCenterY = (AchievementItem::kSize.height + kSeparatorHeight) / 2;
constexpr float kTextX = 128;
constexpr float kTextWidth = 284;
constexpr float kStateX = AchievementItem::kSize.width - 76;

struct Colors {
    Color background;
    Color title;
    Color text;
};

Colors colorsOf(AchievementState state) {
    if (state == AchievementState::Locked) return {{229, 82, 2, 130}, {240, 160, 85}, {240, 160, 85}};
    // Unlocked and claimed rows share their text colors and differ in the background.
    const Color background = state == AchievementState::Unlocked ? Color{126, 53, 13, 130} : Color{255, 144, 0, 90};
    return {background, {255, 225, 0}, {238, 239, 85}};
}

}  // namespace

AchievementState achievementStateOf(const AchievementsInfoStruct& achievement) {
    if (achievement.lock == "unlocked") return AchievementState::Unlocked;
    // Any text other than "unlocked" and "claimed" counts as locked, also an empty one, so such a
    // row offers no button.
    return achievement.lock == "claimed" ? AchievementState::Claimed : AchievementState::Locked;
}

AchievementItem::AchievementItem(const AchievementsInfoStruct& achievement, PictureDownloads& downloads,
                                 ClaimHandler onClaim) {
    const Color background = colorsOf(achievementStateOf(achievement)).background;
    put(*this, create<ColorLayer>(background, Size{kSize.width, kSize.height - kSeparatorHeight}),
        {0, kSeparatorHeight});
    put(*this, create<ColorLayer>(Color{238, 118, 36, 72}, Size{kSize.width, kSeparatorHeight}));
    addPicture(achievement.url, downloads);
    addTexts(achievement);
    addStateIconOrClaimButton(achievement, std::move(onClaim));
}

void AchievementItem::addPicture(const std::string& url, PictureDownloads& downloads) {
    const auto frame = put(*this, makeSprite("playersearching.png"), {65, kCenterY});
    frame->setScale(0.75f);
    const auto picture = putInCenter(*frame, create<RoundPicture>(60, 120));
    // Stands in until the download replaces it.
    picture->show(makeSprite("player.png"));
    const auto onLoaded = [picture](Ref<Texture> texture) { picture->show(Sprite::fromTexture(std::move(texture))); };
    downloads.load(url, onLoaded, lifetimes::kHalfYear);
}

void AchievementItem::addTexts(const AchievementsInfoStruct& achievement) {
    const AchievementState state = achievementStateOf(achievement);
    const Colors colors = colorsOf(state);
    const auto name = makeParagraph("", fonts::kBold, 20, colors.text, 0, Align::Left);
    setFittedText(*name, achievement.name, 20, {kTextWidth, 60});
    // The name is placed first because the title above it and the reward below it take their
    // positions from its bounds. A claimed row has no reward line, so its texts sit 14 lower.
    putLeftAligned(*this, name, {kTextX, kCenterY - (state == AchievementState::Claimed ? 16 : 2)});

    const auto title = makeLabel(achievement.title, fonts::kBold, 25, colors.title);
    shrinkToWidth(*title, kTextWidth);
    putLeftAligned(*this, title, {kTextX, name->bounds().top() + 17});
    if (state == AchievementState::Claimed) return;

    const auto coin = putLeftAligned(*this, makeSprite("coins.png"), {kTextX, name->bounds().y - 15});
    coin->setScale(0.4f);
    const std::string money = GameHelper::getInstance()->getTrimmedStringWithRange(achievement.money, 130);
    const auto reward = makeLabel(money, fonts::kBold, 20, colors.text);
    // The coin's bounds are read after setScale, so its shown width is subtracted: a coin 40 wide
    // on screen leaves 284 - 40 = 244.
    shrinkToWidth(*reward, kTextWidth - coin->bounds().width);
    putBeside(*coin, reward, Side::Right, 6);
}

void AchievementItem::addStateIconOrClaimButton(const AchievementsInfoStruct& achievement, ClaimHandler onClaim) {
    const AchievementState state = achievementStateOf(achievement);
    if (state != AchievementState::Unlocked) {
        put(*this, makeSprite(state == AchievementState::Claimed ? "check.png" : "lockicon.png"), {kStateX, kCenterY});
        return;
    }
    // The id is copied into the handler, because `achievement` may be gone by the time of the tap.
    const auto button =
        makeButton("claimbtn.png", [onClaim = std::move(onClaim), id = achievement.id] { onClaim(id); });
    putCaption(*button, makeLabel("CLAIM", fonts::kBold, 25, {220, 79, 2}));
    put(*put(*this, makeListRowMenu()), button, {kStateX, kCenterY});
}
