#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// What the makers of the game tell the player. Plain records: read on the XMPP thread, then owned by whoever gets them
// on the main thread.

// An alert in the player's inbox.
struct AlertStruct {
    std::string head;
    std::string message;
    std::string category;  // its kind: "TEXT_ALERT", "COUPON" and others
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
    std::string remainingSeconds;  // no message says this; whoever knows it fills it in
    std::string senderID;
};

// News, offers, bonuses and alerts from the makers of the game.
struct YarvelAdminMessageInfo {
    std::string type;
    std::string heading;
    std::string subheading;
    std::string url;
    std::string positiveButton;
    std::string negativeButton;
    std::string message;
    std::string offer;
    std::string actionUrl;
    int today = 0;  // a day of the loyalty bonus
    int notificationTimeout = 0;
    std::int64_t timeLeft = 0;
    std::map<int, std::int64_t> loyaltyBonus;  // amounts by day
    std::vector<AlertStruct> alerts;
};

struct DailyBonusStruct {
    int day = 0;
    std::int64_t amount = 0;
};

struct LoyaltyBonusStruct {
    int today = 0;
    std::vector<DailyBonusStruct> days;  // from the first on
};

// The part of such a message that the game acts on.
struct YarvelAdminMessageStruct {
    std::string message;
    std::string kind;  // what to do with it
    std::string url;
    int notificationTimeout = 0;  // seconds
    LoyaltyBonusStruct loyaltyBonus;
    std::vector<AlertStruct> alerts;
};

YarvelAdminMessageStruct AdminMessageOf(YarvelAdminMessageInfo push);
