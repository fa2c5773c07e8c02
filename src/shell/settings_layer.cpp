/*
 * Builds the settings panel and acts as both source and delegate of its list. Each opening fetches
 * new rows from makeSettingsRows(), and the list then asks for their number, size and content. A
 * tap goes to allButtonCallback(), which opens or closes the sound group itself and leaves other
 * rows to their own handlers. Row indexes are valid only for the current `settingsRows_`.
 */
#include "shell/settings_layer.h"

#include <cmath>

#include "platform/device/device_helper.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Color kBackgroundColor{255, 251, 195};
constexpr Color kGroupBackgroundColor{130, 97, 64};
// The last visible row is cut off in the middle of its text, so that the player sees that the list can be scrolled.
constexpr float kVisibleRows = 8.54f;

float rowHeight() { return std::trunc(0.08f * visibleSize().height); }

}  // namespace

SettingsLayer::SettingsLayer() : SlidePanelOf({}) {
    // With a visible height of 1136, a row is 90 high (90.88, truncated) and the list 768 (8.54 *
    // 90 = 768.6, truncated). Eight rows take 720, which leaves 48 for the ninth.
    const Size list{std::trunc(0.86f * width()), std::trunc(kVisibleRows * rowHeight())};
    settingsBox_ = put(*this, makeColorRectangle(kBackgroundColor, {list.width, list.height + 5}), at(0.5f, 1));
    // Keep this height equal to the one in onHidden(), which puts the box back there.
    setBox(settingsBox_, height() / 2);

    listView_ = put(*settingsBox_, create<ListView>(this, list));
    listView_->setBounces(false);
    listView_->setDelegate(this);
    addTitleAndVersion(list.height);
}

void SettingsLayer::addTitleAndVersion(float listHeight) {
    const auto top = makeNineSlice("yq_ui_settings_top.png", {settingsBox_->width(), 0});
    // Anchored at its bottom left corner, so the title bar grows upwards from the top of the list.
    // The bottom bar is anchored at its top left corner and grows downwards.
    top->setAnchor({0, 0});
    put(*settingsBox_, top, {0, listHeight});
    putInCenter(*top, makeLabel("SETTINGS", fonts::kBold, 30));

    const auto bottom = makeNineSlice("yq_ui_settings_bottom.png", {settingsBox_->width(), 0});
    bottom->setAnchor({0, 1});
    put(*settingsBox_, bottom);
    const auto* device = quobi::DeviceHelper::getInstance();
    putLeftAligned(*bottom, makeLabel(toUpperCase(device->getAppName()), fonts::kBold, 30), bottom->at(0.075f, 0.5f));
    const auto version = makeLabel(std::string("V").append(device->getAppVersion()), fonts::kBold, 30);
    version->setAnchor({1, 0.5f});
    put(*bottom, version, bottom->at(0.925f, 0.5f));
}

void SettingsLayer::showSettingsRows(bool isSoundGroupOpen) {
    isSoundGroupOpen_ = isSoundGroupOpen;
    // The rows must be replaced before reload(), because the list reads their number and content
    // from `settingsRows_`.
    settingsRows_ = makeSettingsRows(isSoundGroupOpen);
    listView_->reload();
}

// The sound group starts closed, even if the player left it open.
void SettingsLayer::onShow(bool /*isReopened*/) { showSettingsRows(false); }

// SlidePanel moves the box up after it has hidden the panel. This function moves the box back, because the box should
// drop in only when the panel opens for the first time.
void SettingsLayer::onHidden() { settingsBox_->setY(height() / 2); }

Size SettingsLayer::rowSize(ListView& list, int) { return {list.width(), rowHeight()}; }

Ref<ListRow> SettingsLayer::makeRow(ListView& list, int index) {
    const SettingsRow& setting = settingsRows_[index];
    const Size size = rowSize(list, index);
    const auto row = create<CustomTableViewCell>();

    // Added before the label and the icon, so that it lies behind them.
    if (setting.isInGroup) row->addChild(create<ColorLayer>(kGroupBackgroundColor, size));
    const Color ink = setting.isInGroup ? colors::white : palette::kOrangeText;
    putLeftAligned(*row, makeLabel(setting.label, fonts::kBold, 20, ink), size.at(0.075f, 0.5f));

    if (setting.kind == SettingsRow::Kind::Switch) {
        // The label of a switch is also the key of its setting. The icon shows the value at the
        // time the row is made.
        const auto icon = makeSprite(settings().getBool(setting.label) ? "oneye_btn.png" : "offeye_btn.png");
        put(*row, icon, {size.width - icon->width() - 10, size.height / 2});
    }
    if (!setting.isInGroup) {
        const auto line = makeNineSlice("yq_ui_settings_seprater.png", {0.85f * size.width, 0});
        put(*row, line, {size.width / 2, line->height() / 2});
    }
    return row;
}

void SettingsLayer::allButtonCallback(int index) {
    // Keeps the object alive until the function returns, even if the tap removes the panel.
    const Ref<SettingsLayer> self = this;
    // A copy, because a reference would dangle if the handler caused `settingsRows_` to be
    // replaced while it still uses the label.
    const SettingsRow setting = settingsRows_[index];
    if (setting.kind == SettingsRow::Kind::Group) {
        playEffect(isSoundGroupOpen_ ? sounds::kPanelClose : sounds::kPanelOpen);
        return showSettingsRows(!isSoundGroupOpen_);
    }
    setting.onTapped(setting.label);
    // The handler has changed the setting, so the row is made again to show the other icon.
    if (setting.kind == SettingsRow::Kind::Switch) listView_->updateRow(index);
}

void SettingsLayer::showCloseButton() {
    if (closeButton_) return;
    // Captures a plain `this`. A Ref would form a cycle, because the panel owns the button and the
    // button owns this callback.
    const auto cross = makeButton("cross_btn.png", [this] { backButton(); });
    const Vec2 position{settingsBox_->width() - cross->width() / 2, listView_->height() + cross->height() - 14};
    closeButton_ = putButton(*settingsBox_, cross, position);
}
