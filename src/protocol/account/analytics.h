#pragma once

#include <string>

// Data from the server for analytics events.
struct AnalyticsParameter {
    std::string level;
    std::string chips;
    std::string is_paid_user;
    std::string is_first_time_login;
    // URLs of the latest versions of keys.ini and events.ini.
    std::string keys_ini_url;
    std::string events_ini_url;
};
