#pragma once

// Brings the settings store to the state in which a run begins: the defaults at the very first launch, and at every
// later one the player's volumes and fresh counters.
void prepareSettingsForLaunch();

// Each sets its volume as the player's switch says.
void applyMusicSetting();
void applyEffectsSetting();
