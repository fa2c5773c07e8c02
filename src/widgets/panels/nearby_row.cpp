/*
 * Builds a row around its caption, which stays at the node's origin while the icon and the check
 * box are attached to the caption's sides. The stored setting is read once, in the constructor,
 * and taps are passed on to the owner's callback.
 */
#include "widgets/panels/nearby_row.h"

#include "platform/settings_keys.h"
#include "widgets/kit.h"

using namespace engine;

NearbyRow::NearbyRow(std::function<void(bool checked)> whenTapped) {
    constexpr char kEmpty[] = "party_checkbox.png";
    constexpr char kFilled[] = "checkbox_fill.png";

    const auto caption = put(*this, makeLabel("PUBLISH FOR NEARBY", fonts::kBold, 24));
    putBeside(*caption, makeSprite("party_nearbyicon.png"), Side::Left, 10);

    checkBox_ = create<CheckBox>(CheckBoxPictures{.box = Sprite::fromFile(kEmpty),
                                                  .pressedBox = Sprite::fromFile(kFilled),
                                                  .mark = Sprite::fromFile(kFilled),
                                                  .disabledBox = Sprite::fromFile(kFilled),
                                                  .disabledMark = Sprite::fromFile(kEmpty)});
    // `whenTapped` must not be empty, because calling an empty std::function throws.
    checkBox_->setHandler([whenTapped = std::move(whenTapped)](CheckBox&, bool checked) { whenTapped(checked); });
    checkBox_->setSelected(settings().getBool(keys::kNearbyCheckBox));
    putBeside(*caption, checkBox_, Side::Right, 10);
}
