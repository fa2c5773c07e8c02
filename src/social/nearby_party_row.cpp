#include "social/nearby_party_row.h"

#include "social/panel_look.h"

using namespace engine;

namespace {
constexpr int kLongestText = 24;  // limited, because the text comes from another player's device
}

NearbyPartyRow::NearbyPartyRow(const NearbyPartyInfoStruct& party, Size size) : admin_(party.partyAdmin) {
    const Size cardSize{0.74f * visibleSize().width, 0.1f * visibleSize().height};
    const auto card = putFromLeft(*this, makeNineSlice("nearbyparty_bg.png", cardSize), {80, size.height / 2});

    const auto frame = put(*card, makeSprite("player_gl.png"), card->at(0, 0.5f));
    frame->setScale(0.9f);
    picture_ = putInMiddle(*frame, create<RoundPicture>(kPortraitRadius, kPortraitBox), -1);
    picture_->showPlayer(admin_);

    const auto join = makeNineSlice("Nearby_joinbtn.png");
    put(*card, join, {card->width() - 15 - join->width() / 2, card->height() / 2 + 2});
    putOnFace(*join, makeLabel("JOIN", fonts::kBold, 20, colors::black));

    const float left = frame->width() / 2 + 10;
    const float room = join->bounds().x - 10 - left;
    const auto name =
        social_look::makeName(party.partyName, kLongestText, room, fonts::kBold, 32, social_look::kYellow);
    const auto code = social_look::makeName(party.partyCode, kLongestText, room, fonts::kMedium, 30, colors::white);
    putFromLeft(*card, name, {left, card->height() / 2 + 21});
    putFromLeft(*card, code, {left, card->height() / 2 - 16});
}

void NearbyPartyRow::updatePictureOf(const std::string& playerId, const std::string& pictureUrl) {
    if (playerId == admin_) picture_->renew(playerId, pictureUrl, "NearbyLayer::updatePlayerAvatars");
}
