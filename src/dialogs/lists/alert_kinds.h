#pragma once

#include <cstdint>
#include <string>

struct AlertStruct;

// What the category of an alert means for its row.
struct AlertKind {
    enum class Layout { TextsOnly, Plain, Button, TimerBar, TimerButton, Promotion };
    enum class Press { RunsAction, OpensLink, Removes, AnswersGift, Buys };

    const char* category = "";
    Layout layout = Layout::TextsOnly;
    Press press = Press::RunsAction;
    const char* icon = "yq_alert_invite.png";
    const char* button = "yq_alert_green.png";
    std::string AlertStruct::*seconds = nullptr;  // the field in which its countdown is kept
};

const AlertKind& kindOf(const AlertStruct& alert);

std::string getRemainingTimeInString(std::int64_t seconds);
