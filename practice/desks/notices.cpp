#include "practice/desks/notices.h"

#include "practice/desks/shop.h"
#include "practice/house/catalogue.h"

namespace practice {
namespace {

constexpr std::string_view admin_space = "quobi:game:adminmessage";
constexpr int bonus_by_day[] = {100, 150, 200, 300, 400, 600, 1000};
constexpr Millis time_to_reconsider = 7 * one_day;
constexpr int banner_seconds = 4;
constexpr int gift_energy = 1;
constexpr std::string_view gift_category = "ACCEPT_DECLINE";
constexpr std::string_view accept_caption = "Accept";  // The client's reply contains this text as the action.

// The client replaces the word "time" with the remaining time.
constexpr std::string_view deletion_notice = "Your account will be deleted in time.";

std::int64_t today(const House& house) { return house.agenda.now() / one_day; }

Xml button(std::string_view name, std::string_view caption, std::string_view link = "") {
    return group(name, {{"buttontext", caption}, {"actionlink", link}});
}

// The button that keeps the account must come second, because the client treats the second button as the positive
// answer.
Xml withDeletionButtons(Xml element, std::string_view name) {
    return element.add(
        {button(name, "OK"), button(name, "Keep it", "quobiyarvel://play?delete_account_request_cancel=1")});
}

Xml describeDeletion(Xml element, const House& house, const Account& person) {
    element.add({{"time", wholeSeconds(person.deletion_due - house.agenda.now())}});
    return withDeletionButtons(element, "button2");
}

void handleDeletion(House& house, const Request& request) {
    auto& person = request.person();
    if (request.text("reject") == "true") {
        person.deletion_due = 0;
        return request.grant({{"reject", true}, {"message1", "Your account stays. Welcome back!"}});
    }
    scheduleDeletion(house, person);
    const auto reply = request.reply({{"reject", false},
                                      {"message1", "We will delete your account in a week, with all its coins."},
                                      {"message2", deletion_notice}});
    request.answer(describeDeletion(withDeletionButtons(reply, "button1"), house, person));
}

void answerGift(House& house, const Request& request) {
    if (!request.person().gifts.erase(request.text("alertid"))) {
        return request.refuseWithCode(400, "This gift is gone.");
    }
    request.grant();
    if (request.text("action") == accept_caption) giveEnergy(house, request.person(), gift_energy);
}

// Derives the ids of all alerts from the id of the gift, so that an alert has the same id when it is sent again. By
// this id the client recognizes an alert that has been read.
void sendAlertsAround(const std::string& gift, House& house, const Account& person) {
    const auto alert = [&](std::string_view category, std::string_view head, std::string_view message,
                           std::string_view caption = "", std::string_view action = "") {
        return group("alert", {{"alertid", category == gift_category ? gift : gift + "-" + std::string(category)},
                               {"category", category},
                               {"head", head},
                               {"message", message},
                               {"buttontext", caption},
                               {"callto", action}});
    };
    const auto& giver = *house.robots.friends().back();
    const auto help = house.address("/help");
    sendAdminMessage(
        house, person, "alert",
        {
            alert(gift_category, "A gift!", giver.name + " sends you energy.", accept_caption, "consumable")
                .add({{"button2text", "Decline"}, {"senderID", giver.id}, {"energyup", gift_energy}}),
            alert("TEXT_ALERT", "Welcome", "This is the practice server. Everything here is free."),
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
            alert("PROMOTION_IMAGE", "", "", "", help).add({{"imageurl", house.artAddress("promotion.png")}}),
        });
}

}  // namespace

void routeNotices(House& house, Routes& routes) {
    routes["rbz:iq:deletedata"] = std::bind_front(handleDeletion, std::ref(house));
    routes["yarvel:iq:acceptsendenergy"] = std::bind_front(answerGift, std::ref(house));
}

void sendAdminMessage(House& house, const Account& person, std::string_view type, Xml::Children fields) {
    house.post.push(person, query(admin_space, {{"type", type}}).add(fields));
}

void sendBanner(House& house, const Account& person, std::string_view text) {
    sendAdminMessage(house, person, "notification", {{"message", text}, {"notification_timeout", banner_seconds}});
}

void sendAlerts(House& house, Account& person) {
    sendAlertsAround(*person.gifts.insert("gift-" + house.freshId()).first, house, person);
}

void sendInbox(House& house, const Account& person) {
    for (const auto& gift : person.gifts) sendAlertsAround(gift, house, person);
}

void considerDailyBonus(House& house, Account& person) {
    if (!house.options.notices) return;
    // When a new person opens the lobby for the first time, the client asks for a name. The first bonus is paid after
    // the person has entered the name, so here it is only marked as due.
    if (person.bonus_day != 0) return payDailyBonusIfDue(house, person);
    person.bonus_day = today(house) - 1;
}

void payDailyBonusIfDue(House& house, Account& person) {
    const bool has_seen_lobby = person.bonus_day != 0;
    if (has_seen_lobby && person.bonus_day < today(house) && house.post.isOnline(person)) payDailyBonus(house, person);
}

void payDailyBonus(House& house, Account& person) {
    const bool unbroken = person.bonus_day + 1 >= today(house) && person.bonus_streak > 0;
    person.bonus_streak = unbroken ? person.bonus_streak % std::ssize(bonus_by_day) + 1 : 1;
    person.bonus_day = today(house);

    auto message = query(admin_space, {{"type", "loyalty_bonus"}, {"today", person.bonus_streak}});
    int day = 0;
    for (const int amount : bonus_by_day) message.add({group("loyalty_bonus", {{"day", ++day}, {"amount", amount}})});
    house.post.push(person, message);
    house.ledger.grant(person, bonus_by_day[person.bonus_streak - 1], "bonus");
    house.tellMoney(person);
}

void scheduleDeletion(House& house, Account& person) {
    if (person.deletion_due == 0) person.deletion_due = house.agenda.now() + time_to_reconsider;
}

void remindOfDeletion(House& house, const Account& person) {
    const auto notice = query("rbz:iq:accountdeletion", {{"heading", "Goodbye?"}, {"message", deletion_notice}});
    house.post.push(person, describeDeletion(notice, house, person));
}

}  // namespace practice
