#include "dialogs/energy/friend_row.h"

#include "dialogs/lists/masked_picture.h"
#include "platform/device/game_helper.h"
#include "widgets/kit.h"

using namespace engine;

Ref<CheckBox> makeCheckBox(const char* empty, const char* ticked, CheckBox::Handler whenTapped) {
    return create<CheckBox>(
        CheckBoxPictures{.box = makeSprite(empty), .pressedBox = makeSprite(ticked), .mark = makeSprite(ticked)},
        std::move(whenTapped));
}

FriendRow::FriendRow(const ShownFriend& shown, PictureLoads& loads, std::function<void(int index)> toggled) {
    constexpr char kMask[] = "yq_ui_invite_playermask.png";
    const auto plate = put(*this, makeNineSlice("yq_ui_invite_playerbg.png", {kSize.width - 20, kSize.height - 8}),
                           kSize.at(0.5f, 0.5f));
    const float middle = plate->height() / 2 + 2;

    checkBox_ = makeCheckBox("yq_ui_invite_checkbox.png", "yq_ui_invite_checkmark.png",
                             [this, toggled = std::move(toggled)](CheckBox&, bool) { toggled(index()); });
    put(*plate, checkBox_, {32, middle});

    const auto picture = put(*plate, create<MaskedPicture>(makeSprite(kMask), 75), {98, middle});
    picture->show(makeSprite(kMask));
    loads.loadFace(shown.pictureLink,
                   [picture](Ref<Texture> texture) { picture->show(Sprite::fromTexture(std::move(texture))); });

    const std::string name = GameHelper::getInstance()->getTrimmedStringWithRange(shown.name, 15);
    shrinkToWidth(*putFromLeft(*plate, makeLabel(name, fonts::kMedium, 25, colors::black), {148, middle}), 250);

    const auto badge = put(*plate, makeSprite("yq_ui_shop_ui_circle_inventory.png"), {plate->width() - 46, middle});
    badge->setScale(0.7f);
    putInMiddle(*badge, makeSprite("yq_ui_top_energy.png"));
}
