#include "social/leader_row.h"

#include "social/panel_look.h"

using namespace engine;

namespace {

constexpr float kLabelXOffset = 20;
constexpr float kClipperXOffset = 5;
constexpr Color kOwnRow = palette::kHeader.withAlpha(230);
constexpr float kTrophiesWidth = 90;
constexpr float kMiddle = LeaderRow::kHeight / 2 + 1;  // the center of the area above the separator line

}  // namespace

LeaderRow::LeaderRow(const Standings& standings, int index, bool online) : playerId_(standings.shown()[index].user) {
    const YarvelLeaderInfoStruct& leader = standings.shown()[index];
    const bool amongFriends = standings.view() == Standings::View::Friends;

    setContentSize({social_look::kBoxWidth, kHeight});
    social_look::putRowGround(*this);
    if (standings.isPlayer(leader)) {
        put(*this, create<ColorLayer>(kOwnRow, contentSize()));
    }

    float left = addRank(standings.rankText(index), online, standings.view() == Standings::View::OwnRanking);
    left = addPicture(leader.image, left + kClipperXOffset);
    const float trophiesX = (amongFriends ? 0.78f : 0.88f) * width();
    addName(leader, amongFriends, left + kLabelXOffset, trophiesX - kTrophiesWidth / 2);
    addTrophies(Standings::trophyText(leader), trophiesX);

    if (!standings.canTick(leader)) return;
    checkBox_ = makeSprite("challenge_box.png");
    put(*this, checkBox_, {width() - checkBox_->width() / 2 - kLabelXOffset, kMiddle});
    showTick(standings.ticked());
}

float LeaderRow::addRank(const std::string& rank, bool online, bool wide) {
    const auto patch = makeNineSlice(online ? "online_patch.png" : "offline_patch.png");
    patch->setContentSize({patch->width() * (wide ? 3.125f : 1.25f), patch->height()});
    putFromLeft(*this, patch, {0, kMiddle});
    shrinkToWidth(*putInMiddle(*patch, makeLabel(rank, fonts::kBold, 25)), patch->width() - 8);
    return patch->width();
}

float LeaderRow::addPicture(const std::string& pictureUrl, float left) {
    const auto frame = putFromLeft(*this, makeSprite("sdf.png"), {left, kMiddle});
    picture_ = putInMiddle(*frame, create<RoundPicture>(35, 75));
    if (pictureUrl.empty()) {
        picture_->showPlayer(playerId_);
    } else {
        picture_->show(Sprite::fromFile("defaultplayericon.png"));
        picture_->fetch(pictureUrl, "LeaderBoardLayer::tableCellAtIndex");
    }
    return frame->bounds().right();
}

void LeaderRow::addName(const YarvelLeaderInfoStruct& leader, bool withLevel, float left, float right) {
    const auto name = social_look::makeName(leader.name, 16, right - left, fonts::kBold, 25, palette::kInk);
    putFromLeft(*this, name, {left, withLevel ? kMiddle + 12 : kMiddle});
    if (!withLevel) return;
    putFromLeft(*this, makeLabel("Level " + leader.level, fonts::kBold, 16, palette::kInk), {left, kMiddle - 15});
}

void LeaderRow::addTrophies(const std::string& count, float x) {
    put(*this, makeSprite("yq_lb_trophy.png"), {x, kHeight - 8})->setAnchor({0.5f, 1});
    shrinkToWidth(*put(*this, makeLabel(count, fonts::kBold, 25, {0, 102, 102}), {x, 24}), kTrophiesWidth);
}

void LeaderRow::showTick(const SelectedFriends& ticked) {
    if (checkBox_) checkBox_->setFrame(ticked.contains(playerId_) ? "checkbox.png" : "challenge_box.png");
}

void LeaderRow::updatePictureOf(const std::string& playerId, const std::string& pictureUrl) {
    if (playerId == playerId_) picture_->renew(playerId, pictureUrl, "LeaderBoardLayer::updateAvatarForID");
}
