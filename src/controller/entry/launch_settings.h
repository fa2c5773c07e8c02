#pragma once

// Prepares the settings for this run of the program. The first launch writes the defaults. Every later launch applies
// the player's volume settings and resets the values that belong to a single run.
void prepareSettingsForLaunch();

// Set the volume according to the player's switches for music and effects.
void applyMusicSetting();
void applyEffectsSetting();
