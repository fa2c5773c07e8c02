#pragma once

#include <cstdint>
#include <vector>

#include "controller/screens/panel.h"
#include "protocol/game/relearning.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/panels/product_list.h"
#include "widgets/panels/slide_panel.h"

// The pause in relearning: what has been done, how long until the next questions, and what can be bought instead of
// waiting. Closing it during a relearning game leaves the table for the knowledge meter. Main thread only.
class RelearningPopupLayer : public SlidePanelOf<RelearningPopupPanel> {
public:
    static engine::Ref<RelearningPopupLayer> createRelearningPopup() { return engine::create<RelearningPopupLayer>(); }

    RelearningPopupLayer();

    // It copies the products that the summary names. The figures are those it has when it enters the stage.
    void setData(const RelearningGameplayPopupStruct& summary, SharedProducts products) override;

    void enter() override;

private:
    void build();
    void addFigures();
    void addCountdown();
    void addOffers();
    // A length of the drawing, which is 506 by 900, on this screen.
    float across(float length) const { return width() * length / 506; }
    float up(float length) const;

    void tick();
    void showRemainingTime();
    void showing(bool again) override;
    void hiding() override;

    RelearningGameplayPopupStruct summary_;
    std::vector<ProductInfoStruct> offers_;
    std::int64_t remainingSeconds_ = 0;
    engine::Ref<engine::Node> panel_;
    engine::Ref<QuobiLabel> countdown_;
    engine::Ref<ProductList> list_;
};
