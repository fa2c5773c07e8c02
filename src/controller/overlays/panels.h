#pragma once

#include <array>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "controller/screens/panel.h"
#include "engine/core/object.h"

namespace roles {

class CurrentScreen;
class Dialogs;

// The full-screen panels: at most one of each kind, and one open at a time. All belong to the main layer, whoever asked
// for them; one that has lost its parent counts as absent. A role presents its panel so:
//
//     panels_.openPanel<AlertsPanel>(PanelKind::Alerts, [&](AlertsPanel& panel) { panel.setList(alerts_); });
//
// Where a reply opens one, News::attention tells whether it still may.
class Panels {
public:
    Panels(CurrentScreen& screen, Dialogs& dialogs) : screen_(screen), dialogs_(dialogs) {}

    // Null when there is none; for the second, also while it is hidden.
    template <class T = Panel>
    T* findPanel(PanelKind kind) const {
        return dynamic_cast<T*>(heldPanel(kind));
    }
    template <class T = Panel>
    T* findOpenPanel(PanelKind kind) const {
        return isPanelOpen(kind) ? findPanel<T>(kind) : nullptr;
    }
    bool isPanelOpen(PanelKind kind) const;

    // Has the panel filled and shows it in place of all else that is open: the one that there is, else a new one. One
    // that is open already is only filled anew. Null when none can be made.
    template <class T = Panel>
    T* openPanel(PanelKind kind, const std::type_identity_t<std::function<void(T&)>>& fill = nullptr) {
        if (!isPanelOpen(kind)) hideAnyOpenLayers();
        T* panel = findPanel<T>(kind);
        if (!panel) return addPanel<T>(kind, fill);
        if (fill) fill(*panel);
        if (!panel->isOpen()) panel->animateToShow(true);
        return findPanel<T>(kind);
    }
    // As the player does, such as by a button that stays in reach beside the panel. False when it is not open.
    bool closePanel(PanelKind kind);
    // Over what is open: makes a new one, has it filled, and adds it at its z order, with its sound and its menu button
    // pressed. Null when none can be made.
    template <class T = Panel>
    T* addPanel(PanelKind kind, const std::type_identity_t<std::function<void(T&)>>& fill = nullptr) {
        makePanel(kind, [&fill](Panel& panel) {
            if (auto* typed = dynamic_cast<T*>(&panel); typed && fill) fill(*typed);
        });
        return findPanel<T>(kind);
    }
    void removePanel(PanelKind kind);

    std::vector<engine::Node*> openLayers() const;  // panels and dialogs
    // Panels, and the dialogs that can be left without an answer.
    void hideAnyOpenLayers();
    void removeAllLayerPtrs();
    // Hears of each open layer that these two are about to take from the player.
    void watchGivingWay(std::function<void(const engine::Node& layer)> watch) { givesWay_ = std::move(watch); }

    // Each closes its panel when that is open.
    void showSettingsLayer();
    void showInviteLayer();

private:
    Panel* heldPanel(PanelKind kind) const;
    void makePanel(PanelKind kind, const std::function<void(Panel&)>& fill);

    CurrentScreen& screen_;
    Dialogs& dialogs_;
    std::array<engine::Weak<Panel>, kPanelKinds> panelSlots_;
    std::function<void(const engine::Node& layer)> givesWay_ = [](const engine::Node&) {};
};

}  // namespace roles
