/*
 * Places a caption at the node's origin, then hangs an icon on its left and a check box on its
 * right. The box takes its first state from the settings; after that, it changes through taps or
 * `setChecked`.
 */
#include "widgets/panels/publish_nearby_check_box.h"

#include "platform/settings_keys.h"
#include "widgets/kit.h"

using namespace engine;

PublishNearbyCheckBox::PublishNearbyCheckBox(std::function<void(bool checked)> onToggled) {
    constexpr char kEmpty[] = "party_checkbox.png";
    constexpr char kFilled[] = "checkbox_fill.png";

    const auto caption = put(*this, makeLabel("PUBLISH FOR NEARBY", fonts::kBold, 24));
    putBeside(*caption, makeSprite("party_nearbyicon.png"), Side::Left, 10);

    checkBox_ = create<CheckBox>(CheckBoxPictures{.box = Sprite::fromFile(kEmpty),
                                                  .pressedBox = Sprite::fromFile(kFilled),
                                                  .mark = Sprite::fromFile(kFilled),
                                                  .disabledBox = Sprite::fromFile(kFilled),
                                                  .disabledMark = Sprite::fromFile(kEmpty)});
    // Calls `onToggled` without a check, so the owner must pass a callable function.
    checkBox_->setHandler([onToggled = std::move(onToggled)](CheckBox&, bool checked) { onToggled(checked); });
    // The setting is only read here. Storing a changed state is up to the owner.
    checkBox_->setSelected(settings().getBool(keys::kNearbyCheckBox));
    putBeside(*caption, checkBox_, Side::Right, 10);
}
