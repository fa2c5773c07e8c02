#pragma once

#include "engine/scene/layer.h"

class AutoReplayPanel;
class ReplayBar;
class TopBar;
struct YarvelGameResult;

// The end of a game, laid over the play scene or the lobby: it puts up the ranking, the own card, the rewards and the
// replay bar, and leads home or into the next game. Under a tournament's page or the knowledge meter it stays empty,
// and hears only the back key. Main thread only.
//
//     result_ = put(*this, ResultLayer::createResult(), {}, 100);
//     result_->setResultList(result);
class ResultLayer : public engine::Layer {
public:
    static engine::Ref<ResultLayer> createResult() { return engine::create<ResultLayer>(); }

    ResultLayer();
    ~ResultLayer() override;

    // Once, after the layer has been added. What it needs of the record it copies.
    void setResultList(const YarvelGameResult& result);
    void updateChips();

    // For the buttons of achievements, leaderboard and sharing, of which the replay bar has none.
    void deselectMenuItems(int /*tag*/, bool /*pressed*/) {}
    void onShareClosed() {}

    void enter() override;
    void leave() override;

private:
    void showReplayLayer(const YarvelGameResult& result);
    void showResultUI(const YarvelGameResult& result);
    void offerAutoReplay(const YarvelGameResult& result);

    static void onKeyReleased(engine::Key& key);
    void playAgain();
    void reportAutoReplay(bool on);
    void schedulerCallBack();

    engine::Ref<TopBar> topBar_;  // null while the layer is empty, like the next
    engine::Ref<ReplayBar> replayBar_;
    engine::Ref<AutoReplayPanel> autoReplay_;  // null when the server offers none
};
