#pragma once

// The sounds of panels and of the profile dialog.
inline constexpr char kPanelOpenSound[] = "sounds/YQ_SD_Panel_Tap-Open_v3.mp3";
inline constexpr char kPanelCloseSound[] = "sounds/YQ_SD_Panel_Tap-Close_v3.mp3";
