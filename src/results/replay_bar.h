#pragma once

#include <functional>

#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/scenery/scenery.h"

// The road at the bottom of the result screen, with a button that returns to the lobby, and a button for another game.
class ReplayBar : public Road {
public:
    static constexpr float kHeight = 177;

    enum class Button { Home, PlayAgain };

    explicit ReplayBar(std::function<void(Button)> onTapped);

    // Adds the button "PLAY AGAIN". Without it, the home button is horizontally centered.
    void addPlayAgainButton(int energyCost);
    void setPlayAgainEnabled(bool enabled);

private:
    std::function<void(Button)> onTapped_;
    engine::Ref<engine::MenuItem> homeButton_;
    engine::Ref<engine::MenuItem> playAgainButton_;
    engine::Ref<QuobiLabel> energyCostLabel_;
};
