#pragma once

// What is heard when a panel or the profile comes and goes.
inline constexpr char kPanelOpenSound[] = "sounds/YQ_SD_Panel_Tap-Open_v3.mp3";
inline constexpr char kPanelCloseSound[] = "sounds/YQ_SD_Panel_Tap-Close_v3.mp3";
