#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "controller/screens/dialog.h"
#include "controller/screens/panel.h"
#include "engine/scene/scene.h"

class BannerBoard;

// Creates the scenes, panels and dialogs for the controller, which does not know their classes. The application sets
// the functions. The defaults show nothing.
struct ScreenFactory {
    using SceneMaker = std::function<engine::Ref<engine::Scene>()>;
    using NodeMaker = std::function<engine::Ref<engine::Node>()>;

    // The main layer of each scene implements SplashScreen, LobbyScreen or PlayScreen.
    SceneMaker makeSplashScene = [] { return nullptr; };
    SceneMaker makeLobbyScene = [] { return nullptr; };
    SceneMaker makePlayScene = [] { return nullptr; };

    // The created nodes have no parent yet. Each node implements the interface of its dialog or panel, for example
    // MessageDialog: see DialogSlot and PanelKind.
    std::map<DialogSlot, NodeMaker> dialogMakers;
    std::map<PanelKind, NodeMaker> panelMakers;

    std::function<BannerBoard*()> bannerBoard = [] { return nullptr; };

    // Opens a web page over the running scene. Replaces the page that is already open.
    std::function<void(const std::string& url)> openWebView = [](const std::string&) {};
    std::function<void()> closeWebView = [] {};
    // Returns the URL of the open web page, or nullopt if none is open. The URL is "" while no page is shown, for
    // example before the first page has loaded.
    std::function<std::optional<std::string>()> currentPageUrl = [] { return std::nullopt; };
    std::function<void(const std::string& message, const std::string& detail)> userTapOnRateButton =
        [](const std::string&, const std::string&) {};
};
