#pragma once

#include "controller/screens/scenes.h"
#include "engine/pictures/progress_node.h"
#include "engine/scene/layer.h"
#include "engine/scene/scene.h"
#include "widgets/pictures/picture_loads.h"

// The first scene: the maker's logo, the title, a fact and a loading bar. It starts the first login and loads what all
// screens need. The bar's one half is the intro and the other the server's configuration; when it is full, the lobby
// comes.
class SplashScene : public engine::Layer, public SplashScreen {
public:
    static engine::Ref<engine::Scene> createScene();

    void switchScene() override;

    void enter() override;
    void leave() override;

private:
    void addLoadingBar();
    void addFact();
    void addServerLogo();
    void playIntro();
    void finishIntro();
    void fillBar();
    void loadNextCallback();

    engine::Ref<engine::ProgressNode> loadingBar_;
    PictureLoads loads_;
    bool configReceived_ = false;
    bool introFinished_ = false;
    bool serverLogoShown_ = false;

public:  // Spare: nothing calls these.
    // Does what the back key does.
    static void facebookLoginButtonSelector();
    // Fetches it and drops the answer.
    static void spawnThread(const std::string& address);
};
