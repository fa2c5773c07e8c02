#pragma once

// The names by which the offer wall knows its two kinds of offers.
inline constexpr char kCoinPlacement[] = "Test_Android_Placement";
inline constexpr char kEnergyPlacement[] = "Energy_Android_Placement";
