/*
 * Implements the audio functions without any sound: playback calls ignore their arguments,
 * playEffect returns 0, and both volume getters return 1 whatever was set before. SoundRecorder
 * likewise records nothing, so its lists are empty and runs is false.
 */
#include "engine/audio.h"

namespace engine {

int playEffect(std::string_view, bool, float, float, float) { return 0; }
void stopEffect(int) {}
void stopAllEffects() {}
void pauseAllEffects() {}
void resumeAllEffects() {}
void preloadEffect(std::string_view) {}
void playMusic(std::string_view) {}
void stopMusic() {}
void pauseMusic() {}
void resumeMusic() {}
void setEffectsVolume(float) {}
float effectsVolume() { return 1; }
void setMusicVolume(float) {}
float musicVolume() { return 1; }

SoundRecorder::SoundRecorder() {}
SoundRecorder::~SoundRecorder() {}
std::vector<SoundPlay> SoundRecorder::plays() const { return {}; }
bool SoundRecorder::runs(int) const { return false; }
std::vector<int> SoundRecorder::running() const { return {}; }
std::string SoundRecorder::music() const { return ""; }

}  // namespace engine
