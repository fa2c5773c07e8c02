#pragma once

#include <optional>
#include <sstream>
#include <string>

#include "engine/web/web_view.h"

// Scrolls the page to the first link or button that is seen with just this caption, and gives its middle in the world;
// none while there is no such thing.
inline std::optional<engine::Vec2> findLink(engine::WebView& page, const std::string& caption) {
    std::istringstream place(page.ask(R"(
        const isWanted = each => each.checkVisibility({visibilityProperty: true}) && (each.innerText || each.value || '').trim() === ")" +
                                      caption + R"(";
        const link = [...document.querySelectorAll('a, button, input, summary')].find(isWanted);
        if (!link) return '';
        link.scrollIntoView({block: 'center', behavior: 'instant'});
        const box = link.getClientRects()[0];
        return (box.left + box.width / 2) / innerWidth + ' ' + (box.top + box.height / 2) / innerHeight;)"));
    float across = 0, down = 0;
    if (!(place >> across >> down)) return {};
    return page.toWorld(page.at(across, 1 - down));
}
