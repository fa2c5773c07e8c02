#pragma once

#include <functional>

#include "engine/scene/layer.h"

class AutoReplayPanel;
class ReplayBar;
class TopBar;
struct YarvelGameResult;

// The result of a game, shown over the game scene or the lobby. It shows the ranking, the local player's card, the
// rewards and the replay bar, which returns to the lobby or starts the next game. After a relearning game, and after a
// tournament that has a web page for its result, the layer is empty and handles only the back key. Main thread only.
//
//     result_ = put(*this, ResultLayer::createResult(), {}, 100);
//     result_->setResultList(result);
class ResultLayer : public engine::Layer {
public:
    static engine::Ref<ResultLayer> createResult() { return engine::create<ResultLayer>(); }

    ResultLayer();
    ~ResultLayer() override;

    // Call this once, after the layer has been added to the scene. `result` is needed only during the call.
    void setResultList(const YarvelGameResult& result);
    void updateChips();
    // Returns whether the ranking is shown, and the treasure chest has disappeared.
    bool isRankingVisible() const { return topBar_ && !isTreasurePending_; }

    // These functions do nothing, because the replay bar has no buttons for achievements, the leaderboard and sharing.
    void deselectMenuItems(int /*tag*/, bool /*pressed*/) {}
    void onShareClosed() {}

    void onEnterStage() override;
    void onLeaveStage() override;

private:
    void showReplayLayer(const YarvelGameResult& result);
    void showResultUI(const YarvelGameResult& result);
    void addAutoReplayPanel(const YarvelGameResult& result);

    void onKeyReleased(engine::KeyEvent& key) const;
    void confirmAndLeave(std::function<void()> leave) const;
    void playAgain();
    void onAutoReplaySwitched(bool isOn);
    void schedulerCallBack();

    engine::ActionHandle ignoreTapsTimer_;
    bool isTreasurePending_ = false;
    // These members are null while the layer is empty.
    engine::Ref<TopBar> topBar_;
    engine::Ref<ReplayBar> replayBar_;
    engine::Ref<AutoReplayPanel> autoReplayPanel_;  // also null if the server does not offer auto replay
};
