#pragma once

#include "controller/screens/panel.h"
#include "engine/widgets/list_view.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/panels/slide_panel.h"

// The calendar of the daily bonus, with buttons for free coins and for the coin store. The panel only informs the
// player about the bonus. A tap anywhere except on the buttons closes the panel.
class DailyBonusLayer : public SlidePanelOf<DailyBonusPanel>, public engine::ListSource, public engine::ListDelegate {
public:
    static engine::Ref<DailyBonusLayer> createDailyBonus() { return engine::create<DailyBonusLayer>(); }

    DailyBonusLayer();

    void setList(LoyaltyBonusStruct bonus) override;
    void setTapJoyStatus(bool offerWall) override;

private:
    void addCalendar();
    void addCoinButtons();
    static void freeChipsButtonSelector();
    void buyChipsButtonSelector();

    void onShow(bool isReopened) override;

    int rowCount(engine::ListView&) override { return static_cast<int>(dailyBonus_.dailyBonuses.size()); }
    engine::Size rowSize(engine::ListView&, int) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void onRowTapped(engine::ListView&, engine::ListRow&) override { animateToShow(false); }

    LoyaltyBonusStruct dailyBonus_;
    engine::Ref<engine::ListView> dayList_;
    engine::Ref<engine::MenuItem> freeCoinsButton_;
    engine::Ref<engine::MenuItem> buyCoinsButton_;
    engine::Ref<QuobiLabel> reminderLabel_;
};
