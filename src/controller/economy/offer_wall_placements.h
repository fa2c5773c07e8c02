#pragma once

// The ids of the offer wall's two placements, for coins and for energy.
inline constexpr char kCoinPlacement[] = "Test_Android_Placement";
inline constexpr char kEnergyPlacement[] = "Energy_Android_Placement";
