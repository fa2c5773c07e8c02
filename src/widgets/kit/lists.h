#pragma once

#include "engine/widgets/list_view.h"
#include "engine/widgets/menu.h"

// The row class of most lists. Rows with special content derive from it.
class CustomTableViewCell : public engine::ListRow {};

// Reloads all rows of a vertical list and restores the scroll position, measured from the top.
void reloadListKeepingScrollPosition(engine::ListView& list);

// Creates a menu for the buttons in a list row. The menu does not swallow touches, so that a drag that begins on a
// button still scrolls the list.
engine::Ref<engine::Menu> makeListRowMenu();
