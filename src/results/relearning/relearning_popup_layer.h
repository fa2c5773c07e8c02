#pragma once

#include <cstdint>
#include <vector>

#include "controller/screens/panel.h"
#include "protocol/game/relearning.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/panels/product_list.h"
#include "widgets/panels/slide_panel.h"

// Appears when the player must wait for the next relearning questions. It shows the player's progress, the remaining
// time, and products that end the wait. Closing it during a relearning game leaves the table and opens the knowledge
// meter. Main thread only.
class RelearningPopupLayer : public SlidePanelOf<RelearningPopupPanel> {
public:
    static engine::Ref<RelearningPopupLayer> createRelearningPopup() { return engine::create<RelearningPopupLayer>(); }

    RelearningPopupLayer();

    // Call this before the layer enters the stage. Later calls update only the products and the remaining time. Copies
    // those `products` that `summary` lists.
    void setData(const RelearningGameplayPopupStruct& summary, SharedProducts products) override;

    void onEnterStage() override;

private:
    void createContent();
    void addStatistics();
    void addCountdown();
    void addOffers();
    // These functions convert a length in the design, which is 506 by 900 points, to a length on this screen.
    float toScreenWidth(float designLength) const { return width() * designLength / 506; }
    float toScreenHeight(float designLength) const;

    void countDownOneSecond();
    void showRemainingTime();
    void onShow(bool isReopened) override;
    void onHide() override;

    RelearningGameplayPopupStruct progressSummary_;
    std::vector<ProductInfoStruct> offers_;
    std::int64_t remainingSeconds_ = 0;
    engine::Ref<engine::Node> panel_;
    engine::Ref<QuobiLabel> countdownLabel_;
    engine::Ref<ProductList> offerList_;
};
