#pragma once

#include "controller/overlays/panel_sounds.h"
#include "engine/core/color.h"

// The usual fonts, colours and sounds of the game. A colour or sound that only one screen needs usually belongs in the
// code of that screen.
namespace fonts {
inline constexpr char kBold[] = "fonts/Lato-Bold.ttf";
inline constexpr char kMedium[] = "fonts/Lato-Medium.ttf";
inline constexpr char kBlack[] = "fonts/Lato-Black.ttf";
}  // namespace fonts

namespace palette {
inline constexpr engine::Color kInk{33, 68, 68};  // for dark text and for the road
inline constexpr engine::Color kRoadStripe{255, 218, 39};
inline constexpr engine::Color kSkyTop{23, 241, 255};
inline constexpr engine::Color kSkyBottom{244, 180, 39};
inline constexpr engine::Color kHeader{241, 235, 157};
inline constexpr engine::Color kOrangeText{223, 85, 0};  // for text on light backgrounds
inline constexpr engine::Color kOrangePanel{229, 82, 2};
inline constexpr engine::Color kYellowPanel{255, 213, 0};
inline constexpr engine::Color kEnergyText{230, 84, 0};
inline constexpr engine::Color kCoinText{26, 77, 86};
inline constexpr engine::Color kTypedText{52, 25, 0};
inline constexpr engine::Color kDimOverlay{0, 0, 0, 160};  // darkens what is behind it
}  // namespace palette

namespace sounds {
inline constexpr char kButtonTap[] = "sounds/YQ_SD_UI_ButtonTap_v3.mp3";
inline constexpr char kSwitchTap[] = "sounds/YQ_SD_Switch_Tap_v3.mp3";
inline constexpr auto& kPanelOpen = kPanelOpenSound;
inline constexpr auto& kPanelClose = kPanelCloseSound;
inline constexpr char kCloudsStart[] = "sounds/YQ_SD_Cloud_Transition_Start_v3.mp3";
inline constexpr char kCloudsEnd[] = "sounds/YQ_SD_Cloud_Transition_End_v3.mp3";
inline constexpr char kMusic[] = "sounds/YQ_SD_Questionnaire_Music_Score_v5.mp3";
inline constexpr char kSettle[] =
    "sounds/YQ_SD_UI_MatchmakingPlayerSettle_EndScreenXP_CategorySelectionCollapseWithoutCoin_v3.mp3";
}  // namespace sounds

void playTapSound();
