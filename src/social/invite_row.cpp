/*
 * Builds one grid row from a slice of the listed friends and remembers a key and a check mark for
 * each slot. A tap reports the friend's key to the handler, and the owner of the selection then
 * calls updateCheckMarks to show the result. The row itself never changes the selection.
 */
#include "social/invite_row.h"

#include "controller/content/player_pictures.h"
#include "session/friend.h"
#include "social/panel_style.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

namespace {

constexpr float kSlotWidth = social_style::kBoxWidth / InviteRow::kFriendsPerRow;
constexpr float kNameHeight = 30;  // height of the name below the picture

// Friends without a picture link get a URL made from their friend id.
std::string pictureUrlOf(const CFriend& friendRecord) {
    return friendRecord.getImageLink().empty() ? roles::PlayerPictures::getFBURLFor(friendRecord.GetFriendId())
                                               : friendRecord.getImageLink();
}

}  // namespace

Vec2 InviteRow::getposForIndex(int slot) {
    // Slot 1 is centered at 1.5 slot widths. The height is (140 + 30) / 2 = 85, which moves the
    // button up to leave room for the name.
    return {kSlotWidth * (static_cast<float>(slot % kFriendsPerRow) + 0.5f), (kHeight + kNameHeight) / 2};
}

InviteRow::InviteRow(const InviteSelection& selection, int rowIndex, const TapHandler& onTapped) {
    friendButtonMenu_ = put(*this, makeListRowMenu());
    const InviteSelection::Friends& listed = selection.listedFriends();
    // Cuts the last row short: with 6 friends, row 1 runs from index 4 to 6 and gets two slots. A
    // row that starts at the end of the list gets none.
    const int end = std::min((rowIndex + 1) * kFriendsPerRow, static_cast<int>(listed.size()));
    for (int index = rowIndex * kFriendsPerRow; index < end; ++index) addFriendSlot(*listed[index], onTapped);
    updateCheckMarks(selection);
}

void InviteRow::addFriendSlot(const CFriend& friendRecord, const TapHandler& onTapped) {
    const std::string key = InviteSelection::selectionKeyOf(friendRecord);
    // Captures copies of the key and the handler, because the button outlives the references
    // passed to this method.
    const auto button = makeButton("invite_overlay.png", [onTapped, key] { onTapped(key); });
    // The number of slots so far is the position of this one, so this must run before the
    // push_back below.
    put(*friendButtonMenu_, button, getposForIndex(static_cast<int>(friendSlots_.size())));

    const auto picture = putInCenter(*button, create<RoundPicture>(47, 100));
    // The default picture is set first and shows until the friend's own picture has loaded.
    picture->show(Sprite::fromFile("defaultplayericon.png"));
    picture->loadWithCrashLogMessage(pictureUrlOf(friendRecord), "InviteLayer::tableCellAtIndex");
    friendSlots_.push_back({key, putInCenter(*button, makeSprite("inviteplayerbg.png"))});
    if (friendRecord.isGameFriend()) {
        putInCenter(*button, makeSprite(friendRecord.isOnline() ? "invite_online.png" : "invite_offline.png"));
    }
    const auto source = makeSprite(friendRecord.isGameFriend() ? "party_gamefriend_icon.png" : "party_fb_icon.png");
    put(*button, source, button->at(1, 1))->setAnchor({1, 1});

    const auto name = social_style::makeNameLabel(toUpperCase(friendRecord.GetFriendName()), 8, kSlotWidth - 10,
                                                  fonts::kMedium, 18, colors::black);
    put(*this, name, {button->x(), button->bounds().y - kNameHeight / 2});
}

void InviteRow::updateCheckMarks(const InviteSelection& selection) {
    for (const FriendSlot& slot : friendSlots_)
        slot.checkMark->setVisible(selection.checkIfSelected(slot.selectionKey));
}
