#pragma once

#include <cstdint>
#include <string>

struct AlertStruct;

// Defines how a row shows the alerts of one category, and what the row's button does.
struct AlertPresentation {
    enum class Layout { TextsOnly, PictureAndTexts, Button, TimerBar, TimerButton, Promotion };
    enum class ButtonAction { RunAction, OpenLink, RemoveAlert, AnswerGift, BuyProduct };

    const char* category = "";
    Layout layout = Layout::TextsOnly;
    ButtonAction buttonAction = ButtonAction::RunAction;
    const char* iconFileName = "yq_alert_invite.png";
    const char* buttonFileName = "yq_alert_green.png";
    std::string AlertStruct::*countdownField =
        nullptr;  // the field that contains the countdown, or null if there is none
};

const AlertPresentation& alertPresentationOf(const AlertStruct& alert);

std::string getRemainingTimeInString(std::int64_t seconds);
