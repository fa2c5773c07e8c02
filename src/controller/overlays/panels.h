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

// Creates, shows and removes the full-screen panels, at most one of each kind. The panels are children of the main
// layer. A panel without a parent counts as removed. Example:
//
//     panels_.openPanel<AlertsPanel>(PanelKind::Alerts, [&](AlertsPanel& panel) { panel.setList(alerts_); });
//
// Before a reply handler opens a panel, it should check that the screen is unchanged: see
// PopUpQueue::makeScreenUnchangedCheck.
class Panels {
public:
    Panels(CurrentScreen& screen, Dialogs& dialogs) : screen_(screen), dialogs_(dialogs) {}

    // findPanel returns null if the panel does not exist. findOpenPanel also returns null if the panel is hidden.
    template <class T = Panel>
    T* findPanel(PanelKind kind) const {
        return dynamic_cast<T*>(attachedPanel(kind));
    }
    template <class T = Panel>
    T* findOpenPanel(PanelKind kind) const {
        return isPanelOpen(kind) ? findPanel<T>(kind) : nullptr;
    }
    bool isPanelOpen(PanelKind kind) const;

    // Calls hideAnyOpenLayers() and `fill`, and shows the panel. Creates the panel if there is none. If the panel is
    // already open, only calls `fill`. Returns null if the panel cannot be created.
    template <class T = Panel>
    T* openPanel(PanelKind kind, const std::type_identity_t<std::function<void(T&)>>& fill = nullptr) {
        if (!isPanelOpen(kind)) hideAnyOpenLayers();
        T* panel = findPanel<T>(kind);
        if (!panel) return addPanel<T>(kind, fill);
        if (fill) fill(*panel);
        if (!panel->isOpen()) panel->animateToShow(true);
        return findPanel<T>(kind);
    }
    // Closes the panel with its animation. Returns false if the panel is not open.
    bool closePanel(PanelKind kind);
    // Creates a new panel, calls `fill` and shows the panel without closing panels of other kinds. If the panel has a
    // sound or a menu button, plays the sound and makes the button look pressed. Returns null if the panel cannot be
    // created.
    template <class T = Panel>
    T* addPanel(PanelKind kind, const std::type_identity_t<std::function<void(T&)>>& fill = nullptr) {
        createPanel(kind, [&fill](Panel& panel) {
            if (auto* typed = dynamic_cast<T*>(&panel); typed && fill) fill(*typed);
        });
        return findPanel<T>(kind);
    }
    void removePanel(PanelKind kind);

    std::vector<engine::Node*> getOpenLayers() const;  // panels and dialogs
    // Closes all panels, and the dialogs that close when a panel opens: see behaviorOf.
    void hideAnyOpenLayers();
    void removeAllLayerPtrs();
    // Sets the handler that hideAnyOpenLayers and removeAllLayerPtrs call before they close a panel or dialog.
    void setLayerClosingHandler(std::function<void(const engine::Node& layer)> handler) {
        onLayerClosing_ = std::move(handler);
    }

    // These open the panel, or close it if it is open.
    void showSettingsLayer();
    void showInviteLayer();

private:
    Panel* attachedPanel(PanelKind kind) const;
    void createPanel(PanelKind kind, const std::function<void(Panel&)>& fill);

    CurrentScreen& screen_;
    Dialogs& dialogs_;
    std::array<engine::Weak<Panel>, kPanelKindCount> panelSlots_;
    std::function<void(const engine::Node& layer)> onLayerClosing_ = [](const engine::Node&) {};
};

}  // namespace roles
