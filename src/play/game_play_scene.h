/*
 * Declares the game screen, which is a layer of the engine and also the PlayScreen through which
 * the controller reaches it. Its parts have different lifetimes: the layout and the backdrop come
 * with the scene, while sound, header and clouds are made on entering the stage. The rest is in
 * RunningGame, which exists only between beginPlay() and onLeaveStage(). Methods that can be
 * called outside that time check runningGame_ first.
 */
#pragma once

#include <memory>
#include <string>

#include "controller/screens/scenes.h"
#include "engine/scene/layer.h"
#include "engine/scene/scene.h"
#include "play/play_layout.h"
#include "table/yarvel_animations.h"

class Backdrop;
class CloudCurtain;
class PlayHeader;
class GameSound;
class YarvelGame;

// The screen on which a game is played. It handles the table's events one after the other, and passes most of them to a
// flow or a widget (see play_scene_widgets.h). Main thread only.
class GamePlayScene : public engine::Layer, public PlayScreen {
public:
    static engine::Ref<engine::Scene> createScene();
    GamePlayScene();
    ~GamePlayScene() override;

    void onEnterStage() override;
    void onLeaveStage() override;

    // Entry point for the table's events, which are applied at once.
    void updateUIOnNetworkEvent(const YarvelAnimations& event) override { applyAnimatedMoves(event); }
    // Ignored here. New pictures come through refreshPlayerAvatar() and updateGamePlayPageView().
    void updateAvatarForID(const std::string&) override {}
    void activatePlayer(const std::string& playerId) override;
    void reSyncGame() override;
    void showAchievementUnlocked(const AchievementsInfoStruct& achievement) override;
    void showMainPlayerHolder() override;
    void settingsStatusChangedFor(const std::string&) override {}
    void showWebView(const std::string& url) override;

    int getCurrentMenu() const override;
    void resetButtons() override;
    void createElementsIfMissing() override;
    void showOrHideOffLineLayer(bool show) override;
    void animateInTransitionalClouds(double seconds) override;
    void refreshPlayerAvatar() override;
    void updateGamePlayPageView(const std::string& playerId, const std::string& picturePath,
                                const std::string& pictureUrl) override;
    void addEmoticonChatToPageView(const std::string& playerId, const std::string& emoticon) override;
    void addPowerUpUsedToPageView(const std::string& playerId, const std::string& powerUp) override;
    YarvelPageView* getYarvelPageViewInstance() override;
    bool isResultShown() const override;
    bool isRankingVisible() const override;
    void updateChips() override;
    void deselectResultMenuItems(int tag, bool pressed) override;
    void onShareClosed() override;

private:
    // Only declared here, so that users of this header do not depend on the flows and widgets.
    struct RunningGame;

    void showHeaderElements();
    void beginPlay();
    void addOfflineLayer();
    void animateOutTransitionalClouds(double seconds);
    void soundCallback(bool fromSpeaker);
    void backCallback();
    void backButton();
    void leaveTable();
    void goToGameSelectionScheduler();

    void scheduleGameUpdate() { updateGame(); }
    void updateGame();
    void applyAnimatedMoves(const YarvelAnimations& event);
    void showCurrentTableState();
    void showLobbyUnlessResultShown();
    void setYarvelGame(const YarvelGame& game);
    void showWinner(const YarvelGameResult& result);
    void removeResultLayer();

    // Declared first and therefore destroyed last, because the widgets receive a reference to it.
    // For the same reason, sound_ and header_ stand before runningGame_.
    const PlayLayout layout_;
    std::unique_ptr<Backdrop> backdrop_;
    std::unique_ptr<GameSound> sound_;
    std::unique_ptr<PlayHeader> header_;
    // Null until the player is logged in, and after the scene has been left.
    std::unique_ptr<RunningGame> runningGame_;
    engine::Ref<CloudCurtain> cloudCurtain_;
    // Set in beginPlay(), so it may be used only once runningGame_ exists.
    engine::Ref<engine::Node> offlineLayer_;
};
