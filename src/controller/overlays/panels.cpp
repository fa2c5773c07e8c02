/*
 * Builds full-screen panels with the screen factory's makers, attaches them to the main layer, and
 * closes or removes them. A weak slot per kind refers to the current panel, which counts only
 * while its node has a parent. The bulk closing methods report an open layer to the closing
 * handler before they close it, which lets PopUpQueue queue its pop-up again.
 */
#include "controller/overlays/panels.h"

#include "controller/base/current_screen.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panel_sounds.h"
#include "controller/screens/main_layer_z.h"
#include "controller/screens/screen_factory.h"
#include "engine/sound/audio.h"

namespace roles {
namespace {

struct PanelPresentation {
    int zOrder;
    bool playsSound;
    int menuTag = 0;  // tag of the menu button that looks pressed while the panel is open, or 0
};

constexpr PanelPresentation presentationOf(PanelKind kind) {
    switch (kind) {
        case PanelKind::Achievements:
            return {main_layer_z::kPanel, true, menu_tag::kAchievements};
        case PanelKind::Alerts:
            return {main_layer_z::kPanel, true, menu_tag::kAlerts};
        case PanelKind::LeaderBoard:
            return {main_layer_z::kPanel, false, menu_tag::kLeaderboard};
        case PanelKind::Invite:
        case PanelKind::Nearby:
            return {main_layer_z::kPanel, false};
        case PanelKind::EnergyStore:
        case PanelKind::CoinStore:
        case PanelKind::PowerUpStore:
            return {main_layer_z::kForeground, true};
        case PanelKind::Settings:
        case PanelKind::HeadToHead:
            return {main_layer_z::kFrontPanel, true};
        case PanelKind::DailyBonus:
            return {main_layer_z::kDailyBonus, false};
        case PanelKind::Relearning:
        case PanelKind::RelearningPopup:
        case PanelKind::Paywall:
            return {main_layer_z::kDialog, true};
        case PanelKind::Chat:
            return {main_layer_z::kChat, false};
    }
    // Reached only for a value without a case above: z-order 0, no sound and no menu button.
    return {};
}

// The result indexes panelSlots_, so the kind must be below kPanelKindCount.
std::size_t indexOf(PanelKind kind) { return static_cast<std::size_t>(kind); }

}  // namespace

Panel* Panels::attachedPanel(PanelKind kind) const {
    Panel* panel = panelSlots_[indexOf(kind)].get();
    return panel && panel->node().parent() ? panel : nullptr;
}

bool Panels::isPanelOpen(PanelKind kind) const {
    Panel* panel = attachedPanel(kind);
    return panel && panel->isOpen();
}

// Does not call the closing handler, so PopUpQueue treats a pop-up closed this way as finished.
bool Panels::closePanel(PanelKind kind) {
    Panel* panel = findOpenPanel(kind);
    if (!panel) return false;
    // Keeps the node alive until the animation call returns, even if that call detaches it.
    const engine::Ref<engine::Node> held = &panel->node();
    panel->animateToShow(false);
    return true;
}

void Panels::createPanel(PanelKind kind, const std::function<void(Panel&)>& fill) {
    const auto& makers = screen_.factory().panelMakers;
    const auto maker = makers.find(kind);
    engine::Node* host = screen_.mainLayer();
    if (!host || maker == makers.end()) return;
    const engine::Ref<engine::Node> node = maker->second();
    Panel* panel = engine::as<Panel>(node);
    if (!panel) return;

    // The old panel goes only once the new one exists, so a failed creation leaves it in place.
    // This must precede the slot assignment, because removePanel clears the slot.
    removePanel(kind);
    panelSlots_[indexOf(kind)] = panel;
    // The panel has no parent yet, so findPanel returns null for this kind while `fill` runs.
    fill(*panel);
    const PanelPresentation presentation = presentationOf(kind);
    host->addChild(node, presentation.zOrder);
    if (presentation.menuTag) screen_.UnselectMenuItems(presentation.menuTag, true);
    if (presentation.playsSound) engine::playEffect(kPanelOpenSound);
}

void Panels::removePanel(PanelKind kind) {
    Panel* panel = attachedPanel(kind);
    panelSlots_[indexOf(kind)] = nullptr;
    if (!panel) return;
    // Detaching may drop the last other reference, so this one keeps the node valid during the
    // call.
    const engine::Ref<engine::Node> held = &panel->node();
    if (auto* chat = dynamic_cast<ChatPanel*>(panel)) chat->closeKeyboard();
    held->removeFromParent();
    if (const int tag = presentationOf(kind).menuTag) screen_.UnselectMenuItems(tag, false);
}

// Dialogs come before panels, and PopUpQueue takes the first entry as the layer its pop-up opened.
// Hidden dialogs are included, hidden panels are not.
std::vector<engine::Node*> Panels::getOpenLayers() const {
    std::vector<engine::Node*> layers;
    for (int slot = 0; slot < kDialogSlotCount; ++slot) {
        if (Dialog* dialog = dialogs_.findDialog(static_cast<DialogSlot>(slot))) layers.push_back(&dialog->node());
    }
    for (int kind = 0; kind < kPanelKindCount; ++kind) {
        if (Panel* panel = findOpenPanel(static_cast<PanelKind>(kind))) layers.push_back(&panel->node());
    }
    return layers;
}

// Looks up each panel immediately before closing it, because closing a panel may remove other panels.
void Panels::hideAnyOpenLayers() {
    for (int index = 0; index < kPanelKindCount; ++index) {
        const auto kind = static_cast<PanelKind>(index);
        if (Panel* panel = findOpenPanel(kind)) onLayerClosing_(panel->node());
        closePanel(kind);
    }
    for (int index = 0; index < kDialogSlotCount; ++index) {
        const auto slot = static_cast<DialogSlot>(index);
        Dialog* dialog = dialogs_.findDialog(slot);
        // A dialog that stays open is not reported either, otherwise its pop-up would be queued
        // again while still visible.
        if (!dialog || !behaviorOf(slot).closesOnPanelOpening) continue;
        onLayerClosing_(dialog->node());
        dialogs_.dismissDialog(slot);
    }
    screen_.unselectAllMenuItems();
}

// Also removes hidden panels, but reports only open ones. Dialogs stay.
void Panels::removeAllLayerPtrs() {
    for (int index = 0; index < kPanelKindCount; ++index) {
        const auto kind = static_cast<PanelKind>(index);
        if (Panel* panel = findOpenPanel(kind)) onLayerClosing_(panel->node());
        removePanel(kind);
    }
}

void Panels::showSettingsLayer() {
    // For a hidden panel closePanel returns false, so openPanel shows the existing one again.
    if (!closePanel(PanelKind::Settings)) openPanel(PanelKind::Settings);
}

void Panels::showInviteLayer() {
    if (!closePanel(PanelKind::Invite)) openPanel(PanelKind::Invite);
}

}  // namespace roles
