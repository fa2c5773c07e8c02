/*
 * Helpers for scrolling lists and for the menus in their rows.
 */
#include "widgets/kit/lists.h"

using namespace engine;

void reloadListKeepingScrollPosition(ListView& list) {
    // Must be read before the reload, because a different content height can change minOffset().
    const Vec2 fromTop = list.offset() - list.minOffset();
    list.reload();
    list.setOffset(list.minOffset() + fromTop);
}

Ref<Menu> makeListRowMenu() {
    auto menu = create<Menu>();
    for (const auto& listener : menu->listeners()) {
        if (auto* touches = as<TouchListener>(listener)) touches->swallowsTouches = false;
    }
    return menu;
}
