#pragma once

#include <string>

#include "controller/social/nearby_parties.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/round_picture.h"

// A row that shows a party nearby: the admin's picture, the party's name and its code. "JOIN" is only a picture,
// because a tap anywhere on the row joins the party.
class NearbyPartyRow : public CustomTableViewCell {
public:
    NearbyPartyRow(const NearbyPartyInfoStruct& party, engine::Size size);

    void updatePictureOf(const std::string& playerId, const std::string& pictureUrl);

private:
    std::string adminId_;
    engine::Ref<RoundPicture> adminPicture_;
};
