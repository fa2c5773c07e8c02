#pragma once

#include "engine/widgets/list_view.h"
#include "engine/widgets/menu.h"

// The row of every list; a list's own row classes derive from it.
class CustomTableViewCell : public engine::ListRow {};

// Builds the rows of a vertical list anew and stays as far from its top as it was.
void reloadKeepingOffset(engine::ListView& list);

// For the buttons of a row: a drag that begins on one of them still scrolls the list.
engine::Ref<engine::Menu> makeRowMenu();
