#pragma once

#include <string>

#include "controller/social/nearby_parties.h"
#include "social/portrait.h"
#include "widgets/kit/lists.h"

// A party that is heard close by: its admin's picture, its name and its code. "JOIN" is only a mark, for the whole row
// takes the tap.
class NearbyPartyRow : public CustomTableViewCell {
public:
    NearbyPartyRow(const NearbyPartyInfoStruct& party, engine::Size size);

    void updatePictureOf(const std::string& playerId, const std::string& pictureUrl);

private:
    std::string admin_;
    engine::Ref<Portrait> picture_;
};
