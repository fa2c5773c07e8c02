/*
 * Provides a slot count, a clipping node and touch handling for pages of players.
 */
#include "widgets/spare/players_strip.h"

#include "widgets/kit.h"
#include "widgets/kit/logged_touches.h"
#include "widgets/players/yarvel_page_view.h"

using namespace engine;

namespace players_strip {

int numberOfPlayersToBeAdded(int page, int index) {
    constexpr int kSlots = YarvelPageView::kPlayersPerPage;
    // If a page had 5 slots, index 7 on page 1 would be slot 2, which leaves 3 slots including its
    // own.
    const int slot = index - page * kSlots;
    return slot >= 0 && slot < kSlots ? kSlots - slot : 0;
}

Ref<Node> generateClipper() { return create<ClippingNode>(makeSprite("playersearching.png")); }

void acceptTouchesOnMenu(Menu& menu) {
    acceptAndLogTouchesOnMenu(menu, "YarvelPageView", {.pressed = 0.9f, .dragged = 0.95f});
}

}  // namespace players_strip
