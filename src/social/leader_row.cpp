/*
 * Builds one leaderboard row from left to right: the rank patch, the picture, the name and the
 * trophies. The first two steps return their right edge, which places the next part. The trophies
 * sit at a fixed share of the row's width and limit the name from the right. After construction
 * only the check box and the picture change, and both updates go by the stored player ID, not by
 * the row's index.
 */
#include "social/leader_row.h"

#include "social/panel_style.h"

using namespace engine;

namespace {

constexpr float kLabelXOffset = 20;
constexpr float kClipperXOffset = 5;
constexpr Color kOwnRowColor = palette::kHeader.withAlpha(230);
constexpr float kTrophiesWidth = 90;
// The separator line is 2 high, so the free area runs from 2 to 100 and its center is at 51.
constexpr float kCenterY = LeaderRow::kHeight / 2 + 1;  // the center of the area above the separator line

}  // namespace

LeaderRow::LeaderRow(const LeaderboardState& leaderboard, int index, bool isOnline)
    : playerId_(leaderboard.shownLeaders()[index].user) {
    const YarvelLeaderInfoStruct& leader = leaderboard.shownLeaders()[index];
    const bool isFriendsView = leaderboard.view() == LeaderboardState::View::Friends;

    setContentSize({social_style::kBoxWidth, kHeight});
    social_style::putRowBackground(*this);
    if (leaderboard.isOwnPlayer(leader)) {
        put(*this, create<ColorLayer>(kOwnRowColor, contentSize()));
    }

    float left = addRankAndGetRightEdge(leaderboard.rankText(index), isOnline,
                                        leaderboard.view() == LeaderboardState::View::OwnRanking);
    left = addPictureAndGetRightEdge(leader.image, left + kClipperXOffset);
    // Friends have their trophies further left, which leaves room for the check box. With a width
    // of 560, the center is at 436.8 instead of 492.8, and the name has to end 45 before it.
    const float trophiesX = (isFriendsView ? 0.78f : 0.88f) * width();
    addName(leader, isFriendsView, left + kLabelXOffset, trophiesX - kTrophiesWidth / 2);
    addTrophyCount(LeaderboardState::trophyText(leader), trophiesX);

    // From here on, checkBox_ stays null for the player's own row and in the global views;
    // updateCheckBox() relies on that.
    if (!leaderboard.canSelect(leader)) return;
    checkBox_ = makeSprite("challenge_box.png");
    put(*this, checkBox_, {width() - checkBox_->width() / 2 - kLabelXOffset, kCenterY});
    updateCheckBox(leaderboard.selectedFriends());
}

float LeaderRow::addRankAndGetRightEdge(const std::string& rank, bool isOnline, bool hasWideBackground) {
    const auto patch = makeNineSlice(isOnline ? "online_patch.png" : "offline_patch.png");
    // The own ranking shows the rank text from the leader's data, which can be longer than a row
    // number, so its patch is 2.5 times as wide.
    patch->setContentSize({patch->width() * (hasWideBackground ? 3.125f : 1.25f), patch->height()});
    putLeftAligned(*this, patch, {0, kCenterY});
    shrinkToWidth(*putInCenter(*patch, makeLabel(rank, fonts::kBold, 25)), patch->width() - 8);
    return patch->width();
}

float LeaderRow::addPictureAndGetRightEdge(const std::string& pictureUrl, float left) {
    const auto frame = putLeftAligned(*this, makeSprite("sdf.png"), {left, kCenterY});
    playerPicture_ = putInCenter(*frame, create<RoundPicture>(35, 75));
    // Without a URL, the picture is looked up by player ID. With one, the default icon fills the
    // frame first, so it is not empty during the download.
    if (pictureUrl.empty()) {
        playerPicture_->showPlayer(playerId_);
    } else {
        playerPicture_->show(Sprite::fromFile("defaultplayericon.png"));
        playerPicture_->loadWithCrashLogMessage(pictureUrl, "LeaderBoardLayer::tableCellAtIndex");
    }
    return frame->bounds().right();
}

void LeaderRow::addName(const YarvelLeaderInfoStruct& leader, bool showsLevel, float left, float right) {
    const auto name = social_style::makeNameLabel(leader.name, 16, right - left, fonts::kBold, 25, palette::kInk);
    // With a level below it, the name moves up from 51 to 63, and the level goes to 36.
    putLeftAligned(*this, name, {left, showsLevel ? kCenterY + 12 : kCenterY});
    if (!showsLevel) return;
    putLeftAligned(*this, makeLabel("Level " + leader.level, fonts::kBold, 16, palette::kInk), {left, kCenterY - 15});
}

void LeaderRow::addTrophyCount(const std::string& trophyCount, float centerX) {
    // The anchor at the top center hangs the trophy from a point 8 below the row's top edge,
    // whatever its height.
    put(*this, makeSprite("yq_lb_trophy.png"), {centerX, kHeight - 8})->setAnchor({0.5f, 1});
    shrinkToWidth(*put(*this, makeLabel(trophyCount, fonts::kBold, 25, {0, 102, 102}), {centerX, 24}), kTrophiesWidth);
}

void LeaderRow::updateCheckBox(const SelectedFriends& selectedFriends) {
    if (checkBox_) checkBox_->setFrame(selectedFriends.contains(playerId_) ? "checkbox.png" : "challenge_box.png");
}

void LeaderRow::updatePictureOf(const std::string& playerId, const std::string& pictureUrl) {
    if (playerId == playerId_)
        playerPicture_->updatePlayerPicture(playerId, pictureUrl, "LeaderBoardLayer::updateAvatarForID");
}
