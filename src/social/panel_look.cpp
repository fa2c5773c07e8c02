#include "social/panel_look.h"

#include <cmath>

#include "platform/device/game_helper.h"

using namespace engine;

namespace social_look {

Ref<NineSlice> putBox(Node& panel, float width, Color tint, float headroom) {
    const float height = std::trunc(panel.height() - headroom - TitleBar::kHeight - kTitleGap - kBoxY);
    const auto box = makeNineSlice("invitebg9patch.png", {width, height});
    box->setAnchor({0, 0});
    box->setColor(tint);
    return put(panel, box, {(panel.width() - width) / 2, panel.height()});
}

Ref<TitleBar> putTitle(Node& box, const std::string& title) {
    return put(box, create<TitleBar>(title), {-box.x(), box.height() + kTitleGap});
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
    std::ranges::replace(line, '\n', ' ');
    auto label = makeLabel(line, font, size, color);
    shrinkToWidth(*label, width);
    return label;
}

}  // namespace social_look
