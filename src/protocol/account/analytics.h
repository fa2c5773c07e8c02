#pragma once

#include <string>

// Values that the server sends at each login, to be reported with all analytics events.
struct AnalyticsParameter {
    std::string level;
    std::string chips;
    std::string is_paid_user;
    std::string is_first_time_login;
    // URLs of the latest versions of keys.ini and events.ini.
    std::string keys_ini_url;
    std::string events_ini_url;
};
