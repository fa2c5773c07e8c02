#include "social/invite_row.h"

#include "controller/content/pictures.h"
#include "session/friend.h"
#include "social/panel_look.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

namespace {

constexpr float kSlotWidth = social_look::kBoxWidth / InviteRow::kSlots;
constexpr float kNameRoom = 30;  // height of the name below the picture

std::string pictureUrlOf(const CFriend& who) {
    return who.getImageLink().empty() ? roles::Pictures::getFBURLFor(who.GetFriendId()) : who.getImageLink();
}

}  // namespace

Vec2 InviteRow::getposForIndex(int slot) {
    return {kSlotWidth * (static_cast<float>(slot % kSlots) + 0.5f), (kHeight + kNameRoom) / 2};
}

InviteRow::InviteRow(const InviteChoice& choice, int number, const WhenTapped& whenTapped) {
    menu_ = put(*this, makeRowMenu());
    const InviteChoice::Friends& listed = choice.listed();
    const int end = std::min((number + 1) * kSlots, static_cast<int>(listed.size()));
    for (int index = number * kSlots; index < end; ++index) addSlot(*listed[index], whenTapped);
    showTicks(choice);
}

void InviteRow::addSlot(const CFriend& who, const WhenTapped& whenTapped) {
    const std::string key = InviteChoice::keyOf(who);
    const auto button = makeButton("invite_overlay.png", [whenTapped, key] { whenTapped(key); });
    put(*menu_, button, getposForIndex(static_cast<int>(slots_.size())));

    const auto picture = putInMiddle(*button, create<RoundPicture>(47, 100));
    picture->show(Sprite::fromFile("defaultplayericon.png"));
    picture->fetch(pictureUrlOf(who), "InviteLayer::tableCellAtIndex");
    slots_.push_back({key, putInMiddle(*button, makeSprite("inviteplayerbg.png"))});
    if (who.isGameFriend()) {
        putInMiddle(*button, makeSprite(who.isOnline() ? "invite_online.png" : "invite_offline.png"));
    }
    const auto source = makeSprite(who.isGameFriend() ? "party_gamefriend_icon.png" : "party_fb_icon.png");
    put(*button, source, button->at(1, 1))->setAnchor({1, 1});

    const auto name =
        social_look::makeName(inCapitals(who.GetFriendName()), 8, kSlotWidth - 10, fonts::kMedium, 18, colors::black);
    put(*this, name, {button->x(), button->bounds().y - kNameRoom / 2});
}

void InviteRow::showTicks(const InviteChoice& choice) {
    for (const Slot& slot : slots_) slot.tick->setVisible(choice.checkIfSelected(slot.key));
}
