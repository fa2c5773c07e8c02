/*
 * Builds a banner above the top edge of the screen and runs one chained animation that ends with
 * its removal. The constructor lays the content out on a board whose size becomes the banner's own
 * size, so the animation can use `height()` as soon as the banner exists. The round picture starts
 * without a texture and gets one when the download delivers it.
 */
#include "widgets/panels/achievement_banner.h"

#include "controller/screens/main_layer_z.h"
#include "protocol/account/achievements.h"
#include "widgets/kit.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

void AchievementBanner::showOn(Node& screen, const AchievementsInfoStruct& achievement, const char* crashLogMessage) {
    const auto banner = put(screen, create<AchievementBanner>(achievement, crashLogMessage), visibleSize().at(0.5f, 1),
                            main_layer_z::kAchievement);
    // The anchor is the middle of the lower edge, so the banner starts just out of view. With a
    // height of 100 and an inset of 40, it moves by 140 and its top edge stops 40 below the
    // screen's top.
    const float way = banner->height() + safeAreaTopInset();
    banner->run(removeAfter(*banner, sequence(moveBy(0.5f, {0, -way}), wait(2), moveBy(0.5f, {0, way}))));
}

AchievementBanner::AchievementBanner(const AchievementsInfoStruct& achievement, const char* crashLogMessage)
    : downloads_(crashLogMessage) {
    const auto board = makeNineSlice("unlockedbg.png", {visibleSize().width - 6, 0});
    setContentSize(board->contentSize());
    setAnchor({0.5f, 0});
    putInCenter(*this, board);
    const float middle = height() / 2;

    const auto circle = makeSprite("circle.png");
    circle->setScale(0.88f);
    put(*this, circle, {0.6f * circle->width(), middle + 2});
    const auto picture = putInCenter(*circle, create<RoundPicture>(59, 118));
    const auto show = [picture](Ref<Texture> texture) { picture->show(Sprite::fromTexture(std::move(texture))); };
    downloads_.load(achievement.url, show, lifetimes::kHalfYear);

    const auto mark = makeSprite("checkmark_achievement.png");
    put(*this, mark, {width() - 0.7f * mark->width(), middle});

    const float left = circle->bounds().right() + 10;
    const auto title = makeLabel("ACHIEVEMENT UNLOCKED", fonts::kBold, 24, {30, 77, 75});
    putLeftAligned(*this, title, {left, middle + title->height() / 2});
    const auto name = makeLabel(achievement.name, fonts::kBold, 32, {70, 68, 1});
    putLeftAligned(*this, name, {left, middle - name->height() / 2});
    // The name may use the space up to 10 before the check mark.
    shrinkToWidth(*name, mark->bounds().x - left - 10);
}
