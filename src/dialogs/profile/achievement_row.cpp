/*
 * Draws a fixed row of empty boxes and fills them as downloads finish. Each loaded picture gets
 * its own touch handler, which opens the one tooltip that all boxes share. Opening it first resets
 * the previous highlight, and a timer hides it again.
 */
#include "dialogs/profile/achievement_row.h"

#include <algorithm>

#include "protocol/account/achievements.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr char kEmptyBox[] = "acheivementsbox.png";
constexpr int achvmntNum = 6;
constexpr float kTooltipSeconds = 2;
constexpr int kTouchedOpacity = 180;

}  // namespace

AchievementRow::AchievementRow() {
    const Size box = makeSprite(kEmptyBox)->contentSize();
    setContentSize({achvmntNum * box.width, box.height});
    setAnchor({0.5f, 0.5f});
    for (int i = 0; i < achvmntNum; ++i) {
        // With boxes 80 wide, the box at index 2 has its center at x = 200.
        const Vec2 middle = box.at(static_cast<float>(i) + 0.5f, 0.5f);
        put(*this, makeSprite(kEmptyBox), middle);
        achievementPictures_.push_back(put(*this, create<RoundPicture>(35, 70), middle));
    }

    tooltipBackground_ = put(*this, makeNineSlice("tooltipbg.png"), {}, 1);
    tooltipBackground_->setInsets({.left = 5, .right = 5, .top = 5, .bottom = 10});
    tooltipBackground_->setVisible(false);
    tooltipLabel_ = put(*tooltipBackground_, makeParagraph("", fonts::kMedium, 20, colors::white, 0.8f * width()));
}

void AchievementRow::loadPictures(const std::vector<std::string>& achievementIds,
                                  const std::vector<AchievementsInfoStruct>& knownAchievements,
                                  PictureDownloads& downloads) {
    // Stops at the shorter of the two lists, so surplus ids are ignored and surplus boxes stay
    // empty.
    for (std::size_t i = 0; i < std::min(achievementIds.size(), achievementPictures_.size()); ++i) {
        const auto achievement = std::ranges::find(knownAchievements, achievementIds[i], &AchievementsInfoStruct::id);
        if (achievement == knownAchievements.end()) continue;
        downloads.load(achievement->profile_url.empty() ? achievement->url : achievement->profile_url,
                       [row = Ref(this), i, name = achievement->name](Ref<Texture> texture) {
                           row->showPicture(*row->achievementPictures_[i], std::move(texture), name);
                       });
    }
}

void AchievementRow::showPicture(RoundPicture& roundPicture, Ref<Texture> texture, const std::string& achievementName) {
    roundPicture.show(Sprite::fromTexture(std::move(texture)));
    swallowTouches(*roundPicture.picture())->began = [this, &roundPicture, achievementName](Touch& touch) {
        // Returns false for a touch outside the picture, so that this handler does not claim it.
        if (!touch.target().containsPoint(touch.location())) return false;
        showTooltip(roundPicture, achievementName);
        return true;
    };
}

void AchievementRow::showTooltip(RoundPicture& roundPicture, const std::string& achievementName) {
    hideTooltip();
    roundPicture.picture()->setOpacity(kTouchedOpacity);
    tooltipLabel_->setString(achievementName);
    const Size size{tooltipLabel_->width() + 32, tooltipLabel_->height() + 18};
    tooltipBackground_->setContentSize(size);
    tooltipLabel_->setPosition(size.at(0.5f, 0.5f) + Vec2{0, 2});

    // Keeps the tooltip within the row. In a row of 480, a tooltip of 150 for a picture at x = 40
    // is centered at 75, so its left edge is at 0.
    const float x = std::max(size.width / 2, std::min(roundPicture.x(), width() - size.width / 2));
    tooltipBackground_->setPosition({x, height() + 2 + size.height / 2});
    tooltipBackground_->setVisible(true);
    scheduleOnce(&AchievementRow::hideTooltip, kTooltipSeconds);
}

void AchievementRow::hideTooltip() {
    tooltipBackground_->setVisible(false);
    for (const auto& box : achievementPictures_) {
        // A box has no picture until its download has succeeded.
        if (box->picture()) box->picture()->setOpacity(255);
    }
}
