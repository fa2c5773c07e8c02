/*
 * Provides the shared parts of the social panels, from the title and foot to row backgrounds and
 * name labels, plus the list size that fits between them.
 */
#include "social/panel_look.h"

#include <algorithm>

#include "platform/device/game_helper.h"

using namespace engine;

namespace social_look {

Ref<TitleBar> putTitle(Node& box, const std::string& title) {
    // The negative x cancels the box's own offset: in a box at 40, the title starts at -40, the
    // left edge of the box's parent.
    return put(box, create<TitleBar>(title), {-box.x(), box.height() + TitleBar::kGapBelow});
}

void putFoot(Node& box, float height) {
    put(box, makeNineSlice("social_foot.png", {box.width(), height}))->setAnchor({0, 0});
}

Size listSizeIn(const Node& box) {
    constexpr float kRoundedTop = 15;
    return {box.width(), box.height() - kFootHeight - kRoundedTop};
}

void putRowGround(Node& row) {
    constexpr float kLine = 2;
    put(row, create<ColorLayer>(kRowYellow, row.contentSize()));
    put(row, create<ColorLayer>(Color{255, 225, 0}, Size{row.width(), kLine}));
}

Ref<QuobiLabel> makeName(const std::string& name, int characters, float width, const char* font, float size,
                         Color color) {
    std::string line = GameHelper::getInstance()->getTrimmedStringWithRange(name, characters);
    // A line break in a name would make the label two lines high.
    std::ranges::replace(line, '\n', ' ');
    auto label = makeLabel(line, font, size, color);
    shrinkToWidth(*label, width);
    return label;
}

}  // namespace social_look
