#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "dialogs/lists/alert_presentation.h"
#include "engine/pictures/nine_slice.h"
#include "widgets/kit/lists.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/picture_downloads.h"

// A row that shows one alert, with a layout that depends on the alert's category. It also runs the alert's countdown.
// The callbacks receive the alert's id, because the index of a row can change.
class AlertRow : public CustomTableViewCell {
public:
    enum class Button { Action, Close };
    struct Callbacks {
        std::function<void(const std::string& id, Button)> onButtonPressed;
        std::function<void(const std::string& id)> onExpired;
    };

    static constexpr float kSideMargin = 15;
    static constexpr float kRowGap = 8;
    static float listWidth();

    AlertRow(const AlertStruct& alert, PictureDownloads& downloads, Callbacks callbacks);

private:
    void addPromotionPicture(const std::string& url, PictureDownloads& downloads);
    void addPicture(const AlertStruct& alert, PictureDownloads& downloads);
    void addHeadingAndMessage(const AlertStruct& alert);
    engine::Ref<QuobiLabel> addButtonsAndGetCaption(const AlertStruct& alert, float width, engine::Vec2 position);
    void addCountdown(const AlertStruct& alert);
    void updateCountdownLabel();
    void updateCountdown();
    std::int64_t secondsLeft() const;

    const AlertPresentation& presentation_;
    const std::string alertId_;
    const Callbacks callbacks_;
    engine::Ref<engine::NineSlice> background_;
    engine::Ref<QuobiLabel> countdownLabel_;
    std::int64_t countdownSeconds_ = 0;
    std::uint64_t countdownStartMs_ = 0;  // on the clock of talk_base::Time()
};

// Returns the height of the row without the gap to the next row.
float calculateHeightOfRow(const AlertStruct& alert);
