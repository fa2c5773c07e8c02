#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "talk/clock.h"

// Messages from the server to the player. YarvelAdminMessageInfo is created on the XMPP thread and passed to the main
// thread.

// An alert in the player's inbox.
struct AlertStruct {
    std::string head;
    std::string message;
    std::string category;  // type of the alert, such as "TEXT_ALERT" or "COUPON"
    std::string imageurl;
    std::string buttontext;
    std::string buttonimage;
    std::vector<std::string> buttoncolor;  // red, green, blue
    std::string button2text;
    std::string button2image;
    std::string energyup;
    std::vector<std::string> button2color;
    std::string callto;
    std::string alertid;
    std::string remainingSeconds;  // never set
    std::string senderID;
    // The time at which a countdown in `buttontext` or `remainingSeconds` began, on the clock of talk_base::Time().
    std::uint64_t countdownStartMs = talk_base::Time();
};

// A message with news, offers, bonuses or alerts.
struct YarvelAdminMessageInfo {
    std::string type;
    std::string heading;
    std::string subheading;
    std::string url;
    std::string positiveButtonText;
    std::string negativeButtonText;
    std::string message;
    std::string offer;
    std::string actionUrl;
    int today = 0;  // current day of the loyalty bonus
    int notificationTimeoutSeconds = 0;
    std::int64_t timeLeft = 0;
    std::map<int, std::int64_t> loyaltyBonus;  // amount for each day
    std::vector<AlertStruct> alerts;
};

struct DailyBonusStruct {
    int day = 0;
    std::int64_t amount = 0;
};

struct LoyaltyBonusStruct {
    int today = 0;
    std::vector<DailyBonusStruct> dailyBonuses;  // beginning with the first day
};

// The fields of YarvelAdminMessageInfo that the game uses.
struct YarvelAdminMessageStruct {
    std::string message;
    std::string kind;  // type of the message
    std::string url;
    int notificationTimeoutSeconds = 0;
    LoyaltyBonusStruct loyaltyBonus;
    std::vector<AlertStruct> alerts;
};

YarvelAdminMessageStruct MakeAdminMessage(YarvelAdminMessageInfo push);
