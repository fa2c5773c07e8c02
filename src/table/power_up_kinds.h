#pragma once

#include <string_view>

#include "engine/core/color.h"

// The server's names of the power-ups at a table. Players also tell each other by these which one they have used.
inline constexpr std::string_view kFiftyFifty = "50-50";
inline constexpr std::string_view kSecondChance = "2nd chance";
inline constexpr std::string_view kPublicPoll = "public poll";

// All that tells one kind from the next; a new one is a row more in the source file. What it does stands in
// play/answer_flow.cpp.
struct PowerUpKind {
    std::string_view name;
    enum class Usable { BeforeAnOption, AfterAnOption } usable;  // has been pressed

    // Its button under the question.
    const char* icon;
    const char* badge;  // under the count
    const char* spentBadge;
    engine::Color tint;

    const char* seatPicture;  // at the seat of a player who uses it
    const char* storePicture;
};

// One that is not known gets the looks of a kind without a name.
const PowerUpKind& powerUpKind(std::string_view name);
inline bool isKnownPowerUp(std::string_view name) { return !powerUpKind(name).name.empty(); }
