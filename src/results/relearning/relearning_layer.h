#pragma once

#include <array>

#include "controller/screens/panel.h"
#include "protocol/game/relearning.h"
#include "widgets/panels/slide_panel.h"

// The knowledge meter. It shows how well the player has answered so far, and has a button that starts a relearning
// game. Closing the layer in the game scene returns to the lobby. Main thread only.
class RelearningLayer : public SlidePanelOf<RelearningPanel> {
public:
    static engine::Ref<RelearningLayer> createRelearningLayer() { return engine::create<RelearningLayer>(); }

    RelearningLayer();

    // Call this before the layer enters the stage, because its content is created then.
    void setData(const RelearningStruct& statistics, bool showChanges, bool celebrate) override;

    void onEnterStage() override;

private:
    void createUI();
    void addBanner(float bannerHeight);
    // Each of the next three functions returns a node that it has added, so that the caller can place other nodes above
    // or below that node.
    engine::Node& addKnowledgeMeter(const engine::Node& nodeAbove);
    engine::Node& addAnswerCounts(const engine::Node& nodeAbove);
    engine::Node& addStartButton(engine::Node& area);
    void addDescription(const engine::Node& nodeAbove, const engine::Node& nodeBelow);
    void addServerMessage();
    void showChanges();

    void purchaseButton();
    void onHide() override;

    RelearningStruct statistics_;
    bool shouldShowCountChanges_ = false;
    bool shouldCelebrate_ = false;
    engine::Ref<engine::Node> panel_;
    std::array<engine::Ref<engine::Node>, 3> answerCountBoxes_;  // the numbers of all, of wrong and of correct answers
};
