/*
 * Looks up the layout, button action and pictures for an alert's category, and formats the time
 * that a countdown has left. A caller may keep the returned reference, because it points into
 * constant data and not into the alert.
 */
#include "dialogs/lists/alert_presentation.h"

#include "protocol/account/admin_messages.h"
#include "widgets/kit/texts.h"

namespace {

using enum AlertPresentation::Layout;
using enum AlertPresentation::ButtonAction;

constexpr AlertPresentation kDefaultPresentation;
// Fields that an entry leaves out keep the defaults of AlertPresentation, so EXTERNAL_REF still
// gets the invite icon and the green button.
constexpr AlertPresentation kAlertPresentations[] = {
    {"TEXT_ALERT", PictureAndTexts},
    {"INTERNAL_REF", Button},
    {"SHARE_VIA", Button},
    {"EXTERNAL_REF", Button, OpenLink},
    {"CONSUMABLE", Button, RemoveAlert},
    {"COUPON", Button, OpenLink, "yq_alert_coupon.png", "yq_alert_couponbg.png"},
    {"ACCEPT_DECLINE", Button, AnswerGift, "yq_alert_senderg.png"},
    {.category = "TIME_BASED", .layout = TimerBar, .countdownField = &AlertStruct::remainingSeconds},
    {.category = "TIMER_CALLBACK",
     .layout = TimerButton,
     .buttonAction = BuyProduct,
     .countdownField = &AlertStruct::buttontext},
    {"PROMOTION_IMAGE", Promotion, OpenLink},
};

}  // namespace

const AlertPresentation& alertPresentationOf(const AlertStruct& alert) {
    for (const AlertPresentation& presentation : kAlertPresentations) {
        if (alert.category == presentation.category) return presentation;
    }
    // A category that is not in the table gets a row with texts and no button.
    return kDefaultPresentation;
}

std::string getRemainingTimeInString(std::int64_t seconds) {
    const TimeSpan span = splitSeconds(seconds);
    return std::to_string(span.days) + " days " + std::to_string(span.hours) + " hours  " +
           std::to_string(span.minutes) + " minutes " + std::to_string(span.seconds) + " seconds";
}
