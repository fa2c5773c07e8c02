#pragma once

#include <string_view>

#include "engine/core/color.h"

// The server's names for the power-ups. Players also send these names to each other when they use a power-up.
inline constexpr std::string_view kFiftyFifty = "50-50";
inline constexpr std::string_view kSecondChance = "2nd chance";
inline constexpr std::string_view kPublicPoll = "public poll";

// The properties of one kind of power-up. To add a kind, add its properties to `kKinds` in power_up_kinds.cpp, and
// implement its effect in play/answer_flow.cpp.
struct PowerUpKind {
    std::string_view name;
    // Tells whether the player can use the power-up before or after pressing an option.
    enum class UsePhase { BeforeAnswer, AfterAnswer } usePhase;

    // The power-up's button in the play scene.
    const char* iconPicture;
    const char* badgePicture;  // background of the number on the button
    // Replaces `badgePicture` if the power-up cannot be used when the button is created.
    const char* disabledBadgePicture;
    engine::Color tint;

    const char* playerMarkPicture;  // shown at a player who has used the power-up
    const char* storePicture;
};

// Returns a kind with an empty name and default pictures if the name is unknown.
const PowerUpKind& powerUpKind(std::string_view name);
inline bool isKnownPowerUp(std::string_view name) { return !powerUpKind(name).name.empty(); }
