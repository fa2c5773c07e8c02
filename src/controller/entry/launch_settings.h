#pragma once

// Prepares the settings for this run of the program. The first launch writes the defaults. Every later launch applies
// the player's volume settings and resets some other values.
void prepareSettingsForLaunch();

// Set the volume according to the player's switches for music and effects.
void applyMusicSetting();
void applyEffectsSetting();
