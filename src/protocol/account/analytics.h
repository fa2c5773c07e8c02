#pragma once

#include <string>

// What the events of this login are reported with.
struct AnalyticsParameter {
    std::string level;
    std::string chips;
    std::string is_paid_user;
    std::string is_first_time_login;
    std::string keys_ini_url;  // the newest keys and rules of the reports
    std::string events_ini_url;
};
