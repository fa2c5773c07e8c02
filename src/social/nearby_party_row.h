#pragma once

#include <string>

#include "controller/social/nearby_parties.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/round_picture.h"

// A party that is heard close by: its admin's picture, its name and its code. "JOIN" is only a mark, for the whole row
// takes the tap.
class NearbyPartyRow : public CustomTableViewCell {
public:
    NearbyPartyRow(const NearbyPartyInfoStruct& party, engine::Size size);

    void updatePictureOf(const std::string& playerId, const std::string& pictureUrl);

private:
    std::string admin_;
    engine::Ref<RoundPicture> picture_;
};
