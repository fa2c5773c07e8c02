#pragma once

#include "controller/screens/scenes.h"
#include "engine/pictures/progress_node.h"
#include "engine/scene/layer.h"
#include "engine/scene/scene.h"
#include "widgets/pictures/picture_downloads.h"

// The first scene of the game. It shows the company's logo, the title, a fact and a loading bar. It starts the first
// login, and loads pictures and sounds for the other screens. The loading bar is half full when either the intro has
// ended or the server's configuration has arrived. When both have happened, the lobby opens.
class SplashScene : public engine::Layer, public SplashScreen {
public:
    static engine::Ref<engine::Scene> createScene();

    void switchScene() override;

    void onEnterStage() override;
    void onLeaveStage() override;

private:
    void addLoadingBar();
    void addFact();
    void addServerLogo();
    void playIntro();
    void onIntroFinished();
    void updateLoadingBar();
    void loadNextCallback();

    engine::Ref<engine::ProgressNode> loadingBar_;
    PictureDownloads downloads_;
    bool isConfigReceived_ = false;
    bool isIntroFinished_ = false;
    bool isServerLogoShown_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    // Despite its name, asks the player whether to quit the game.
    static void facebookLoginButtonSelector();
    // Sends a request to this URL and ignores the response.
    static void spawnThread(const std::string& url);
};
