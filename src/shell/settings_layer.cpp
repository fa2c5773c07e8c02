#include "shell/settings_layer.h"

#include <cmath>

#include "platform/device/device_helper.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Color kPaper{255, 251, 195};
constexpr Color kGroupPaper{130, 97, 64};
// The last visible row is cut off in the middle of its text, so that the player sees that the list can be scrolled.
constexpr float kRowsInView = 8.54f;

float rowHeight() { return std::trunc(0.08f * visibleSize().height); }

}  // namespace

SettingsLayer::SettingsLayer() : SlidePanelOf({}) {
    const Size list{std::trunc(0.86f * width()), std::trunc(kRowsInView * rowHeight())};
    panel_ = put(*this, makeBand(kPaper, {list.width, list.height + 5}), at(0.5f, 1));
    setBox(panel_, height() / 2);

    tableView_ = put(*panel_, create<ListView>(this, list));
    tableView_->setBounces(false);
    tableView_->setDelegate(this);
    addBars(list.height);
}

void SettingsLayer::addBars(float listHeight) {
    const auto top = makeNineSlice("yq_ui_settings_top.png", {panel_->width(), 0});
    top->setAnchor({0, 0});
    put(*panel_, top, {0, listHeight});
    putInMiddle(*top, makeLabel("SETTINGS", fonts::kBold, 30));

    const auto bottom = makeNineSlice("yq_ui_settings_bottom.png", {panel_->width(), 0});
    bottom->setAnchor({0, 1});
    put(*panel_, bottom);
    const auto* device = quobi::DeviceHelper::getInstance();
    putFromLeft(*bottom, makeLabel(inCapitals(device->getAppName()), fonts::kBold, 30), bottom->at(0.075f, 0.5f));
    const auto version = makeLabel(std::string("V").append(device->getAppVersion()), fonts::kBold, 30);
    version->setAnchor({1, 0.5f});
    put(*bottom, version, bottom->at(0.925f, 0.5f));
}

void SettingsLayer::listRows(bool soundGroupOpen) {
    isVolumeExpanded_ = soundGroupOpen;
    rows_ = settingsRows(soundGroupOpen);
    tableView_->reload();
}

void SettingsLayer::showing(bool /*isReopened*/) { listRows(false); }

// SlidePanel moves the box up after it has hidden the panel. This function moves the box back, because the box should
// drop in only when the panel opens for the first time.
void SettingsLayer::hidden() { panel_->setY(height() / 2); }

Size SettingsLayer::rowSize(ListView& list, int) { return {list.width(), rowHeight()}; }

Ref<ListRow> SettingsLayer::makeRow(ListView& list, int index) {
    const SettingsRow& setting = rows_[index];
    const Size size = rowSize(list, index);
    const auto row = create<CustomTableViewCell>();

    if (setting.inGroup) row->addChild(create<ColorLayer>(kGroupPaper, size));
    const Color ink = setting.inGroup ? colors::white : palette::kOrangeText;
    putFromLeft(*row, makeLabel(setting.label, fonts::kBold, 20, ink), size.at(0.075f, 0.5f));

    if (setting.kind == SettingsRow::Kind::Switch) {
        const auto icon = makeSprite(settings().getBool(setting.label) ? "oneye_btn.png" : "offeye_btn.png");
        put(*row, icon, {size.width - icon->width() - 10, size.height / 2});
    }
    if (!setting.inGroup) {
        const auto line = makeNineSlice("yq_ui_settings_seprater.png", {0.85f * size.width, 0});
        put(*row, line, {size.width / 2, line->height() / 2});
    }
    return row;
}

void SettingsLayer::allButtonCallback(int index) {
    // A logout removes all panels. This keeps the object alive until the function returns.
    const Ref<SettingsLayer> kept = this;
    const SettingsRow setting = rows_[index];
    if (setting.kind == SettingsRow::Kind::Group) {
        playEffect(isVolumeExpanded_ ? sounds::kPanelClose : sounds::kPanelOpen);
        return listRows(!isVolumeExpanded_);
    }
    setting.act(setting.label);
    if (setting.kind == SettingsRow::Kind::Switch) tableView_->updateRow(index);
}

void SettingsLayer::showCloseButton() {
    if (closeButton_) return;
    const auto cross = makeButton("cross_btn.png", [this] { backButton(); });
    const Vec2 place{panel_->width() - cross->width() / 2, tableView_->height() + cross->height() - 14};
    closeButton_ = putButton(*panel_, cross, place);
}
