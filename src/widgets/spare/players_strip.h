#pragma once

#include "engine/widgets/menu.h"

// Additional functions for YarvelPageView that no screen uses.
namespace players_strip {

// Returns the number of slots from the player with this index to the end of the page. Returns 0 if the player is on
// another page.
int numberOfPlayersToBeAdded(int page, int index);
// Returns a node that clips its children to a rectangle.
engine::Ref<engine::Node> generateClipper();
// Adds touch handling to a menu of player buttons. They shrink more under the finger than other buttons.
void acceptTouchesOnMenu(engine::Menu& menu);

}  // namespace players_strip
