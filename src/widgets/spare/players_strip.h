#pragma once

#include "engine/widgets/menu.h"

// What the players' strip offers its screens, and none of them asks for.
namespace players_strip {

// The slots from this holder's to the end of the page; 0 when it is on another.
int numberOfPlayersToBeAdded(int page, int index);
// Cuts its children to the shape of an empty seat.
engine::Ref<engine::Node> generateClipper();
// For a menu of holders: they shrink more under the finger than other buttons do.
void acceptTouchesOnMenu(engine::Menu& menu);

}  // namespace players_strip
