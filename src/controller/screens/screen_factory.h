#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "controller/screens/dialog.h"
#include "controller/screens/panel.h"
#include "engine/scene/scene.h"

class BannerBoard;

// The makers of all that the controller puts on the stage. The application fills the slots; one that is left as it is
// shows nothing, and the game goes on without it.
struct ScreenFactory {
    using SceneMaker = std::function<engine::Ref<engine::Scene>()>;
    using NodeMaker = std::function<engine::Ref<engine::Node>()>;

    // Their main layers are a SplashScreen, a LobbyScreen and a PlayScreen.
    SceneMaker splash = [] { return nullptr; };
    SceneMaker lobby = [] { return nullptr; };
    SceneMaker play = [] { return nullptr; };

    // Nodes without a parent, each with the interface that is named beside its slot or kind.
    std::map<DialogSlot, NodeMaker> dialogs;
    std::map<PanelKind, NodeMaker> panels;

    std::function<BannerBoard*()> banners = [] { return nullptr; };

    // Over the running scene, in place of a page that is open there.
    std::function<void(const std::string& url)> openWebView = [](const std::string&) {};
    std::function<void()> closeWebView = [] {};
    // Of the page that is open there, if one is; it may be "" until that has loaded.
    std::function<std::optional<std::string>()> pageAddress = [] { return std::nullopt; };
    std::function<void(const std::string& message, const std::string& detail)> userTapOnRateButton =
        [](const std::string&, const std::string&) {};
};
