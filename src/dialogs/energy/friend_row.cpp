/*
 * Lays out one friend's row from left to right: check box, picture, name and energy badge. The row
 * decides nothing about the selection; it reports a tap with its index, and its owner sets the
 * mark through setSelected.
 */
#include "dialogs/energy/friend_row.h"

#include "dialogs/lists/masked_picture.h"
#include "platform/device/game_helper.h"
#include "widgets/kit.h"

using namespace engine;

Ref<CheckBox> makeCheckBox(const char* emptyFrameName, const char* selectedFrameName, CheckBox::Handler onTapped) {
    return create<CheckBox>(CheckBoxPictures{.box = makeSprite(emptyFrameName),
                                             .pressedBox = makeSprite(selectedFrameName),
                                             .mark = makeSprite(selectedFrameName)},
                            std::move(onTapped));
}

FriendRow::FriendRow(const FriendRowData& data, PictureDownloads& downloads, std::function<void(int index)> onToggled) {
    constexpr char kMask[] = "yq_ui_invite_playermask.png";
    const auto background = put(*this, makeNineSlice("yq_ui_invite_playerbg.png", {kSize.width - 20, kSize.height - 8}),
                                kSize.at(0.5f, 0.5f));
    const float centerY = background->height() / 2 + 2;

    // The new state is ignored and the index is read at the moment of the tap, so the owner's
    // selection decides which mark the row ends up with.
    checkBox_ = makeCheckBox("yq_ui_invite_checkbox.png", "yq_ui_invite_checkmark.png",
                             [this, onToggled = std::move(onToggled)](CheckBox&, bool) { onToggled(index()); });
    put(*background, checkBox_, {32, centerY});

    const auto picture = put(*background, create<MaskedPicture>(makeSprite(kMask), 75), {98, centerY});
    // The mask's own picture stands in until the download arrives.
    picture->show(makeSprite(kMask));
    downloads.loadPlayerPicture(
        data.pictureUrl, [picture](Ref<Texture> texture) { picture->show(Sprite::fromTexture(std::move(texture))); });

    const std::string name = GameHelper::getInstance()->getTrimmedStringWithRange(data.name, 15);
    // The name starts at 148 and is at most 250 wide, so it ends by 398, left of the badge's
    // center at 484 - 46 = 438.
    shrinkToWidth(*putLeftAligned(*background, makeLabel(name, fonts::kMedium, 25, colors::black), {148, centerY}),
                  250);

    const auto badge =
        put(*background, makeSprite("yq_ui_shop_ui_circle_inventory.png"), {background->width() - 46, centerY});
    badge->setScale(0.7f);
    putInCenter(*badge, makeSprite("yq_ui_top_energy.png"));
}
