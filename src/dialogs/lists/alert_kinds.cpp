/*
 * Maps an alert's category to a fixed entry that tells how its row looks and what its button does,
 * and writes a number of seconds as countdown text. The entries live in a constant table, so the
 * returned reference stays valid after the alert is gone.
 */
#include "dialogs/lists/alert_kinds.h"

#include "protocol/account/admin_messages.h"
#include "widgets/kit/texts.h"

namespace {

using enum AlertKind::Layout;
using enum AlertKind::Press;

constexpr AlertKind kUnknown;
// Fields that an entry leaves out keep the defaults of AlertKind. TIMER_CALLBACK reads its seconds
// from `buttontext`, so there that field is not a caption.
constexpr AlertKind kKinds[] = {
    {"TEXT_ALERT", Plain},
    {"INTERNAL_REF", Button},
    {"SHARE_VIA", Button},
    {"EXTERNAL_REF", Button, OpensLink},
    {"CONSUMABLE", Button, Removes},
    {"COUPON", Button, OpensLink, "yq_alert_coupon.png", "yq_alert_couponbg.png"},
    {"ACCEPT_DECLINE", Button, AnswersGift, "yq_alert_senderg.png"},
    {.category = "TIME_BASED", .layout = TimerBar, .seconds = &AlertStruct::remainingSeconds},
    {.category = "TIMER_CALLBACK", .layout = TimerButton, .press = Buys, .seconds = &AlertStruct::buttontext},
    {"PROMOTION_IMAGE", Promotion, OpensLink},
};

}  // namespace

const AlertKind& kindOf(const AlertStruct& alert) {
    for (const AlertKind& kind : kKinds) {
        if (alert.category == kind.category) return kind;
    }
    return kUnknown;
}

std::string getRemainingTimeInString(std::int64_t seconds) {
    const TimeSpan span = splitSeconds(seconds);
    return std::to_string(span.days) + " days " + std::to_string(span.hours) + " hours  " +
           std::to_string(span.minutes) + " minutes " + std::to_string(span.seconds) + " seconds";
}
