#pragma once

inline constexpr char kPanelOpenSound[] = "sounds/YQ_SD_Panel_Tap-Open_v3.mp3";
inline constexpr char kPanelCloseSound[] = "sounds/YQ_SD_Panel_Tap-Close_v3.mp3";
