#pragma once

#include "engine/scene/node.h"
#include "widgets/kit/quobi_label.h"

// How many are at the table, over the word "PLAYERS". Placed by the middle of its lower edge:
//
//     count_ = put(*road, create<PlayerCountBadge>(1), road->at(0.5f, 0));
class PlayerCountBadge : public engine::Node {
public:
    explicit PlayerCountBadge(int count, float captionOffset = 0);

    void setCount(int count);

private:
    engine::Ref<QuobiLabel> number_;
};
