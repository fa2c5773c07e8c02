#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "dialogs/lists/alert_kinds.h"
#include "engine/pictures/nine_slice.h"
#include "widgets/kit/lists.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/picture_loads.h"

// A row that shows one alert, with a layout that depends on the alert's category. It also runs the alert's countdown.
// The callbacks receive the alert's id, because the index of a row can change.
class AlertRow : public CustomTableViewCell {
public:
    enum class Button { Action, Close };
    struct Callbacks {
        std::function<void(const std::string& id, Button)> pressed;
        std::function<void(const std::string& id, std::int64_t secondsLeft)> ticked;
        std::function<void(const std::string& id)> expired;
    };

    static constexpr float kMargin = 15;
    static constexpr float kGap = 8;
    static float listWidth();

    AlertRow(const AlertStruct& alert, PictureLoads& loads, Callbacks callbacks);

private:
    void addPromotion(const std::string& url, PictureLoads& loads);
    void addPicture(const AlertStruct& alert, PictureLoads& loads);
    void addTexts(const AlertStruct& alert);
    engine::Ref<QuobiLabel> addButtons(const AlertStruct& alert, float width, engine::Vec2 position);
    void addTimer(const AlertStruct& alert);
    void showTime();
    void tick();

    const AlertKind& kind_;
    const std::string alertId_;
    const Callbacks callbacks_;
    engine::Ref<engine::NineSlice> background_;
    engine::Ref<QuobiLabel> timeLabel_;
    std::int64_t secondsLeft_ = 0;
};

// Returns the height of the row without the gap to the next row.
float calculateHeightOfRow(const AlertStruct& alert);
