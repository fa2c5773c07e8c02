#pragma once

#include <cstdint>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// The coin counter. In a menu it is a button; elsewhere it only shows.
//
//     coins_ = create<CoinReadout>(CoinReadout::Look::Lobby, energy_->contentSize(), [this] { openStore(); });
//     coins_->refresh();
class CoinReadout : public engine::MenuItem {
public:
    enum class Look { Lobby, Profile, Result };

    // A height of 0 is its picture's own.
    CoinReadout(Look look, engine::Size size, Handler whenTapped = {});

    // With the player's coins.
    void refresh();
    // The amount only chooses the size of the letters.
    void show(const std::string& text, std::int64_t amount);

    // Where coins fly to.
    engine::Vec2 coinInWorld() const { return toWorld(coin_->position()); }

private:
    Look look_;
    engine::Ref<engine::Sprite> coin_;
    engine::Ref<QuobiLabel> label_;
    float labelRoom_ = 0;
};
