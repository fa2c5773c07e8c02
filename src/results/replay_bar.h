#pragma once

#include <functional>

#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/scenery/scenery.h"

// The road at the bottom of the result screen, with the two ways on: home, and into the next game.
class ReplayBar : public Road {
public:
    static constexpr float kHeight = 177;

    enum class Button { Home, PlayAgain };

    explicit ReplayBar(std::function<void(Button)> whenTapped);

    // Without it, home stands alone in the middle.
    void offerPlayAgain(int energyCost);
    void enablePlayAgain(bool enabled);

private:
    std::function<void(Button)> whenTapped_;
    engine::Ref<engine::MenuItem> homeItem_;
    engine::Ref<engine::MenuItem> playAgainItem_;
    engine::Ref<QuobiLabel> energyCost_;
};
