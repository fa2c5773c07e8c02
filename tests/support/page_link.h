#pragma once

#include <optional>
#include <sstream>
#include <string>

#include "engine/web/web_view.h"

// Returns the center of the first visible link or button with exactly this caption, in world coordinates. Returns
// nullopt if there is none. Scrolls the page only as far as needed, because a pending tap would otherwise hit another
// element.
inline std::optional<engine::Vec2> findLink(engine::WebView& page, const std::string& caption) {
    std::istringstream place(page.evaluateAndWait(R"(
        const isWanted = each => each.checkVisibility({visibilityProperty: true}) && (each.innerText || each.value || '').trim() === ")" +
                                                  caption + R"(";
        const link = [...document.querySelectorAll('a, button, input, summary')].find(isWanted);
        if (!link) return '';
        link.scrollIntoView({block: 'nearest', behavior: 'instant'});
        const box = link.getClientRects()[0];
        return (box.left + box.width / 2) / innerWidth + ' ' + (box.top + box.height / 2) / innerHeight;)"));
    float across = 0, down = 0;
    if (!(place >> across >> down)) return {};
    return page.toWorld(page.at(across, 1 - down));
}
