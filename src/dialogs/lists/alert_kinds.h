#pragma once

#include <cstdint>
#include <string>

struct AlertStruct;

// Defines how a row shows the alerts of one category, and what the row's button does.
struct AlertKind {
    enum class Layout { TextsOnly, Plain, Button, TimerBar, TimerButton, Promotion };
    enum class Press { RunsAction, OpensLink, Removes, AnswersGift, Buys };

    const char* category = "";
    Layout layout = Layout::TextsOnly;
    Press press = Press::RunsAction;
    const char* icon = "yq_alert_invite.png";
    const char* button = "yq_alert_green.png";
    std::string AlertStruct::*seconds = nullptr;  // the field that contains the countdown, or null if there is none
};

const AlertKind& kindOf(const AlertStruct& alert);

std::string getRemainingTimeInString(std::int64_t seconds);
