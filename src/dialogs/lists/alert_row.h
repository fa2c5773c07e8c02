#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "dialogs/lists/alert_kinds.h"
#include "engine/pictures/nine_slice.h"
#include "widgets/kit/lists.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/picture_loads.h"

// One alert of the inbox, laid out by its kind. It runs the alert's countdown, and tells of all by the alert's id,
// since rows change their places.
class AlertRow : public CustomTableViewCell {
public:
    enum class Button { Action, Close };
    struct Callbacks {
        std::function<void(const std::string& id, Button)> pressed;
        std::function<void(const std::string& id, std::int64_t secondsLeft)> ticked;
        std::function<void(const std::string& id)> expired;
    };

    static constexpr float kMargin = 15;  // at either side
    static constexpr float kGap = 8;      // between two rows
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

// Without the gap.
float calculateHeightOfRow(const AlertStruct& alert);
