#pragma once

#include "engine/scene/node.h"
#include "widgets/kit/quobi_label.h"

// Shows the number of players at the table above the word "PLAYERS". Its anchor is the center of its lower edge.
//
//     count_ = put(*road, create<PlayerCountBadge>(1), road->at(0.5f, 0));
class PlayerCountBadge : public engine::Node {
public:
    explicit PlayerCountBadge(int count, float captionOffset = 0);

    void setCount(int count);

private:
    engine::Ref<QuobiLabel> countLabel_;
};
