/*
 * Pushes the operator's messages to a person and handles the answers to them. Banners and alerts
 * go out through sendAdminMessage, while the daily bonus and the deletion reminder build their own
 * queries. An open gift is an id in the account's open_gift_alert_ids: sendAlerts adds it,
 * resendOpenGiftAlerts sends it again, and handleGiftReply removes it. A planned deletion is kept
 * in deletion_time, where 0 means that there is none, and it must be set before describeDeletion
 * works out the remaining time.
 */
#include "practice/handlers/notifications.h"

#include <ctime>

#include "practice/handlers/shop.h"
#include "practice/state/catalogue.h"

namespace practice {
namespace {

constexpr std::string_view admin_space = "quobi:game:adminmessage";
// Indexed by the streak minus one. The length of this table is also the number of days after which
// the bonuses start over.
constexpr int bonus_by_day[] = {100, 150, 200, 300, 400, 600, 1000};
constexpr Millis deletion_delay = 7 * one_day;
constexpr int banner_seconds = 4;
constexpr int gift_energy = 1;
constexpr std::string_view gift_category = "ACCEPT_DECLINE";
constexpr std::string_view accept_caption = "Accept";  // The client's reply contains this text as the action.

// The client replaces the word "time" with the remaining time.
constexpr std::string_view deletion_notice = "Your account will be deleted in time.";

// Returns the local date as the number of days since 1970.
std::int64_t today(const ServerState& state) {
    const std::time_t now = wholeSeconds(state.scheduler.now());
    std::tm local{};
    localtime_r(&now, &local);
    // Adding the offset from UTC makes the day change at local midnight. At 23:00 UTC on day 0 and
    // an offset of two hours, 82800 + 7200 = 90000 seconds, which gives day 1.
    return (now + local.tm_gmtoff) / wholeSeconds(one_day);
}

Xml button(std::string_view name, std::string_view caption, std::string_view link = "") {
    return makeElement(name, {{"buttontext", caption}, {"actionlink", link}});
}

// The button that keeps the account must come second, because the client treats the second button as the positive
// answer.
Xml withDeletionButtons(Xml element, std::string_view name) {
    return element.add(
        {button(name, "OK"), button(name, "Keep it", "quobiyarvel://play?delete_account_request_cancel=1")});
}

// Needs a planned deletion, because it sends the seconds that remain. Right after the scheduling
// these are seven days, or 604800 seconds.
Xml describeDeletion(Xml element, const ServerState& state, const Account& person) {
    element.add({{"time", wholeSeconds(person.deletion_time - state.scheduler.now())}});
    return withDeletionButtons(element, "button2");
}

void handleDeletion(ServerState& state, const Request& request) {
    auto& person = request.person();
    if (request.text("reject") == "true") {
        person.deletion_time = 0;
        return request.accept({{"reject", true}, {"message1", "Your account stays. Welcome back!"}});
    }
    scheduleAccountDeletion(state, person);
    const auto reply = request.reply({{"reject", false},
                                      {"message1", "We will delete your account in a week, with all its coins."},
                                      {"message2", deletion_notice}});
    request.answer(describeDeletion(withDeletionButtons(reply, "button1"), state, person));
}

void handleGiftReply(ServerState& state, const Request& request) {
    // erase returns 0 if the id is unknown or has been answered before, so one gift cannot give
    // its energy twice.
    if (!request.person().open_gift_alert_ids.erase(request.text("alertid"))) {
        return request.refuseWithErrorCode(400, "This gift is gone.");
    }
    request.accept();
    // Any other action counts as a decline. The gift has been removed by now in both cases.
    if (request.text("action") == accept_caption) addEnergy(state, request.person(), gift_energy);
}

// Derives the ids of all alerts from the id of the gift, so that an alert has the same id when it is sent again. By
// this id the client recognizes an alert that has been read.
void sendAlertsWithGift(const std::string& gift, ServerState& state, const Account& person) {
    const auto alert = [&](std::string_view category, std::string_view head, std::string_view message,
                           std::string_view caption = "", std::string_view action = "") {
        // The gift's own alert carries the bare id, because handleGiftReply looks up exactly that
        // id. With the gift "gift-7", the coupon's alert gets the id "gift-7-COUPON".
        return makeElement("alert", {{"alertid", category == gift_category ? gift : gift + "-" + std::string(category)},
                                     {"category", category},
                                     {"head", head},
                                     {"message", message},
                                     {"buttontext", caption},
                                     {"callto", action}});
    };
    // There must be at least one robot friend, because back() is undefined for an empty list.
    const auto& giver = *state.robots.friends().back();
    const auto help = state.url("/help");
    sendAdminMessage(
        state, person, "alert",
        {
            alert(gift_category, "A gift!", giver.name + " sends you energy.", accept_caption, "consumable")
                .add({{"button2text", "Decline"}, {"senderID", giver.id}, {"energyup", gift_energy}}),
            alert("TEXT_ALERT", "Welcome", "This is the practice server. Nothing here costs real money."),
            alert("INTERNAL_REF", "Low on coins?", "The store is open.", "Store", "coinstore"),
            alert("EXTERNAL_REF", "New here?", "Read how the game is played.", "Read",
                  "quobiyarvel://play?openweb=internal&url=" + help),
            alert("CONSUMABLE", "A tip", "Even a right answer can be too slow.", "Got it"),
            alert("SHARE_VIA", "Tell a friend", "It is more fun together.", "Share", "whatsapp"),
            alert("COUPON", "Your coupon", "Good for one look at the rules.", "OWL-42", help),
            // The server cannot send the remaining time of this alert. So the client always shows the alert as expired,
            // and the text must say the same.
            alert("TIME_BASED", "Happy hour", "Sorry, this one is over."),
            alert("TIMER_CALLBACK", "Hurry!", "A heap of coins.", "3600", products().front().id),
            alert("PROMOTION_IMAGE", "", "", "", help).add({{"imageurl", state.artUrl("promotion.png")}}),
        });
}

}  // namespace

void registerNotificationHandlers(ServerState& state, RequestHandlers& handlers) {
    handlers["rbz:iq:deletedata"] = std::bind_front(handleDeletion, std::ref(state));
    handlers["yarvel:iq:acceptsendenergy"] = std::bind_front(handleGiftReply, std::ref(state));
}

void sendAdminMessage(ServerState& state, const Account& person, std::string_view type, Xml::Children fields) {
    state.connections.push(person, makeQuery(admin_space, {{"type", type}}).add(fields));
}

void sendBanner(ServerState& state, const Account& person, std::string_view text) {
    sendAdminMessage(state, person, "notification", {{"message", text}, {"notification_timeout", banner_seconds}});
}

void sendAlerts(ServerState& state, Account& person) {
    // The id is stored before the alerts go out, so that the reply to them finds it.
    sendAlertsWithGift(*person.open_gift_alert_ids.insert("gift-" + state.createId()).first, state, person);
}

void resendOpenGiftAlerts(ServerState& state, const Account& person) {
    // Each open gift brings its own full set, so two open gifts lead to two messages with ten
    // alerts each.
    for (const auto& gift : person.open_gift_alert_ids) sendAlertsWithGift(gift, state, person);
}

void payDailyBonusIfDue(ServerState& state, Account& person) {
    // Local dates are compared, so the next bonus is due from midnight on, not 24 hours after the
    // last one. While the person is offline nothing changes, and the bonus stays due.
    if (person.last_daily_bonus_day < today(state) && state.connections.isOnline(person)) payDailyBonus(state, person);
}

void payDailyBonus(ServerState& state, Account& person) {
    // Must be worked out before last_daily_bonus_day is overwritten below. The streak goes on if
    // the last bonus was paid yesterday or today, so a second bonus on the same day also moves it
    // forward.
    const bool unbroken = person.last_daily_bonus_day + 1 >= today(state) && person.daily_bonus_streak > 0;
    // Keeps the streak between 1 and 7: 3 becomes 4, 7 goes back to 1, and a missed day leads to 1
    // as well.
    person.daily_bonus_streak = unbroken ? person.daily_bonus_streak % std::ssize(bonus_by_day) + 1 : 1;
    person.last_daily_bonus_day = today(state);

    auto message = makeQuery(admin_space, {{"type", "loyalty_bonus"}, {"today", person.daily_bonus_streak}});
    int day = 0;
    for (const int amount : bonus_by_day)
        message.add({makeElement("loyalty_bonus", {{"day", ++day}, {"amount", amount}})});
    state.connections.push(person, message);
    // A streak of 4 pays the entry at index 3, which is 300. The grant comes before the update
    // below, so that the update can show the new balance.
    state.ledger.grant(person, bonus_by_day[person.daily_bonus_streak - 1], "bonus");
    state.sendCoinsEnergyAndLevel(person);
}

void scheduleAccountDeletion(ServerState& state, Account& person) {
    // A deletion that is already planned keeps its time, so asking again does not postpone it.
    if (person.deletion_time == 0) person.deletion_time = state.scheduler.now() + deletion_delay;
}

void sendDeletionReminder(ServerState& state, const Account& person) {
    const auto notice = makeQuery("rbz:iq:accountdeletion", {{"heading", "Goodbye?"}, {"message", deletion_notice}});
    state.connections.push(person, describeDeletion(notice, state, person));
}

}  // namespace practice
