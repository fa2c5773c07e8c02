/*
 * Lays out a party as a card, with the admin's picture on its left edge, the join picture at its
 * right end and two lines of text between them. Only the admin's ID is kept, to match later
 * picture updates.
 */
#include "social/nearby_party_row.h"

#include "social/panel_style.h"

using namespace engine;

namespace {
constexpr int kMaxTextLength = 24;  // limited, because the text comes from another player's device
}

NearbyPartyRow::NearbyPartyRow(const NearbyPartyInfoStruct& party, Size size) : adminId_(party.partyAdmin) {
    // The card is sized by the visible screen, and the row's size only centers it vertically. The
    // 80 on the left leaves room for the half of the picture frame that sticks out of the card.
    const Size cardSize{0.74f * visibleSize().width, 0.1f * visibleSize().height};
    const auto card = putLeftAligned(*this, makeNineSlice("nearbyparty_bg.png", cardSize), {80, size.height / 2});

    const auto frame = put(*card, makeSprite("player_gl.png"), card->at(0, 0.5f));
    frame->setScale(0.9f);
    adminPicture_ = putInCenter(*frame, create<RoundPicture>(kPortraitRadius, kPortraitSize), -1);
    adminPicture_->showPlayer(adminId_);

    const auto join = makeNineSlice("Nearby_joinbtn.png");
    put(*card, join, {card->width() - 15 - join->width() / 2, card->height() / 2 + 2});
    putCaption(*join, makeLabel("JOIN", fonts::kBold, 20, colors::black));

    const float left = frame->width() / 2 + 10;
    // The text ends 10 before the join picture, which therefore has to be placed first.
    const float maxTextWidth = join->bounds().x - 10 - left;
    const auto name = social_style::makeNameLabel(party.partyName, kMaxTextLength, maxTextWidth, fonts::kBold, 32,
                                                  social_style::kYellow);
    const auto code =
        social_style::makeNameLabel(party.partyCode, kMaxTextLength, maxTextWidth, fonts::kMedium, 30, colors::white);
    putLeftAligned(*card, name, {left, card->height() / 2 + 21});
    putLeftAligned(*card, code, {left, card->height() / 2 - 16});
}

void NearbyPartyRow::updatePictureOf(const std::string& playerId, const std::string& pictureUrl) {
    if (playerId == adminId_)
        adminPicture_->updatePlayerPicture(playerId, pictureUrl, "NearbyLayer::updatePlayerAvatars");
}
